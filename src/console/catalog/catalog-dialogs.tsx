import { type ReactNode, useState } from 'react'
import { ConsultCitiesDialog } from './consult/consult-cities-dialog'
import { BatchAuthDialog } from './items/batch-auth-dialog'
import { DeleteDialog } from './items/delete-dialog'
import { type CatalogDialog, OpenDialogContext } from './open-dialog'

/** Draws the dialog that anything inside it asks for with `useOpenDialog`. */
export function CatalogDialogs({ children }: { children: ReactNode }) {
  const [shown, open] = useState<CatalogDialog>()
  const close = () => open(undefined)
  return (
    <OpenDialogContext value={open}>
      {children}
      {shown?.kind === 'consult-cities' && (
        <ConsultCitiesDialog business={shown.business} onClose={close} />
      )}
      {shown?.kind === 'delete' && <DeleteDialog item={shown.item} onClose={close} />}
      {shown?.kind === 'batch-auth' && <BatchAuthDialog onClose={close} />}
    </OpenDialogContext>
  )
}
