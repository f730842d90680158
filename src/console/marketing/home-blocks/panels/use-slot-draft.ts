import { useState } from 'react'
import { tellUploadFailed } from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { inDialog } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { type MediaCaptureFile, uploadMediaCapture } from '@/device/upload/media-upload'
import { pickLocalFiles } from '@/device/upload/pick-local-files'
import { saveSlot } from '../home-requests'
import { type SlotForm, type SlotItem, slotBody, slotProblem } from '../slot-form'

export type SlotDraft = ReturnType<typeof useSlotDraft>

const withItem = (form: SlotForm, at: number, patch: Partial<SlotItem>): SlotForm => ({
  ...form,
  items: form.items.map((item, i) => (i === at ? { ...item, ...patch } : item)),
})

/** What is edited of one slot, with its uploads and its save. It outlasts closing the slot. */
export function useSlotDraft(onSaved: () => void) {
  const [edited, setEdited] = useState<SlotForm>()

  const upload = useAction(
    ({ file }: { file: MediaCaptureFile; at: number }) => uploadMediaCapture(file),
    {
      reload: false,
      failed: tellUploadFailed,
      onDone: ({ url }, { at }) =>
        setEdited((form) => form && withItem(form, at, { image_url: url })),
    },
  )

  const save = useAction((form: SlotForm) => saveSlot(form.id, slotBody(form)), {
    failed: '保存失败',
    done: ({ review_status }) => ({
      title: '已保存',
      text:
        review_status === 'pending'
          ? '已提交总部审核，审核通过后自动上架'
          : '与「广告位管理」同一条数据已更新，APP 即时生效',
    }),
    onDone() {
      setEdited(undefined)
      onSaved()
    },
  })

  return {
    edited,
    edit: setEdited,
    editItem: (form: SlotForm, at: number, patch: Partial<SlotItem>) =>
      setEdited(withItem(form, at, patch)),
    /** The place of the item whose picture is on its way. */
    uploadingAt: upload.input?.at,
    async pickPicture(form: SlotForm, at: number) {
      const [file] = (await pickLocalFiles('image/*').catch(tellUploadFailed)) ?? []
      if (!file) return
      if (!/(^|\.)(jpe?g|png)$/i.test(file.fileName)) {
        return void showAlert('格式不支持', '仅支持 jpg/png 格式')
      }
      setEdited((now) => now ?? form)
      await upload.run({ file, at })
    },
    isSaving: save.isBusy,
    save(form: SlotForm) {
      const problem = slotProblem(form)
      if (problem) inDialog(problem)
      else void save.run(form)
    },
  }
}
