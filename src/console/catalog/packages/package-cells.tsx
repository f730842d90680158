import type { ReactNode } from 'react'
import { fmtAmount, Inline, Line } from '@/console/kit'
import { Text } from '@/core/ui/text'
import type { PackageTerms } from './package-types'

export const isHqOn = ({ status, force_off }: Pick<PackageTerms, 'status' | 'force_off'>) =>
  status === 'on' && !force_off

type NameProps = { name: string; badge: ReactNode; description: string }

export function NameCell({ name, badge, description }: NameProps) {
  return (
    <>
      <Inline>
        <Line strong>{name}</Line>
        {badge}
      </Inline>
      <Text numberOfLines={1} className="max-w-full text-small text-muted">
        {description || '暂无描述'}
      </Text>
    </>
  )
}

export function PriceCell({ price, note }: { price: number; note: string }) {
  return (
    <>
      <Line strong tone="price">
        {fmtAmount(price)}
      </Line>
      <Line quiet>{note}</Line>
    </>
  )
}
