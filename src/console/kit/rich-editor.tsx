/*
 * Draws a toolbar that appends blocks and one `BlockEditor` for each block, while the owner keeps
 * the list and gets a new array through `onChange`. Every edit and every upload result goes
 * through `change`, which works on the newest list in `held` rather than on the one of its render.
 * A picture enters the list under its local address and takes the uploaded one later, which is the
 * wait that `hasUploadingPicture` reports.
 */
import { memo, useEffect, useLayoutEffect, useRef } from 'react'
import { View } from 'react-native'
import { failureText } from '@/core/api/api'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { uploadLocal } from '@/device/upload/lazy-uploads'
import { pictureName } from '@/device/upload/material'
import { pickMaterials } from '@/device/upload/pick-materials'
import type { RichBlock } from '@/domain/home/blocks/custom-ad/custom-ad'
import { BLOCK_KINDS, BlockEditor, isUploadingPicture } from './block-editor'
import { Button } from './button'
import { Line } from './line'
import { moved } from './rows-field'

/** Whether a save has to wait: a picture still has its address on this device. */
export const hasUploadingPicture = (blocks: RichBlock[]) => blocks.some(isUploadingPicture)

/**
 * A list starts with one empty item. The toolbar sends `image` to `insertImage` instead, as a
 * picture needs a file first.
 */
function newBlock(kind: RichBlock['kind']): RichBlock {
  if (kind === 'hr') return { kind }
  return kind === 'ul' || kind === 'ol' ? { kind, items: [''] } : { kind, text: '' }
}

type Props = { blocks: RichBlock[]; onChange: (blocks: RichBlock[]) => void }

/**
 * Writes a body of typed blocks, and uploads its pictures. An upload that ends after the editor
 * has gone changes nothing: give it a `key` where it goes on to another record.
 */
function RichEditorBody({ blocks, onChange }: Props) {
  // The body goes on changing during an upload, and two uploads may end before one render.
  const held = useRef({ blocks, onChange, isShown: true })
  // Runs after each render, so that edits the owner made itself, or a list it refused, replace
  // what `change` had put into `held`.
  useLayoutEffect(() => {
    Object.assign(held.current, { blocks, onChange })
  })
  useEffect(() => {
    // Set again here because Strict Mode runs the cleanup and then the effect once more on the
    // same ref, which would otherwise stay false.
    held.current.isShown = true
    return () => {
      held.current.isShown = false
    }
  }, [])

  function change(how: (blocks: RichBlock[]) => RichBlock[]) {
    if (!held.current.isShown) return
    // Stored before the owner renders: two calls in a row on `[a]` that append b and c give `[a,
    // b, c]`, not `[a, c]`.
    held.current.blocks = how(held.current.blocks)
    held.current.onChange(held.current.blocks)
  }

  async function insertImage() {
    const picked = await pickMaterials('image')
    if (picked === 'denied') return void showAlert('需要权限', '请先授权相册访问')
    const [file] = picked
    if (!file) return
    // Finds the block by its local address, since an index could point to another block once rows
    // are moved or removed during the upload.
    const isIt = (block: RichBlock) => block.kind === 'image' && block.src === file.uri
    change((all) => [...all, { kind: 'image', src: file.uri, caption: '' }])
    await uploadLocal(file.uri, pictureName('rich', file), file.mimeType || 'image/jpeg').then(
      ({ url, key }) =>
        change((all) => all.map((block) => (isIt(block) ? { ...block, src: url || key } : block))),
      (error: unknown) => {
        // Takes the block out again, or its local address would keep `hasUploadingPicture` true.
        change((all) => all.filter((block) => !isIt(block)))
        void showAlert('图片上传失败', failureText(error, '请重试'))
      },
    )
  }

  return (
    <View className="gap-2">
      <View role="toolbar" aria-label="正文工具" className="flex-row flex-wrap gap-1.5">
        {BLOCK_KINDS.map(({ kind, label, icon }) => (
          <Button
            key={kind}
            label={label}
            icon={icon}
            onPress={
              kind === 'image' ? insertImage : () => change((all) => [...all, newBlock(kind)])
            }
          />
        ))}
      </View>
      {blocks.length === 0 ? (
        <View className="items-center rounded-md border border-dashed border-edge py-8">
          <Line tone="muted">点击上方工具添加正文内容</Line>
        </View>
      ) : null}
      {blocks.map((block, index) => (
        <BlockEditor
          key={index}
          block={block}
          index={index}
          total={blocks.length}
          onUpdate={(patch) =>
            change((all) => all.map((old, at) => (at === index ? { ...old, ...patch } : old)))
          }
          onRemove={() => change((all) => all.filter((_, at) => at !== index))}
          onMove={(step) => change((all) => moved(all, index, index + step))}
        />
      ))}
    </View>
  )
}

export const RichEditor = memo(RichEditorBody)
