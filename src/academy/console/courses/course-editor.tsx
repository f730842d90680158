import { useState } from 'react'
import { View } from 'react-native'
import {
  asChoices,
  Button,
  ChipsField,
  Field,
  FormDialog,
  FormGroup,
  FormRow,
  IconButton,
  Inline,
  Input,
  Labelled,
  Line,
  RemovableTags,
  SwitchField,
  useEdited,
} from '@/console/kit'
import { type Form, inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { CategoryField } from '../category-field'
import { CoverTile } from '../cover-tile'
import { useUpload } from '../use-upload'
import { ChapterCard } from './chapter-card'
import { PaperField } from './course-choices'
import { courseToEdit, saveCourse } from './course-requests'
import {
  CAREGIVER_TAG_PRESETS,
  type CourseForm,
  courseBody,
  courseErrors,
  formOfCourse,
  newChapter,
} from './course-rules'
import type { CourseChapter } from './course-types'

export function CourseEditor({ id, onClose }: { id?: number; onClose: () => void }) {
  const course = useEdited({ ...courseToEdit(id), enabled: id !== undefined })
  const form = useForm(formOfCourse(course.data), courseErrors)
  const { values } = form
  const upload = useUpload(
    ({ key, url }) => form.set({ cover_key: key || null, cover_url: url || null }),
    { title: '错误', otherwise: '封面上传失败' },
  )
  const save = useAction((sound: CourseForm) => saveCourse(id, courseBody(sound), sound.version), {
    failed: { title: '错误', otherwise: '保存课程失败' },
    onDone: onClose,
  })

  return (
    <FormDialog
      drawer
      title={id ? '编辑课程' : '新增课程'}
      form={form}
      query={course}
      failure="加载课程详情失败"
      onClose={onClose}
      submit={{
        label: '保存',
        busyLabel: '保存中…',
        busy: save.isBusy,
        disabled: upload.isBusy,
        onPress: () => form.submit(save.run, inDialog),
      }}
    >
      <FormGroup title="课程信息">
        <Field
          required
          label="课程标题"
          placeholder="例如：养老护理员岗前必修"
          {...form.text('title')}
        />
        <Labelled label="课程封面（可选）">
          <Inline>
            <CoverTile uri={values.cover_url} icon="image" />
            <Button
              label="上传封面"
              busyLabel="上传中…"
              busy={upload.isBusy}
              onPress={() => upload.pick('image')}
            />
            {values.cover_url ? (
              <IconButton
                icon="trash-can"
                tone="danger"
                label="移除封面"
                onPress={() => form.set({ cover_key: null, cover_url: null })}
              />
            ) : null}
          </Inline>
        </Labelled>
        <Field
          multiline
          label="课程简介"
          placeholder="课程简介（可选）"
          {...form.text('description')}
        />
        <FormRow>
          <Labelled label="所属分类">
            <CategoryField
              label="所属分类"
              placeholder="选择所属分类"
              title="选择所属分类（叶子节点）"
              value={values.category_id}
              shown={values.category_name}
              onChange={({ id, name }) => form.set({ category_id: id, category_name: name })}
            />
          </Labelled>
          <PaperField
            value={values.paper_id}
            shown={values.paper_title}
            onChange={({ id, title }) => form.set({ paper_id: id, paper_title: title })}
          />
        </FormRow>
        <CaregiverTags form={form} />
        <SwitchField
          label="发布"
          text="发布后将进入任务指派"
          value={values.status === 'published'}
          onChange={(isOn) => form.set({ status: isOn ? 'published' : 'draft' })}
        />
      </FormGroup>
      <Chapters form={form} />
    </FormDialog>
  )
}

const TAG_CHOICES = asChoices(CAREGIVER_TAG_PRESETS)

function CaregiverTags({ form }: { form: Form<CourseForm> }) {
  const tags = form.values.caregiver_tags
  const custom = tags.filter((tag) => !CAREGIVER_TAG_PRESETS.includes(tag))
  function addTag() {
    const tag = form.values.customTag.trim()
    if (tag) form.set({ caregiver_tags: [...new Set([...tags, tag])], customTag: '' })
  }
  return (
    <View className="gap-2">
      <ChipsField label="适用护工标签" choices={TAG_CHOICES} {...form.choice('caregiver_tags')} />
      {custom.length > 0 && (
        <RemovableTags
          value={custom}
          onChange={(_, gone) => form.set({ caregiver_tags: tags.filter((tag) => tag !== gone) })}
        />
      )}
      <Inline>
        <Input
          label="自定义标签"
          placeholder="自定义标签"
          {...form.text('customTag')}
          onSubmitEditing={addTag}
        />
        <Button label="添加" onPress={addTag} />
      </Inline>
    </View>
  )
}

function Chapters({ form }: { form: Form<CourseForm> }) {
  const { chapters } = form.values
  // The same function for as long as the form lives, or every card would be drawn anew.
  const [change] = useState(() => (by: (chapters: CourseChapter[]) => CourseChapter[]) => {
    form.set({ chapters: by(form.latest().chapters) })
  })
  return (
    <FormGroup title={`章节编排（${chapters.length}）`}>
      {chapters.length === 0 && <Line tone="muted">暂无章节，点击「添加章节」开始编排</Line>}
      {chapters.map((chapter, at) => (
        <ChapterCard key={at} chapter={chapter} at={at} total={chapters.length} change={change} />
      ))}
      <Inline>
        <Button
          icon="plus"
          label="添加章节"
          onPress={() => change((all) => [...all, newChapter()])}
        />
      </Inline>
    </FormGroup>
  )
}
