import { useRef, useState } from 'react'
import { type ScrollView, View } from 'react-native'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useAction } from '@/core/query/use-action'
import { FormSheet } from '@/core/ui/form-sheet'
import { Text } from '@/core/ui/text'
import type { ElderRecord } from '@/domain/elders/elder-record'
import { MediaCaptureModal } from '@/identity/capture/media-capture-modal'
import type { IdCardSide } from '@/identity/id-card/id-card-requests'
import { IdCardUploader } from '@/identity/id-card/id-card-uploader'
import { RecognitionBanner } from '@/identity/id-card/recognition-banner'
import { GroupSection } from './elder-fields'
import { type ElderForm, elderSaveBody } from './elder-form'
import { BasicFields, CareFields, ContactFields, HealthFields, HomeFields } from './elder-groups'
import { saveElder } from './elder-requests'
import { useElderForm } from './use-elder-form'
import { useElderPhotos } from './use-elder-photos'

type Props = {
  /** The record to change; nothing for a new one. */
  elder?: ElderRecord
  onClose: () => void
}

const CLOSED = { basic: true, health: false, care: false, home: false, contact: false }

/** The groups beside "basic" that can hold an error. */
const ERROR_GROUPS = {
  health: ['medicalTags', 'careLevel', 'mobility'],
  contact: ['ecName', 'ecPhone'],
} satisfies Partial<Record<keyof typeof CLOSED, (keyof ElderForm)[]>>

/** The fields that can be wrong, in the order of the form. */
const ERROR_ORDER = [
  ...(['name', 'gender', 'age', 'idCardNo', 'height', 'weight'] as const),
  ...(['medicalTags', 'careLevel', 'mobility', 'ecName', 'ecPhone'] as const),
]

export function ElderEditor({ elder, onClose }: Props) {
  const state = useElderForm(elder)
  const photos = useElderPhotos(elder, state, () =>
    // The focus follows after the banner has taken its place.
    setTimeout(() => state.form.focus('name'), 300),
  )
  const [capturing, setCapturing] = useState<IdCardSide | null>(null)
  const [groups, setGroups] = useState(CLOSED)
  const scroller = useRef<ScrollView>(null)
  const content = useRef<View>(null)
  const save = useAction(
    () => {
      const form = state.form.latest()
      return saveElder(elder?.id, elderSaveBody(form, photos.keys()), form.version)
    },
    { failed: '保存失败', onDone: onClose },
  )

  const handleSave = () => {
    const errors = state.form.validate()
    if (Object.keys(errors).length > 0) {
      const hasError = (keys: (keyof ElderForm)[]) => keys.some((key) => errors[key])
      setGroups({
        ...groups,
        basic: true,
        health: groups.health || hasError(ERROR_GROUPS.health),
        contact: groups.contact || hasError(ERROR_GROUPS.contact),
      })
      const first = ERROR_ORDER.find((key) => errors[key])
      void showAlert('提示', '请先完成必填项（标红星），其余字段可稍后补充').then(
        () => first && leadTo(first),
      )
      return
    }
    void save.run()
  }

  /**
   * Brings a field with an error into sight. A choice takes no focus, and its group may have opened
   * out of sight.
   */
  function leadTo(key: keyof ElderForm) {
    const choice = state.choiceAt(key)
    if (!choice) return state.form.focus(key)
    if (!content.current) return
    choice.measureLayout(content.current, (_left, y) => scroller.current?.scrollTo({ y }))
  }

  const group = (key: keyof typeof CLOSED) => ({
    isOpen: groups[key],
    onToggle: () => setGroups({ ...groups, [key]: !groups[key] }),
  })
  const side = (key: IdCardSide) => ({
    media: photos.photos[key],
    uploading: photos.uploading[key],
    onPick: () => setCapturing(key),
    onRemove: () => photos.remove(key),
  })

  return (
    <>
      <FormSheet
        title={elder ? '编辑档案' : '建立健康档案'}
        note="带 * 为必填；其余选填，可稍后补充"
        hasWork={state.form.isChanged || photos.isChanged}
        newer={state.form}
        submit={{ label: '保存', busyLabel: '保存中…', busy: save.isBusy, onPress: handleSave }}
        onClose={onClose}
        scroller={scroller}
      >
        <View ref={content} collapsable={false} className="gap-4">
          <View className="gap-3">
            <IdCardUploader
              label="身份证人像面（上传后自动识别填写）"
              subtitle="支持拍照或从相册选择，识别成功后下方信息自动填写，可手动修改"
              {...side('front')}
            />
            <IdCardUploader label="身份证国徽面" {...side('back')} />
          </View>
          <View className="gap-1 rounded-xl bg-page p-3">
            <Text className="text-caption font-semibold">用途说明</Text>
            <Text className="text-caption text-muted">
              健康档案为自愿填写，仅用于护理服务匹配与照护参考；病史、过敏史等敏感信息采用加密存储，仅在派单后向为您服务的护理人员按需展示。
            </Text>
          </View>
          <GroupSection title="基础信息" badge="必填" {...group('basic')}>
            <RecognitionBanner recognition={photos.recognition} onRetry={photos.retry} />
            <BasicFields state={state} elder={elder} />
          </GroupSection>
          <GroupSection title="健康状况" badge="含必填" {...group('health')}>
            <HealthFields state={state} />
          </GroupSection>
          <GroupSection title="照护要求" {...group('care')}>
            <CareFields state={state} />
          </GroupSection>
          <GroupSection title="居家环境" {...group('home')}>
            <HomeFields state={state} />
          </GroupSection>
          <GroupSection title="紧急联系" {...group('contact')}>
            <ContactFields state={state} />
          </GroupSection>
        </View>
      </FormSheet>
      <MediaCaptureModal
        visible={capturing !== null}
        mode="image"
        title={capturing === 'back' ? '拍摄身份证国徽面' : '拍摄身份证人像面'}
        onResult={(file) => {
          setCapturing(null)
          if (capturing) void photos.upload(capturing, file)
        }}
        onClose={() => setCapturing(null)}
      />
    </>
  )
}
