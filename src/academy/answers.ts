import type { Answers, StudyQuestion } from './study-types'

/** A tap on an option: a single choice cannot be cleared, a multiple one ticks and unticks. */
export function chooseOption(answers: Answers, question: StudyQuestion, option: string): Answers {
  const { question_id, type } = question
  const before = type === 'multiple' ? (answers[question_id] ?? []) : []
  const chosen = before.includes(option)
    ? before.filter((one) => one !== option)
    : [...before, option]
  return { ...answers, [question_id]: chosen }
}

export const answeredCount = (questions: StudyQuestion[], answers: Answers) =>
  questions.filter(({ question_id }) => answers[question_id]?.length).length
