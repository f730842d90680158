import { useState } from 'react'
import { Keyboard, View } from 'react-native'
import {
  Button,
  choicesIn,
  Dialog,
  Drawer,
  Line,
  Loaded,
  Locatable,
  newerNotice,
  RichEditor,
  Section,
  SelectBox,
  useConfirmation,
  useEdited,
  useLocate,
} from '@/console/kit'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useSafeClose } from '@/core/form/unsaved-input'
import { type Form, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { COURSE_STATUS, type VideoCourse, type VideoCourseRow } from '../../courses/video-course'
import { OwnVersions } from '../own-versions'
import type { BlockerKey } from './course-checks'
import {
  buildPreviewData,
  type CourseForm,
  courseBody,
  formOfCourse,
  reviewed,
  saveProblem,
} from './course-form'
import { CoursePreviewModal } from './course-preview'
import { courseToEdit, saveCourse } from './course-requests'
import { AudienceSection, CoverSection, PriceSection } from './course-sections'
import { FileList, ImageGallery, MaterialOrder } from './material-lists'
import { type Materials, useMaterials } from './use-materials'
import { VideoSlot } from './video-slot'

export const STATUS_CHOICES = choicesIn(COURSE_STATUS)

const DOTS = { draft: 'bg-warning', published: 'bg-success', offline: 'bg-faint' }

function savedText({ status, items }: VideoCourse, isNew: boolean) {
  if (status === 'published') return '已上架，发布后 APP 端可见'
  const videos = items.filter(({ kind }) => kind === 'video').length
  return { title: isNew ? '已创建' : '已更新', text: `本次保存 ${videos} 个视频` }
}

/** A new course has no row. */
type Props = { row?: VideoCourseRow; onClose: () => void }

/** Edits a course. It is mounted anew for each, so that no upload of one reaches the next. */
export function CourseEditor({ row, onClose }: Props) {
  const course = useEdited({ ...courseToEdit(row?.id), enabled: row !== undefined })
  const form = useForm(formOfCourse(course.data))
  const { values } = form
  const materials = useMaterials(form)
  const confirmation = useConfirmation(reviewed(values))
  const { located, locate } = useLocate()
  const [layer, setLayer] = useState<'gate' | 'preview'>()
  const save = useAction((body: VideoCourse) => saveCourse(row?.id, body, form.latest().version), {
    done: (_, body) => savedText(body, !row),
    failed: '保存失败',
    onDone: onClose,
  })
  const busy = save.isBusy
  const isThere = course.data !== undefined
  const close = useSafeClose(form.isChanged, onClose, busy)
  const openPreview = () => setLayer('preview')
  const closeLayer = () => setLayer(undefined)

  function handleSave(status: VideoCourse['status']) {
    if (status === 'published' && !confirmation.confirmed) return setLayer('gate')
    const problem = saveProblem(form.latest())
    if (problem) void showAlert(...problem)
    else void save.run(courseBody(form.latest(), status))
  }

  function locateField(key: BlockerKey) {
    closeLayer()
    locate(key === 'title' ? 'cover' : key)
  }

  return (
    <>
      <Drawer
        size="editor"
        title={row ? '编辑课程' : '新建课程'}
        onClose={close}
        onBackdrop={Keyboard.dismiss}
        foot={newerNotice(form)}
        beside={
          isThere && (
            <View className="ml-auto flex-row items-center gap-2">
              <View className={`h-2 w-2 rounded-full ${DOTS[values.status]}`} />
              <View className="w-24">
                <SelectBox label="课程状态" choices={STATUS_CHOICES} {...form.choice('status')} />
              </View>
              <Button label="预览" icon="eye" onPress={openPreview} />
              <Button label="保存" busy={busy} onPress={() => handleSave(values.status)} />
            </View>
          )
        }
        actions={[
          isThere && { label: '预览', disabled: busy, onPress: openPreview },
          { label: '取消', disabled: busy, onPress: close },
          isThere && { label: '保存草稿', busy, onPress: () => handleSave('draft') },
          isThere && {
            label: '保存并上架',
            kind: 'primary',
            busy,
            onPress: () => handleSave('published'),
          },
        ]}
      >
        <OwnVersions entry={row} />
        <Loaded query={course}>
          {() => <CourseParts form={form} materials={materials} located={located} counters={row} />}
        </Loaded>
      </Drawer>
      {layer === 'gate' && (
        <Dialog
          title="请先预览并确认排版合格"
          onClose={closeLayer}
          actions={[
            { label: '稍后再说', onPress: closeLayer },
            { label: '去预览并确认上架', kind: 'primary', onPress: openPreview },
          ]}
        >
          <Line>上架前需先在预览中核对课程在手机端的最终效果，确认排版无误后再上架。</Line>
        </Dialog>
      )}
      {layer === 'preview' && (
        <CoursePreviewModal
          data={buildPreviewData(values)}
          onClose={closeLayer}
          publishing={{
            ...confirmation,
            busy,
            onLocate: locateField,
            onPublish: () => handleSave('published'),
          }}
        />
      )}
    </>
  )
}

type PartsProps = {
  form: Form<CourseForm>
  materials: Materials
  located: ReturnType<typeof useLocate>['located']
  counters?: VideoCourseRow
}

/** A component, and no part of the callback above: there each key would draw every section anew. */
function CourseParts({ form, materials, located, counters }: PartsProps) {
  const { items, rich } = form.values
  const adding = (label: string, kind: 'image' | 'file') => (
    <View className="ml-auto">
      <Button icon="plus" label={label} onPress={() => materials.addItem(kind)} />
    </View>
  )
  const hasVideo = items.some(({ kind }) => kind === 'video')
  return (
    <View className="flex-row flex-wrap items-start gap-4">
      <View className="shrink grow-[99] basis-120 gap-4">
        <Locatable name="cover" located={located}>
          <CoverSection form={form} materials={materials} counters={counters} />
        </Locatable>
        <Section icon="video" title="主视频（可选，mp4/mov，≤2GB）">
          <VideoSlot items={items} materials={materials} />
        </Section>
        <Locatable name="rich" located={located}>
          <Section
            icon="file-lines"
            title="课程简介（公众号正文）"
            note="支持段落/标题/引用/图片/分割线"
          >
            <RichEditor blocks={rich} onChange={form.choice('rich').onChange} />
          </Section>
        </Locatable>
        <Section icon="photo-film" title="海报 / 课件图片" beside={adding('添加图片', 'image')}>
          <ImageGallery items={items} materials={materials} />
        </Section>
        <Section icon="paperclip" title="PPT / PDF 课件附件" beside={adding('添加附件', 'file')}>
          <FileList items={items} materials={materials} />
        </Section>
        <Section
          icon="list-ol"
          title="素材完整顺序（拖拽调整）"
          note={hasVideo ? '第一个视频为主视频' : '第一项素材为课程首位展示'}
        >
          <MaterialOrder items={items} materials={materials} />
        </Section>
      </View>
      <View className="shrink grow basis-91 gap-4">
        <Locatable name="price" located={located}>
          <PriceSection form={form} />
        </Locatable>
        <AudienceSection form={form} />
      </View>
    </View>
  )
}
