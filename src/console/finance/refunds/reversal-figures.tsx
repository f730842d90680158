import { View } from 'react-native'
import { fmtAmount, Line } from '@/console/kit'
import { centsToYuan } from '@/core/format/format'
import type { Reversal } from './refund-types'

const STEPS = [
  { key: 'original', label: '原分账', tone: 'ink' },
  { key: 'reversed', label: '回退额', tone: 'danger' },
  { key: 'net', label: '回退后净额', tone: 'success' },
] as const

const PARTIES = [
  ['hq_cents', '总部'],
  ['franchisee_cents', '加盟商'],
  ['caregiver_cents', '护理员'],
] as const

/** What a refund has taken from each party. */
export function ReversalFigures({ reversal }: { reversal: Reversal }) {
  const number = reversal.original_clearing_no
  return (
    <View className="flex-row flex-wrap gap-x-6 gap-y-2 rounded-md bg-muted-soft px-3 py-2">
      <View className="w-48 gap-0.5">
        <Line strong>逆向结算明细</Line>
        {number ? <Line quiet>{`原结算单 ${number}`}</Line> : null}
      </View>
      <View className="flex-row gap-4">
        {STEPS.map(({ key, label, tone }) => (
          <View key={key} role="group" aria-label={label} className="w-32">
            <Line quiet>{label}</Line>
            {PARTIES.map(([field, party]) => (
              <Line key={field} quiet tone={tone}>
                {`${party} ${fmtAmount(centsToYuan(reversal[key]?.[field]))}`}
              </Line>
            ))}
          </View>
        ))}
      </View>
    </View>
  )
}
