import type { FormErrors } from '@/core/form/use-form'
import { CLASSROOM } from '../academy-requests'
import type { ExamQuestion, QuestionImportResult } from '../academy-types'

const ERRORS_IN_DIALOG = 6

export const typeLabel = ({ type }: ExamQuestion) => (type === 'single' ? '单选' : '多选')

export const letterOf = (at: number) => String.fromCharCode(65 + at)

export const questionForm = (question?: ExamQuestion | null) => ({
  category: question?.category ?? '通用',
  category_id: question?.category_id ?? null,
  qualification_type: question?.qualification_type ?? CLASSROOM,
  type: question?.type ?? 'single',
  content: question?.content ?? '',
  options: question && question.options?.length >= 2 ? question.options : ['', ''],
  answers: question?.answers ?? [],
  explanation: question?.explanation ?? '',
  is_required: question?.is_required ?? false,
  difficulty: question?.difficulty ?? 'medium',
  knowledge_tags: question?.knowledge_tags ?? [],
  version: question?.version,
})

export type QuestionForm = ReturnType<typeof questionForm>

/** Marks are texts, and compared trimmed: a blank behind an option must not cost it its mark. */
export const isMarked = ({ answers }: QuestionForm, option: string) =>
  option.trim() !== '' && answers.some((answer) => answer.trim() === option.trim())

export function toggleAnswer(form: QuestionForm, option: string) {
  const text = option.trim()
  if (form.type === 'single') return [text]
  const others = form.answers.filter((answer) => answer.trim() !== text)
  return isMarked(form, text) ? others : [...others, text]
}

/** A right answer stays one while its text is corrected; an emptied option loses its mark. */
export function retypeOption({ options, answers }: QuestionForm, at: number, text: string) {
  const marked = answers.findIndex((answer) => answer.trim() === options[at]?.trim())
  return {
    options: options.with(at, text),
    answers: marked < 0 ? answers : answers.with(marked, text).filter((one) => one.trim()),
  }
}

export function questionBody(form: QuestionForm): Omit<ExamQuestion, 'id'> {
  const options = form.options.map((option) => option.trim()).filter(Boolean)
  return {
    ...form,
    category: form.category.trim() || '通用',
    content: form.content.trim(),
    options,
    answers: form.answers.map((answer) => answer.trim()).filter((one) => options.includes(one)),
    explanation: form.explanation.trim() || undefined,
  }
}

export function questionErrors(form: QuestionForm): FormErrors<QuestionForm> {
  const { content, options, answers } = questionBody(form)
  if (!content) return { content: '请输入题目内容' }
  if (options.length < 2) return { options: '至少填写两个选项' }
  return answers.length === 0 ? { answers: '请选择正确答案' } : {}
}

export const importCounts = ({ success, failed }: QuestionImportResult) =>
  `成功 ${success} 条，失败 ${failed} 条`

export const importErrorLines = ({ errors = [] }: QuestionImportResult) =>
  errors.map(({ row, message }) => `第${row}行：${message}`)

export function importMessage(result: QuestionImportResult) {
  if (!result.failed) return { title: '导入成功', text: `成功导入 ${result.success} 条题目` }
  const errors = importErrorLines(result)
  const more = errors.length > ERRORS_IN_DIALOG ? ['更多失败见导入回执'] : []
  const lines = [importCounts(result), ...errors.slice(0, ERRORS_IN_DIALOG), ...more]
  return { title: '导入完成（部分失败）', text: lines.join('\n'), toast: false }
}
