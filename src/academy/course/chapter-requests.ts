import { queryOptions } from '@tanstack/react-query'
import { path, readList, write } from '@/core/api/request'
import { readStudyDetail } from '../study-requests'
import type { Answers, ExamResult, StudyQuestion } from '../study-types'

export const studyCourse = (taskId: number) =>
  queryOptions({ queryKey: ['study', 'course', taskId], queryFn: () => readStudyDetail(taskId) })

const chapter = (id: number) => path`/api/v1/caregiver/study/chapters/${id}`

export const completeChapter = (chapterId: number, task_id: number) =>
  write(`${chapter(chapterId)}/complete`, { body: { task_id } })

/** The questions of a quiz, read once each time it is opened: others would not fit her answers. */
export const chapterQuiz = (chapterId: number) =>
  queryOptions({
    queryKey: ['study-quiz', chapterId],
    queryFn: () => readList<StudyQuestion>(`${chapter(chapterId)}/quiz`, { at: 'questions' }),
    staleTime: 'static',
    gcTime: 0,
  })

export const submitQuiz = (chapterId: number, task_id: number, answers: Answers) =>
  write<ExamResult>(`${chapter(chapterId)}/quiz`, { body: { task_id, answers }, needs: 'score' })
