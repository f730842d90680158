import { View } from 'react-native'
import { CardGrid, FormDialog, Inline, Input, Line, useOpened, useWholeList } from '@/console/kit'
import { inDialog, useForm } from '@/core/form/use-form'
import { safeArray } from '@/core/format/safe'
import type { Loadable } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { SmartImage } from '@/core/ui/smart-image'
import { Tag } from '@/core/ui/status-pill'
import type { AdSlotItem } from '@/domain/home/blocks/ad-slot'
import { CustomAdCard } from '@/domain/home/blocks/custom-ad/custom-ad-card'
import { opensOf } from './ad-checks'
import { reviewAd } from './ad-requests'
import { AD_JUMP_TYPES, type AdSlot, slotName } from './ad-slot'
import { useMaterials } from './use-materials'

const nameOf = (ad: AdSlot) => ad.title || ad.slot_code

/** The ads of franchise cities that wait for headquarters. */
export function ReviewQueue(props: { query: Loadable<AdSlot[]>; isReadonly: boolean }) {
  const list = useWholeList(props.query, (ads) => ads)
  const rejected = useOpened<AdSlot>()
  const approveAd = useAction((ad: AdSlot) => reviewAd(ad, { action: 'approve' }), {
    confirm: (ad) => ({
      title: '审核通过',
      text: `确定通过「${nameOf(ad)}」的广告审核吗？${
        ad.status === 'on'
          ? '通过后将在对应城市手机端展示。'
          : '加盟商保存为不上架，通过后由其自行上架。'
      }`,
      yes: '确定通过',
    }),
    done: (_, ad) => ({
      title: '已通过',
      text: ad.status === 'on' ? '广告已上架生效' : '加盟商可自行上架',
    }),
    failed: '操作失败',
  })
  const disabled = approveAd.isBusy
  return (
    <>
      <CardGrid
        label="待审核广告"
        list={list}
        empty="暂无待审核广告"
        card={(ad) => (
          <>
            <Inline apart>
              <Line strong>{nameOf(ad)}</Line>
              <Tag text="待审核" tone="warning" />
            </Inline>
            <Line quiet>{`${slotName(ad.slot_code)} · ${ad.city_name || '全国'}`}</Line>
            <Line>{`跳转：${AD_JUMP_TYPES.find(({ key }) => key === ad.jump_type)?.label ?? '仅展示'}`}</Line>
            <Items items={safeArray(ad.items)} />
          </>
        )}
        actions={(ad) =>
          props.isReadonly
            ? []
            : [
                { label: '通过', disabled, onPress: () => approveAd.run(ad) },
                { label: '驳回', kind: 'danger', disabled, onPress: () => rejected.open(ad) },
              ]
        }
      />
      {rejected.item && <RejectAdDialog ad={rejected.item} onClose={rejected.close} />}
    </>
  )
}

/** All that families will see and read of an ad, and where each item leads. */
function Items({ items }: { items: AdSlotItem[] }) {
  const { materials } = useMaterials()
  return items.map((item, at) => {
    const texts = [item.title, item.subtitle, item.summary].filter(Boolean)
    return (
      <View key={at} role="group" aria-label={`内容项 ${at + 1}`} className="gap-1">
        {item.item_type === 'custom' ? (
          <CustomAdCard data={item.custom_data ?? {}} />
        ) : (
          <SmartImage
            uri={item.image_url}
            contentFit="contain"
            className="h-36 rounded-md bg-muted-soft"
          />
        )}
        {texts.length > 0 && <Line strong>{texts.join(' · ')}</Line>}
        <Line>{`${at + 1}/${items.length} 点击后：${opensOf(item, materials)}`}</Line>
      </View>
    )
  })
}

function RejectAdDialog({ ad, onClose }: { ad: AdSlot; onClose: () => void }) {
  const form = useForm({ reason: '' }, ({ reason }) =>
    reason.trim() ? {} : { reason: '请填写驳回原因' },
  )
  const submitReject = useAction(
    ({ reason }: { reason: string }) => reviewAd(ad, { action: 'reject', reason: reason.trim() }),
    {
      done: { title: '已驳回', text: '驳回原因已同步给加盟商' },
      failed: '操作失败',
      onDone: onClose,
    },
  )
  const onPress = () => form.submit(submitReject.run, inDialog)
  return (
    <FormDialog
      title="审核驳回"
      form={form}
      submit={{ label: '确认驳回', kind: 'destructive', busy: submitReject.isBusy, onPress }}
      onClose={onClose}
    >
      <Line>请填写驳回原因，将同步给加盟商</Line>
      <Input
        autoFocus
        multiline
        label="驳回原因"
        placeholder="请输入驳回原因（必填）"
        {...form.text('reason')}
      />
    </FormDialog>
  )
}
