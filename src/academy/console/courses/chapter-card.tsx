import { memo } from 'react'
import { View } from 'react-native'
import {
  ChoiceField,
  FormRow,
  Inline,
  Input,
  Labelled,
  Line,
  moved,
  NumberField,
  OrderButtons,
  SwitchField,
} from '@/console/kit'
import { CategoryField } from '../category-field'
import { QUESTION_DIFFICULTIES } from '../difficulty'
import { ResourceField } from './course-choices'
import { CHAPTER_CONTENT_TYPES, quizCountOf, retyped } from './course-rules'
import type { CourseChapter } from './course-types'

type Props = {
  chapter: CourseChapter
  at: number
  total: number
  /** Changes the list of chapters as it is by then. */
  change: (by: (chapters: CourseChapter[]) => CourseChapter[]) => void
}

/** A card is drawn anew for its own chapter only: a course may have many. */
export const ChapterCard = memo(function ChapterCard({ chapter, at, total, change }: Props) {
  const name = `第 ${at + 1} 节`
  const { content_type } = chapter
  const set = (changes: Partial<CourseChapter>) =>
    change((all) => all.map((one, place) => (place === at ? { ...one, ...changes } : one)))
  return (
    <View role="group" aria-label={name} className="gap-3 rounded-md border border-line p-3">
      <Inline apart>
        <Line strong>{name}</Line>
        <View className="flex-1">
          <Input
            label={`${name}标题`}
            placeholder="章节标题"
            value={chapter.title}
            onChangeText={(title) => set({ title })}
          />
        </View>
        <OrderButtons
          name={name}
          at={at}
          total={total}
          onMove={(step) => change((all) => moved(all, at, at + step))}
          onRemove={() => change((all) => all.filter((_, place) => place !== at))}
        />
      </Inline>
      <FormRow>
        <ChoiceField
          label="类型"
          choices={CHAPTER_CONTENT_TYPES}
          value={content_type}
          onChange={(type) => set(retyped(chapter, type))}
        />
        {content_type === 'quiz' ? (
          <Labelled label="抽题分类">
            <CategoryField
              label="抽题分类"
              placeholder="选择抽题分类 *"
              title="选择抽题分类（叶子节点）"
              value={chapter.quiz_category_id}
              shown={chapter.quiz_category_name}
              onChange={({ id, name }) => set({ quiz_category_id: id, quiz_category_name: name })}
            />
          </Labelled>
        ) : (
          <ResourceField
            type={content_type}
            value={chapter.resource_id}
            shown={chapter.resource_title}
            onChange={({ id, title }) => set({ resource_id: id, resource_title: title })}
          />
        )}
      </FormRow>
      {content_type === 'video' && (
        <SwitchField
          label="防拖拽 / 防快进"
          text="强制完整观看"
          value={chapter.no_seek}
          onChange={(no_seek) => set({ no_seek })}
        />
      )}
      {content_type === 'quiz' && (
        <>
          <FormRow>
            <NumberField
              label="抽题量"
              value={String(chapter.quiz_count)}
              onChangeText={(typed) => set({ quiz_count: quizCountOf(typed) })}
            />
            <ChoiceField
              label="难度"
              choices={QUESTION_DIFFICULTIES}
              value={chapter.quiz_difficulty}
              onChange={(quiz_difficulty) => set({ quiz_difficulty })}
            />
          </FormRow>
          <Line quiet>护工端学习时按所选分类与难度随机抽取指定题量</Line>
        </>
      )}
    </View>
  )
})
