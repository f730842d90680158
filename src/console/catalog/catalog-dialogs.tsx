import { type ReactNode, useState } from 'react'
import { CityPricingWindow } from './city-pricing/city-pricing-window'
import { ConsultCitiesDialog } from './consult/consult-cities-dialog'
import { CityItemEditor } from './editor/city-item-editor'
import { ItemEditor } from './editor/item-editor'
import { BatchAuthDialog } from './items/batch-auth-dialog'
import { DeleteDialog } from './items/delete-dialog'
import { isCityRow } from './items/item-row'
import { type CatalogDialog, OpenDialogContext } from './open-dialog'
import { PriceLogDrawer } from './price-log/price-log-drawer'
import { RegionPricingModal } from './tier-pricing/region-pricing-modal'

type Props = {
  first?: CatalogDialog
  /** Gets the id of a new item, and the business block to which it belongs. */
  onCreated: (id: number, block: number) => void
  children: ReactNode
}

/** Draws the dialog that anything inside it asks for with `useOpenDialog`. */
export function CatalogDialogs({ first, onCreated, children }: Props) {
  const [shown, open] = useState(first)
  const close = () => open(undefined)
  return (
    <OpenDialogContext value={open}>
      {children}
      {shown?.kind === 'editor' &&
        (shown.scope === 'city' && shown.item && isCityRow(shown.item) ? (
          <CityItemEditor item={shown.item} onClose={close} />
        ) : (
          <ItemEditor
            item={shown.item}
            bizBlock={shown.block}
            onCreated={onCreated}
            onClose={close}
          />
        ))}
      {shown?.kind === 'tiers' && <RegionPricingModal item={shown.item} onClose={close} />}
      <CityPricingWindow visible={shown?.kind === 'city-pricing'} onClose={close} />
      <PriceLogDrawer visible={shown?.kind === 'price-log'} onClose={close} />
      {shown?.kind === 'consult-cities' && (
        <ConsultCitiesDialog business={shown.business} onClose={close} />
      )}
      {shown?.kind === 'delete' && <DeleteDialog item={shown.item} onClose={close} />}
      {shown?.kind === 'batch-auth' && (
        <BatchAuthDialog cityId={shown.cityId} item={shown.item} onClose={close} />
      )}
    </OpenDialogContext>
  )
}
