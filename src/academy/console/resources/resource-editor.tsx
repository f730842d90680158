import { View } from 'react-native'
import {
  Button,
  ChoiceField,
  Field,
  FormDialog,
  FormRow,
  IconButton,
  Inline,
  Labelled,
  Line,
  NumberField,
  SwitchField,
  Thumbnails,
  useEditedRow,
} from '@/console/kit'
import { inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import type { QuestionCategory } from '../academy-types'
import { CategoryField } from '../category-field'
import { useUpload } from '../use-upload'
import { resourceList, saveResource } from './resource-requests'
import {
  categoryName,
  formOfResource,
  RESOURCE_TYPES,
  type ResourceForm,
  resourceBody,
  resourceErrors,
} from './resource-rules'

type Props = { id?: number; tree: QuestionCategory[] | undefined; onClose: () => void }

export function ResourceEditor({ id, tree, onClose }: Props) {
  const resource = useEditedRow(resourceList({ type: '' }), id)
  const form = useForm(formOfResource(resource.data), resourceErrors)
  const { type, cover, file, images } = form.values
  const coverUpload = useUpload((cover) => form.set({ cover }))
  const fileUpload = useUpload((file) => form.set({ file }))
  const imageUpload = useUpload((image) => form.set({ images: [...form.latest().images, image] }))
  const isUploading = coverUpload.isBusy || fileUpload.isBusy || imageUpload.isBusy
  const save = useAction(
    (values: ResourceForm) => saveResource(id, resourceBody(values), values.version),
    { failed: '保存失败', onDone: onClose },
  )
  const uploadButton = (
    label: string,
    upload: typeof fileUpload,
    kind: 'image' | 'video' | 'pdf',
  ) => (
    <Button
      label={label}
      busy={upload.isBusy}
      busyLabel="上传中…"
      onPress={() => upload.pick(kind)}
    />
  )

  return (
    <FormDialog
      drawer
      title={id ? '编辑资源' : '新增资源'}
      form={{ ...form, hasWork: form.hasWork || isUploading }}
      query={resource}
      onClose={onClose}
      submit={{
        label: '保存',
        busyLabel: '保存中…',
        busy: save.isBusy,
        disabled: isUploading,
        onPress: () => form.submit(save.run, inDialog),
      }}
    >
      <ChoiceField label="资源类型" choices={RESOURCE_TYPES} {...form.choice('type')} />
      <Field label="标题" placeholder="请输入资源标题" {...form.text('title')} />
      <FormRow>
        <Labelled label="所属分类">
          <CategoryField
            label="所属分类"
            placeholder="选择分类（叶子节点）"
            title="选择分类（叶子节点）"
            value={form.values.category_id}
            shown={categoryName(tree, form.values.category_id)}
            onChange={({ id }) => form.set({ category_id: id })}
          />
        </Labelled>
        <Field
          label="关联知识点（逗号分隔）"
          placeholder="如：压疮预防, 翻身拍背"
          {...form.text('knowledge')}
        />
      </FormRow>
      {type !== 'pdf' && (
        <Labelled label="封面图片（可选）">
          <Inline>
            {cover && <Thumbnails label="封面" uris={[cover.url]} width={112} height={64} />}
            {uploadButton('上传封面', coverUpload, 'image')}
          </Inline>
        </Labelled>
      )}
      {type === 'video' && (
        <>
          <Labelled label="视频文件（mp4/mov）">
            <Inline>
              {uploadButton('上传视频', fileUpload, 'video')}
              {file && <Line tone="success">已上传（上传后自动转码）</Line>}
            </Inline>
          </Labelled>
          <FormRow>
            <SwitchField
              label="禁止拖拽进度条 / 防快进"
              hint="开启后护工端强制完整观看（73-7 消费）"
              {...form.choice('no_seek')}
            />
            <NumberField
              label="时长（秒，转码后自动填充）"
              placeholder="如：300"
              {...form.text('duration')}
            />
          </FormRow>
        </>
      )}
      {type === 'article' && (
        <>
          <Field
            multiline
            numberOfLines={8}
            label="正文内容"
            placeholder="输入图文教程正文"
            {...form.text('content')}
          />
          <Labelled label="配图">
            <Inline>
              {images.map((image, at) => (
                <View key={image.url} className="flex-row">
                  <Thumbnails label={`配图 ${at + 1}`} uris={[image.url]} />
                  <IconButton
                    icon="xmark"
                    tone="danger"
                    label={`移除配图 ${at + 1}`}
                    onPress={() => form.set({ images: images.filter((one) => one !== image) })}
                  />
                </View>
              ))}
              {uploadButton('+ 添加配图', imageUpload, 'image')}
            </Inline>
          </Labelled>
        </>
      )}
      {type === 'pdf' && (
        <Labelled label="PDF 文件">
          <Inline>
            {uploadButton('上传 PDF', fileUpload, 'pdf')}
            {file && <Line tone="success">已上传</Line>}
          </Inline>
        </Labelled>
      )}
      <SwitchField label="上架" hint="关闭后护工端不可见" {...form.choice('is_published')} />
    </FormDialog>
  )
}
