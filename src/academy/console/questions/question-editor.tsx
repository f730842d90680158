import { useState } from 'react'
import { View } from 'react-native'
import {
  Button,
  ChoiceField,
  Control,
  Field,
  FormDialog,
  FormRow,
  IconButton,
  Input,
  Labelled,
  Line,
  TagsField,
  Toggle,
  useEditedRow,
} from '@/console/kit'
import { type Form, inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { Icon } from '@/core/ui/icon/icon'
import { CLASSROOM, examQuestions, saveQuestion } from '../academy-requests'
import { QUESTION_DIFFICULTIES } from '../difficulty'
import { Chooser, RadioMark } from '../pickers'
import { CategoryWindow } from './category-window'
import {
  EMPTY_OPTION,
  letterOf,
  type QuestionForm,
  questionBody,
  questionErrors,
  questionForm,
  toggleAnswer,
} from './question-rules'

const TYPES = [
  { key: 'single', label: '单选' },
  { key: 'multiple', label: '多选' },
] as const

type Props = { id?: number; onClose: () => void }

export function QuestionEditor({ id, onClose }: Props) {
  const question = useEditedRow(examQuestions(CLASSROOM), id)
  const form = useForm(questionForm(question.data), questionErrors)
  const [isTreeOpen, setTreeOpen] = useState(false)
  const save = useAction((values: QuestionForm) => saveQuestion(id, questionBody(values)), {
    failed: '保存失败',
    onDone: onClose,
  })
  const { category, category_id, type, options } = form.values
  return (
    <FormDialog
      drawer
      title={id ? '编辑题目' : '新增题目'}
      form={form}
      query={question}
      submit={{ label: '保存', busy: save.isBusy, onPress: () => form.submit(save.run, inDialog) }}
      onClose={onClose}
    >
      <Labelled label="分类（题目挂到叶子节点）">
        <View className="flex-row gap-2">
          <View className="flex-1">
            <Chooser
              label="分类"
              value={category_id ? category : undefined}
              placeholder="点击选择分类"
              onPress={() => setTreeOpen(true)}
            />
          </View>
          <Button label="选择 / 管理" onPress={() => setTreeOpen(true)} />
        </View>
      </Labelled>
      <FormRow>
        <ChoiceField
          label="题型"
          choices={TYPES}
          value={type}
          onChange={(chosen) =>
            chosen !== type && form.set({ type: chosen, options: withoutMarks(options) })
          }
        />
        <ChoiceField
          label="难度等级"
          choices={QUESTION_DIFFICULTIES}
          {...form.choice('difficulty')}
        />
      </FormRow>
      <Field label="题目内容" multiline placeholder="请输入题目" {...form.text('content')} />
      <Options form={form} />
      <Field
        label="答案解析"
        multiline
        placeholder="选填，用于护理员学习"
        {...form.text('explanation')}
      />
      <TagsField
        label="关联知识点（可多选）"
        name="关联知识点"
        placeholder="输入知识点后点添加"
        mark="#"
        {...form.choice('knowledge_tags')}
      />
      <Toggle label="必考题目" text="必考题目" {...form.choice('is_required')} />
      {isTreeOpen && (
        <CategoryWindow
          selectedId={category_id}
          onSelect={(leaf) =>
            form.set({ category: leaf?.name ?? '通用', category_id: leaf?.id ?? null })
          }
          onClose={() => setTreeOpen(false)}
        />
      )}
    </FormDialog>
  )
}

const withoutMarks = (options: QuestionForm['options']) =>
  options.map((option) => ({ ...option, isRight: false }))

function Options({ form }: { form: Form<QuestionForm> }) {
  const { options, type } = form.values
  return (
    <Labelled label="选项（至少两项）">
      {options.map(({ text, isRight: isOn }, at) => {
        const name = `选项 ${letterOf(at)}`
        return (
          <View key={at} className="flex-row items-center gap-2">
            <Control
              role={type === 'single' ? 'radio' : 'checkbox'}
              label={`正确答案：${name}`}
              aria-checked={isOn}
              onPress={() => form.set({ options: toggleAnswer(form.latest(), at) })}
              className="h-8 flex-row items-center gap-1.5 rounded-md px-1.5 hover:bg-ink/5"
            >
              {type === 'single' ? <RadioMark isOn={isOn} /> : <TickMark isOn={isOn} />}
              <Line tone={isOn ? 'brand' : 'muted'}>正确答案</Line>
            </Control>
            <View className="flex-1">
              <Input
                label={name}
                placeholder={name}
                value={text}
                onChangeText={(typed) => {
                  const latest = form.latest().options
                  form.set({ options: latest.with(at, { ...latest[at]!, text: typed }) })
                }}
              />
            </View>
            {options.length > 2 && (
              <IconButton
                icon="trash-can"
                tone="danger"
                label={`删除${name}`}
                onPress={() => form.set({ options: options.filter((_, i) => i !== at) })}
              />
            )}
          </View>
        )
      })}
      <View className="flex-row">
        <Button
          label="+ 添加选项"
          onPress={() => form.set({ options: [...options, EMPTY_OPTION] })}
        />
      </View>
    </Labelled>
  )
}

function TickMark({ isOn }: { isOn: boolean }) {
  const look = isOn ? 'border-brand bg-brand' : 'border-muted bg-surface'
  return (
    <View className={`h-4 w-4 items-center justify-center rounded border ${look}`}>
      {isOn ? <Icon name="check" tone="surface" size={10} /> : null}
    </View>
  )
}
