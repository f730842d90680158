import { View } from 'react-native'
import { Control, Dialog, EmptyState, Line, Loaded } from '@/console/kit'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { SmartImage } from '@/core/ui/smart-image'
import { AD_TARGETS, type Target } from './ad-requests'
import { AD_BIZ_TARGETS } from './ad-slot'

const TITLES = {
  article: '选择已发布文章',
  product: '选择上架商品',
  service: '选择服务/套餐',
  business: '选择内部业务',
}

export type TargetKind = keyof typeof TITLES

type Props = {
  kind: TargetKind
  chosen: string | undefined
  onPick: (kind: TargetKind, target: Target) => void
}

const BUSINESSES = AD_BIZ_TARGETS.map(({ key, label }) => ({ id: key, title: label, picture: '' }))

export function TargetPicker({ onClose, ...props }: Props & { onClose: () => void }) {
  const { kind } = props
  return (
    <Dialog title={TITLES[kind]} actions={[{ label: '取消', onPress: onClose }]} onClose={onClose}>
      {kind === 'business' ? (
        <Rows {...props} targets={BUSINESSES} />
      ) : (
        <Read {...props} kind={kind} />
      )}
    </Dialog>
  )
}

function Read(props: Props & { kind: keyof typeof AD_TARGETS }) {
  const query = useScreenQuery(AD_TARGETS[props.kind])
  return <Loaded query={query}>{(targets) => <Rows {...props} targets={targets} />}</Loaded>
}

function Rows({ kind, chosen, onPick, targets }: Props & { targets: Target[] }) {
  const isArticle = kind === 'article'
  if (targets.length === 0) return <EmptyState title={isArticle ? '暂无已发布文章' : '暂无数据'} />
  return (
    <View className="-mx-2 gap-0.5">
      {targets.map((target) => {
        const isChosen = target.id === chosen
        return (
          <Control
            key={target.id}
            label={target.title}
            onPress={() => onPick(kind, target)}
            className={`flex-row items-center gap-3 rounded-md p-2 ${isChosen ? 'bg-brand-soft' : 'hover:bg-muted-soft'}`}
          >
            {isArticle ? <SmartImage uri={target.picture} className="h-10 w-16 rounded" /> : null}
            <View className="flex-1 items-start">
              <Line strong={isChosen} lines={1}>
                {target.title}
              </Line>
              {isArticle ? <Line quiet>{target.category || '未分类'}</Line> : null}
            </View>
            {target.status === 'off' ? <Line quiet>已下架</Line> : null}
            {isChosen ? <Line tone="brand">已选</Line> : null}
          </Control>
        )
      })}
    </View>
  )
}
