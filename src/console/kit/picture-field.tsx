import { memo, type ReactNode, useLayoutEffect, useRef } from 'react'
import { View } from 'react-native'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useAction } from '@/core/query/use-action'
import { Icon } from '@/core/ui/icon/icon'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'
import {
  describeMediaError,
  type MediaCaptureFile,
  uploadMediaCapture,
} from '@/device/upload/media-upload'
import { pickLocalFiles } from '@/device/upload/pick-local-files'
import { Button } from './button'
import { Control } from './control'
import { Labelled, type LabelProps } from './field'
import { Thumbnails } from './lightbox'

type Options = {
  /** Sends one file and gives its address; `uploadMediaCapture` unless said. */
  upload?: (file: MediaCaptureFile) => Promise<{ url: string }>
  /** Tells when uploads begin and end: whoever saves a form waits for its pictures. */
  onBusy?: (isBusy: boolean) => void
}

type Props<Value> = LabelProps &
  Options & {
    value: Value
    onChange: (value: Value) => void
    /** The words on the empty tile. */
    addLabel?: string
    width?: number
    height?: number
    disabled?: boolean
  }

/** `pick(most)` lets the user choose pictures and uploads them: all of them arrive, or none. */
export function usePictureUpload(onUploaded: (urls: string[]) => void, options: Options = {}) {
  const { upload = uploadMediaCapture, onBusy } = options
  // The form goes on changing during an upload.
  const latest = useRef(onUploaded)
  useLayoutEffect(() => {
    latest.current = onUploaded
  })
  async function inTurn(files: MediaCaptureFile[]) {
    const urls: string[] = []
    for (const file of files) urls.push((await upload(file)).url)
    return urls.filter(Boolean)
  }
  const send = useAction(
    (files: MediaCaptureFile[]) => {
      onBusy?.(true)
      return inTurn(files).finally(() => onBusy?.(false))
    },
    {
      reload: false,
      failed: tellUploadFailed,
      onDone: (urls) => urls.length > 0 && latest.current(urls),
    },
  )
  async function pick(most = 1) {
    const files = await pickLocalFiles('image/*', most > 1).catch(tellUploadFailed)
    if (files?.length) await send.run(files.slice(0, most))
  }
  return { pick, isBusy: send.isBusy }
}

/** One picture, as its address ("" for none): upload, look at, replace, remove. */
export function PictureField(props: Props<string>) {
  const { label, value, onChange, addLabel = '上传图片', width = 96, height = width } = props
  const { pick, isBusy } = usePictureUpload(([url = '']) => onChange(url), props)
  const size = { width, height }
  const isOff = props.disabled || isBusy
  return (
    <Labelled {...props}>
      {value.trim() ? (
        <View className="flex-row flex-wrap items-end gap-2">
          <Removable name={label} onRemove={isOff ? undefined : () => onChange('')}>
            <Thumbnails label={label} uris={[value]} {...size} />
          </Removable>
          {props.disabled ? null : (
            <Button kind="text" label="替换图片" busyLabel="上传中…" busy={isBusy} onPress={pick} />
          )}
        </View>
      ) : (
        <AddTile label={addLabel} size={size} busy={isBusy} disabled={isOff} onPress={pick} />
      )}
    </Labelled>
  )
}

type SeveralProps = Props<string[]> & {
  most: number
  /** Gives what stands under the picture at a place: a word on it, or a button. */
  under?: (at: number) => ReactNode
}

/** Up to `most` pictures, as their addresses; several can be picked at once. */
function PicturesFieldBody(props: SeveralProps) {
  const { label, value, onChange, most, addLabel = '添加', width = 80, height = width } = props
  const append = (urls: string[]) => onChange([...value, ...urls].slice(0, most))
  const { pick, isBusy } = usePictureUpload(append, props)
  const size = { width, height }
  return (
    <Labelled {...props} beside={`${value.length}/${most}`}>
      <View className="flex-row flex-wrap gap-2">
        {value.map((uri, at) => {
          const name = `${label} ${at + 1}`
          const remove = () => onChange(value.filter((_, i) => i !== at))
          return (
            <Removable key={at} name={name} onRemove={props.disabled ? undefined : remove}>
              <Thumbnails label={name} uris={[uri]} {...size} />
              {props.under?.(at)}
            </Removable>
          )
        })}
        {value.length < most && (
          <AddTile
            label={addLabel}
            size={size}
            busy={isBusy}
            disabled={props.disabled || isBusy}
            onPress={() => pick(most - value.length)}
          />
        )}
      </View>
    </Labelled>
  )
}

export const PicturesField = memo(PicturesFieldBody) as typeof PicturesFieldBody

function Removable(props: { name: string; onRemove?: () => void; children: ReactNode }) {
  return (
    <View>
      {props.children}
      {props.onRemove && (
        <Control
          label={`移除${props.name}`}
          onPress={props.onRemove}
          className="absolute top-0.5 right-0.5 h-6 w-6 items-center justify-center rounded-full bg-ink/60 hover:bg-danger"
        >
          <Icon name="xmark" tone="surface" size={12} />
        </Control>
      )}
    </View>
  )
}

type TileProps = {
  label: string
  size: { width: number; height: number }
  busy: boolean
  disabled: boolean
  onPress: () => void
}

function AddTile({ label, size, busy, disabled, onPress }: TileProps) {
  return (
    <Control
      disabled={disabled}
      onPress={() => onPress()}
      className={`self-start rounded-md border border-dashed border-edge bg-muted-soft ${
        disabled ? 'opacity-60' : 'hover:border-brand hover:bg-brand-soft'
      }`}
    >
      <View className="items-center justify-center gap-1.5" style={size}>
        {busy ? <Spinner size={16} /> : <Icon name="plus" tone="muted" size={16} />}
        <Text className="text-small text-muted">{busy ? '上传中' : label}</Text>
      </View>
    </Control>
  )
}

/** Tells that a picture could not be chosen or sent. */
export function tellUploadFailed(error: unknown): undefined {
  void showAlert('上传失败', describeMediaError(error))
}
