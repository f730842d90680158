import { ConsolePage, Inline, Lane, Lanes } from '@/console/kit'
import { NationwideNote, useMay } from '@/console/shell'
import { PRICING_KEEPERS } from '@/console/shell/rights'
import { Tag } from '@/core/ui/status-pill'
import { PricingConfigPanel } from './pricing-config-panel'
import {
  DirectRatioPanel,
  PlatformCommissionPanel,
  SettlementCyclePanel,
  SettlementRatioPanel,
  TieredProfitPanel,
} from './share-panels'

export function AdminPricingScreen() {
  const isHq = useMay()(PRICING_KEEPERS)
  return (
    <ConsolePage
      title="分润与计价"
      subtitle="加盟/直营分润模型与订单计价规则（仅总部可编辑）"
      beside={
        isHq ? undefined : (
          <Inline>
            <Tag text="总部专属功能" tone="warning" />
          </Inline>
        )
      }
    >
      {isHq && <NationwideNote byCities />}
      <Lanes>
        <Lane width={480}>
          <SettlementRatioPanel isHq={isHq} />
          <DirectRatioPanel isHq={isHq} />
          <PlatformCommissionPanel isHq={isHq} />
        </Lane>
        <Lane width={480}>
          <TieredProfitPanel isHq={isHq} />
          <PricingConfigPanel isHq={isHq} />
          <SettlementCyclePanel isHq={isHq} />
        </Lane>
      </Lanes>
    </ConsolePage>
  )
}
