import {
  Button,
  Field,
  Inline,
  Labelled,
  Line,
  newerNotice,
  SwitchField,
  Thumbnails,
} from '@/console/kit'
import { entryIn } from '@/core/format/safe'
import type { AdSlotItem } from '@/domain/home/blocks/ad-slot'
import { targetPageOf } from '../../ads/ad-checks'
import { MOST_ITEMS } from '../../ads/ad-slot'
import { useMaterials } from '../../ads/use-materials'
import { type SlotItem, slotItemOf } from '../slot-form'
import { EntryCard } from './controls'
import type { SlotDraft } from './use-slot-draft'

type Editable = 'image_ad' | 'link'

/** What is only named here: its fields are on the page of all ads. */
const REFERENCES: Record<Exclude<AdSlotItem['item_type'], Editable>, string> = {
  article: '引用文章',
  product: '引用商品',
  business: '内部业务',
  custom: '自定义内容',
}

export function SlotFields({ draft }: { draft: SlotDraft }) {
  const { set, values: form } = draft.form
  const isOn = form.status === 'on'
  // A picture on its way belongs to the item at a certain place, and into what is saved.
  const isUploading = draft.uploadingAt !== undefined
  return (
    <>
      <Field
        label="卡位名称"
        placeholder="如：春季陪诊特惠"
        value={form.title}
        onChangeText={(title) => set({ title })}
      />
      <SwitchField
        label="上架状态"
        text={isOn ? '上架（APP 可见）' : '下架（APP 显示广告位预留）'}
        value={isOn}
        onChange={(next) => set({ status: next ? 'on' : 'off' })}
      />
      {form.items.map((item, at) => (
        <EntryCard
          key={at}
          title={`内容项 ${at + 1}`}
          beside={
            <Button
              kind="danger"
              label="移除"
              disabled={isUploading}
              onPress={() => set({ items: form.items.filter((_, i) => i !== at) })}
            />
          }
        >
          <ItemFields draft={draft} item={item} at={at} />
        </EntryCard>
      ))}
      {form.items.length < MOST_ITEMS && (
        <Button
          label="+ 添加内容项（轮播，最多 3 个）"
          onPress={() => set({ items: [...form.items, slotItemOf()] })}
        />
      )}
      {newerNotice(draft.form)}
      <Button
        kind="primary"
        label="保存（同步广告位管理）"
        busyLabel="保存中…"
        busy={draft.isSaving}
        disabled={isUploading}
        onPress={draft.save}
      />
    </>
  )
}

type ItemProps = { draft: SlotDraft; item: SlotItem; at: number }

function ItemFields({ draft, item, at }: ItemProps) {
  const reference = entryIn(REFERENCES, item.item_type)
  if (reference) {
    const title = item.custom_data?.mainTitle || item.title || '(未命名)'
    const text = `${reference}：${title}\n引用型内容请前往「广告位管理」页维护`
    return <Line quiet>{text}</Line>
  }
  const change = (patch: Partial<SlotItem>) => draft.editItem(at, patch)
  const picture = item.image_url
  return (
    <>
      <Field
        label="文案标题"
        placeholder="展示在卡片上的标题"
        value={item.title}
        onChangeText={(title) => change({ title })}
      />
      <Labelled label="广告图片" hint="建议 750×260，jpg/png">
        <Inline>
          {picture ? <Thumbnails label="广告图片" uris={[picture]} width={64} height={32} /> : null}
          <Button
            label={picture ? '重新上传图片' : '上传图片'}
            busyLabel="上传中…"
            busy={draft.uploadingAt === at}
            disabled={draft.uploadingAt !== undefined}
            onPress={() => draft.pickPicture(at)}
          />
          {picture ? (
            <Button kind="danger" label="清除" onPress={() => change({ image_url: '' })} />
          ) : null}
        </Inline>
        {picture ? (
          <Line quiet lines={1}>
            {picture}
          </Line>
        ) : null}
      </Labelled>
      {item.target_id ? <Target item={item} onClear={() => change({ target_id: '' })} /> : null}
      <Field
        label="跳转链接（可选）"
        hint={`http(s):// 开头；${item.target_id ? '优先级高于上方目标' : '留空则仅展示图片'}`}
        placeholder="https://…"
        value={item.link_url}
        onChangeText={(link_url) =>
          change({ link_url, item_type: link_url.trim() ? 'link' : 'image_ad' })
        }
      />
    </>
  )
}

/** What the picture offers. Phones open it, and put its price behind a title that names none. */
function Target({ item, onClear }: { item: SlotItem; onClear: () => void }) {
  const { materials, failures } = useMaterials()
  return (
    <Labelled label="跳转目标" hint="服务和商品的现价会自动加在文案标题后；换了内容请先清除">
      {failures}
      <Inline apart>
        <Line>{targetPageOf(item, materials) ?? item.target_id}</Line>
        <Button kind="danger" label="清除目标" onPress={onClear} />
      </Inline>
    </Labelled>
  )
}
