import { useState } from 'react'
import { View } from 'react-native'
import {
  asChoices,
  ChoiceField,
  Field,
  FormDialog,
  FormRow,
  Labelled,
  Line,
  Thumbnails,
} from '@/console/kit'
import { apiErrorText } from '@/core/api/api'
import { inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { UploadButton } from '@/device/upload/lazy-uploads'
import {
  certErrors,
  DEPARTMENTS_TYPE,
  formOfCert,
  INSTITUTION_CERT_TYPES,
  type MedicalCertRecord,
} from './cert-form'
import { submitCert } from './cert-requests'

const TYPES = asChoices(INSTITUTION_CERT_TYPES)

/** Edits a certificate. A `cert` without an id is what a new one begins with. */
export function CertDialog({
  cert,
  onClose,
}: {
  cert: Partial<MedicalCertRecord>
  onClose: () => void
}) {
  const isEditing = cert.id !== undefined
  const form = useForm(formOfCert(cert), certErrors)
  const { cert_type, photo_url } = form.values
  const [isUploading, setUploading] = useState(false)
  const submit = useAction(submitCert, {
    done: { title: '已提交', text: '资质资料已提交，等待总部或城市质控审核。' },
    failed: (error) => ({ title: '提交失败', text: apiErrorText(error) }),
    onDone: onClose,
  })
  return (
    <FormDialog
      title={isEditing ? '编辑资质' : '上传资质'}
      size="medium"
      form={form}
      onClose={onClose}
      submit={{
        label: '提交',
        busy: submit.isBusy,
        disabled: isUploading,
        onPress: () => form.submit(submit.run, inDialog),
      }}
    >
      {isEditing ? (
        <Labelled label="资质类型">
          <Line>{cert_type}</Line>
        </Labelled>
      ) : (
        <ChoiceField label="资质类型" choices={TYPES} {...form.choice('cert_type')} />
      )}
      <FormRow>
        <Field label="证号" placeholder="请输入证号" {...form.text('cert_no')} />
        <Field
          label="有效期（留空表示长期有效）"
          placeholder="YYYY-MM-DD，留空=长期"
          {...form.text('valid_until')}
        />
      </FormRow>
      {cert_type === DEPARTMENTS_TYPE ? (
        <Field
          label="覆盖诊疗科目（逗号或顿号分隔，须与项目科目一致）"
          placeholder="如：院后护理、专科护理、医院陪诊"
          {...form.text('covered_depts')}
        />
      ) : null}
      <Labelled label="证件原图">
        {photo_url ? (
          <Thumbnails
            label="证件原图"
            uris={[photo_url]}
            width={128}
            height={88}
            closesAnywhere="点击任意处关闭"
          />
        ) : null}
        <View className="w-32">
          <UploadButton
            type="service_photo"
            label={photo_url ? '重新上传' : '选择并上传'}
            variant="compact"
            onBusy={setUploading}
            onUploaded={({ key, url }) => form.set({ photo_key: key, photo_url: url })}
          />
        </View>
      </Labelled>
    </FormDialog>
  )
}
