import { useState } from 'react'
import { moved } from '@/console/kit'
import { failureText } from '@/core/api/api'
import { showActions, showAlert } from '@/core/dialogs/dialog-bus'
import type { Form } from '@/core/form/use-form'
import { uploadLocal } from '@/device/upload/lazy-uploads'
import { type MaterialKind, pictureName } from '@/device/upload/material'
import { pickMaterials } from '@/device/upload/pick-materials'
import type { CourseForm } from './course-form'
import { type CourseItem, itemOfPicked, refusalOf, uploadName } from './course-item'

export type Materials = ReturnType<typeof useMaterials>

/**
 * What changes the cover and the items of one editor's form. It stays the same for as long as the
 * form lives: an item is drawn anew for its own change only.
 */
export function useMaterials(form: Form<CourseForm>) {
  const [materials] = useState(() => materialsOf(form))
  return materials
}

/**
 * Uploads run side by side, and each answer meets the form as it is by then: one whose item has
 * gone changes nothing.
 */
function materialsOf(form: Form<CourseForm>) {
  /** Puts what `by` gives in the place of an item, wherever that stands by now. */
  function swap({ uploadId }: CourseItem, by: (item: CourseItem) => CourseItem | CourseItem[]) {
    const { items } = form.latest()
    form.set({ items: items.flatMap((item) => (item.uploadId === uploadId ? by(item) : item)) })
  }
  const change = (item: CourseItem, changes: Partial<CourseItem>) =>
    swap(item, (old) => ({ ...old, ...changes }))
  const drop = (item: CourseItem) => swap(item, ({ replaced }) => replaced ?? [])

  function enqueueItem(item: CourseItem, old?: CourseItem) {
    const refusal = refusalOf(item)
    if (refusal) return void showAlert(...refusal)
    const { items } = form.latest()
    if (old && items.some(({ uploadId }) => uploadId === old.uploadId)) {
      swap(old, (replaced) => ({ ...item, replaced: replaced.replaced ?? replaced }))
    } else form.set({ items: [...items, item] })

    const onProgress = (progress: number) => change(item, { progress })
    uploadLocal(item.file_url, uploadName(item), item.mime_type, onProgress).then(
      ({ key, url }) =>
        change(item, {
          file_key: key,
          // The relay may answer without an address: then it is shown from here.
          file_url: url || item.file_url,
          uploading: false,
          replaced: undefined,
        }),
      (error: unknown) => {
        drop(item)
        void showAlert('上传失败', `${item.title}：${failureText(error, '请重试')}`)
      },
    )
  }

  async function addItem(kind: MaterialKind, old?: CourseItem) {
    const picked = await pickMaterials(kind, kind !== 'video')
    if (picked === 'denied') return void showAlert('需要权限', '请先授权相册/文件访问权限')
    for (const file of picked) enqueueItem(itemOfPicked(kind, file), old)
  }

  async function pickCover() {
    const picked = await pickMaterials('image')
    if (picked === 'denied') return void showAlert('需要权限', '请先授权相册访问权限')
    const [file] = picked
    if (!file) return
    form.set({ nextCover: file.uri })
    const settle = (cover?: Partial<CourseForm>) =>
      form.latest().nextCover === file.uri && form.set({ ...cover, nextCover: '' })
    await uploadLocal(file.uri, pictureName('cover', file), file.mimeType || 'image/jpeg').then(
      ({ key, url }) => settle({ coverKey: key, coverUri: url || file.uri }),
      (error: unknown) => {
        settle()
        void showAlert('封面上传失败', failureText(error, '请重试'))
      },
    )
  }

  return {
    pickCover,
    removeCover: () => form.set({ coverKey: '', coverUri: '', nextCover: '' }),
    addItem: (kind: MaterialKind) => addItem(kind),
    replaceVideo: (video: CourseItem) => addItem('video', video),
    cancelItemUpload: drop,
    removeItem: (item: CourseItem) =>
      showActions('删除素材', '确认删除该素材吗？', [
        { text: '取消', style: 'cancel' },
        { text: '删除', style: 'destructive', onPress: () => drop(item) },
      ]),
    moveItem: (at: number, step: number) =>
      form.set({ items: moved(form.latest().items, at, at + step) }),
    toggleItemPaid: (item: CourseItem) => change(item, { is_paid_only: !item.is_paid_only }),
    updateItemTitle: (item: CourseItem, title: string) => change(item, { title }),
  }
}
