import { View } from 'react-native'
import {
  Button,
  ChoiceField,
  Field,
  FormDialog,
  FormGroup,
  FormRow,
  Inline,
  Labelled,
  Line,
  NumberField,
  Toggle,
  useEdited,
  useOpened,
} from '@/console/kit'
import { inDialog, useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { paperToEdit, savePaper } from '../academy-requests'
import type { ExamQuestion } from '../academy-types'
import { difficultyLabel, QUESTION_DIFFICULTIES } from '../difficulty'
import { CategoryPicker, Chooser } from '../pickers'
import { typeLabel } from '../questions/question-rules'
import { PAPER_MODES, type PaperForm, paperBody, paperErrors, paperForm } from './paper-rules'
import { QuestionPickerModal } from './question-picker'

const DIFFICULTY_CHOICES = [{ key: '', label: '不限' }, ...QUESTION_DIFFICULTIES] as const

const SWITCHES = [
  ['shuffle_questions', '题目随机打乱'],
  ['shuffle_options', '选项随机打乱'],
  ['is_active', '启用该试卷'],
] as const

export function PaperEditor({ id, onClose }: { id?: number; onClose: () => void }) {
  const paper = useEdited({ ...paperToEdit(id), enabled: id !== undefined })
  const form = useForm(paperForm(paper.data ?? {}), paperErrors)
  const picker = useOpened<'category' | 'source' | 'questions'>()
  const save = useAction((sound: PaperForm) => savePaper(id, paperBody(sound), sound.version), {
    failed: { title: '错误', otherwise: '保存试卷失败' },
    onDone: onClose,
  })
  const { values } = form
  return (
    <FormDialog
      drawer
      title={id ? '编辑试卷' : '新增试卷'}
      form={form}
      query={paper}
      failure="加载试卷详情失败"
      submit={{
        label: '保存',
        busyLabel: '保存中…',
        busy: save.isBusy,
        onPress: () => form.submit(save.run, inDialog),
      }}
      onClose={onClose}
    >
      <Field label="试卷标题" placeholder="如：养老护理员急救知识测试" {...form.text('title')} />
      <Field
        label="试卷说明（可选）"
        multiline
        placeholder="考试说明、注意事项等"
        {...form.text('description')}
      />
      <FormRow>
        <Labelled label="所属分类（试卷元数据，可选）">
          <Chooser
            label="所属分类"
            value={values.category_name}
            placeholder="选择所属分类"
            onPress={() => picker.open('category')}
          />
        </Labelled>
        <ChoiceField label="组卷方式" choices={PAPER_MODES} {...form.choice('mode')} />
      </FormRow>
      {values.mode === 'fixed' ? (
        <ChosenQuestions questions={values.questions} onPick={() => picker.open('questions')} />
      ) : (
        <>
          <Labelled label="抽题来源分类（必选）">
            <Chooser
              label="抽题来源分类"
              value={values.random_category_name}
              placeholder="选择抽题分类"
              onPress={() => picker.open('source')}
            />
          </Labelled>
          <FormRow>
            <NumberField label="抽题数量" placeholder="如 10" {...form.text('random_count')} />
            <ChoiceField
              label="题目难度"
              choices={DIFFICULTY_CHOICES}
              {...form.choice('random_difficulty')}
            />
          </FormRow>
        </>
      )}
      <FormGroup title="考试规则">
        <FormRow>
          <NumberField label="及格分数" placeholder="80" {...form.text('pass_score')} />
          <NumberField label="考试时长（分钟）" placeholder="30" {...form.text('time_limit_min')} />
          <NumberField label="允许补考次数" placeholder="1" {...form.text('retry_times')} />
        </FormRow>
        <FormRow>
          {SWITCHES.map(([name, label]) => (
            <Toggle key={name} label={label} text={label} {...form.choice(name)} />
          ))}
        </FormRow>
      </FormGroup>
      {picker.item === 'category' && (
        <CategoryPicker
          title="选择所属分类"
          selectedId={values.category_id}
          onSelect={({ id, name }) => form.set({ category_id: id, category_name: name })}
          onClose={picker.close}
        />
      )}
      {picker.item === 'source' && (
        <CategoryPicker
          title="选择抽题来源分类"
          selectedId={values.random_category_id}
          onSelect={({ id, name }) =>
            form.set({ random_category_id: id, random_category_name: name })
          }
          onClose={picker.close}
        />
      )}
      {picker.item === 'questions' && (
        <QuestionPickerModal {...form.choice('questions')} onClose={picker.close} />
      )}
    </FormDialog>
  )
}

function ChosenQuestions({ questions, onPick }: { questions: ExamQuestion[]; onPick: () => void }) {
  return (
    <View className="gap-2 rounded-md border border-line p-3">
      <Inline apart>
        <Line strong>{`已选题目（${questions.length} 道）`}</Line>
        <Button label="从题库挑题" onPress={onPick} />
      </Inline>
      {questions.length === 0 && (
        <Line tone="muted">尚未挑题，点击右上角「从题库挑题」开始组卷</Line>
      )}
      {questions.map((question, at) => (
        <View key={question.id}>
          <Line lines={2}>{`${at + 1}. ${question.content}`}</Line>
          <Line quiet>{`${typeLabel(question)} · ${difficultyLabel(question.difficulty)}`}</Line>
        </View>
      ))}
    </View>
  )
}
