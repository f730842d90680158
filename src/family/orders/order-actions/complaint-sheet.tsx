import { useState } from 'react'
import { View } from 'react-native'
import { Alert } from '@/core/dialogs/dialog-bus'
import { Chips } from '@/core/ui/chips'
import { Field } from '@/core/ui/field'
import { FormPart, FormSheet } from '@/core/ui/form-sheet'
import { Text } from '@/core/ui/text'
import { TextArea } from '@/core/ui/text-area'
import { UploadButton } from '@/device/upload/upload-button'
import type { ComplaintType } from '@/domain/orders/order-complaint'
import { useAuth } from '@/session/auth-context'
import { PhotoTile } from '../photo-tile'
import { complain } from './action-requests'
import { COMPLAINT_TYPES, complaintProblem, countOf } from './action-rules'
import type { SheetProps } from './use-order-actions'

const MOST_PHOTOS = 3

export function ComplaintSheet({ order, isSending, ask, onClose }: SheetProps) {
  const { profile } = useAuth()
  const [type, setType] = useState<ComplaintType | null>(null)
  const [content, setContent] = useState('')
  const [images, setImages] = useState<string[]>([])
  const [isUploading, setIsUploading] = useState(false)
  const [phone, setPhone] = useState(() => String(profile?.phone ?? ''))

  function submit() {
    const problem = complaintProblem(type, content)
    if (problem || !type) return Alert.alert('提示', problem)
    if (isUploading) return Alert.alert('提示', '图片正在上传，请稍候再提交')
    const body = { type, content: content.trim(), contactPhone: phone.trim(), images }
    ask(() => complain(order.id, body), {
      done: ['投诉已提交', '平台客服将在 48 小时内联系您'],
    })
  }

  return (
    <FormSheet
      title="提交投诉"
      isChanged={type !== null || content !== '' || images.length > 0}
      submit={{ label: '提交投诉', busy: isSending, onPress: submit }}
      onClose={onClose}
    >
      <FormPart title="投诉类型">
        <Chips label="投诉类型" choices={COMPLAINT_TYPES} value={type} onChange={setType} />
      </FormPart>
      <FormPart title="问题描述">
        <TextArea
          label="问题描述"
          lines={5}
          placeholder="请详细描述遇到的问题（10-500 字）"
          maxLength={500}
          value={content}
          onChangeText={setContent}
          counter={`${countOf(content)}/500`}
        />
      </FormPart>
      <FormPart title={`图片证据（最多 ${MOST_PHOTOS} 张）`}>
        {images.length > 0 ? (
          <View className="flex-row flex-wrap gap-3 pt-2">
            {images.map((uri, at) => (
              <PhotoTile
                key={uri}
                uri={uri}
                name={`图片 ${at + 1}`}
                onRemove={() => setImages((old) => old.filter((one) => one !== uri))}
              />
            ))}
          </View>
        ) : null}
        {images.length < MOST_PHOTOS ? (
          <UploadButton
            type="service_photo"
            variant="ghost"
            label="添加图片"
            onBusy={setIsUploading}
            onUploaded={({ url }) =>
              setImages((old) => (old.length < MOST_PHOTOS ? [...old, url] : old))
            }
          />
        ) : null}
        <Text className="text-caption text-muted">支持 jpg/png/webp，单张不超过 5MB</Text>
      </FormPart>
      <Field
        label="联系方式"
        placeholder="请输入联系电话"
        inputMode="tel"
        value={phone}
        onChangeText={setPhone}
      />
    </FormSheet>
  )
}
