import { Button, Dialog, Inline, Line, Loaded } from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { cityOptions } from './desk-requests'
import type { DeskActions } from './use-desk-actions'

type Props = { id: number; actions: DeskActions; onClose: () => void }

export function CityPicker({ id, actions, onClose }: Props) {
  const cities = useScreenQuery(cityOptions)
  return (
    <Dialog title="补录所属城市" onClose={onClose}>
      <Line tone="muted">
        工单 #{id}{' '}
        当前为总部直营（未分配城市），选择归属城市后即可按城市筛选与统计，不影响工单状态。
      </Line>
      <Loaded query={cities}>
        {(options) => (
          <Inline>
            {options.length === 0 && <Line tone="muted">暂无可选城市</Line>}
            {options.map(({ cityId, cityName }) => (
              <Button
                key={cityId}
                label={cityName}
                disabled={actions.isBusy}
                onPress={() => actions.run({ id, step: 'assign-city', body: { cityId } })}
              />
            ))}
          </Inline>
        )}
      </Loaded>
    </Dialog>
  )
}
