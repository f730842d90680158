import { useState } from 'react'
import { View } from 'react-native'
import { failureText } from '@/core/api/api'
import { inDialog } from '@/core/form/use-form'
import { QueryView } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Button } from '@/core/ui/button'
import { Text } from '@/core/ui/text'
import { answeredCount } from '../answers'
import { QuestionCard, ScoredQuestionCard } from '../question-cards'
import type { Answers, CaregiverStudyChapter, ExamResult, StudyQuestion } from '../study-types'
import { chapterQuiz, submitQuiz } from './chapter-requests'

type Props = {
  chapter: CaregiverStudyChapter
  taskId: number
  /** Called when the result has taken the place of the questions. */
  onScored: () => void
  onBack: () => void
}

export function QuizSection({ chapter: { chapter_id, title }, taskId, onScored, onBack }: Props) {
  const query = useScreenQuery(chapterQuiz(chapter_id))
  const [answers, setAnswers] = useState<Answers>({})
  const [result, setResult] = useState<ExamResult>()
  const submit = useAction(() => submitQuiz(chapter_id, taskId, answers), {
    reload: false,
    failed: { title: '提示', otherwise: '提交失败，请重试' },
    onDone(scored) {
      setResult(scored)
      onScored()
    },
  })

  function handIn(questions: StudyQuestion[]) {
    if (answeredCount(questions, answers) < questions.length) inDialog('请完成所有题目后再提交')
    else void submit.run()
  }

  if (result) return <QuizResult result={result} onBack={onBack} />
  return (
    <QueryView query={query} failure={failureText(query.error, '加载随堂测试失败')}>
      {(questions) => (
        <>
          <Text className="text-muted">{`${title} · 共 ${questions.length} 题`}</Text>
          {questions.map((question, at) => (
            <QuestionCard
              key={question.question_id}
              number={at + 1}
              question={question}
              answers={answers}
              onChange={setAnswers}
            />
          ))}
          <Button label="提交测试" busy={submit.isBusy} onPress={() => handIn(questions)} />
        </>
      )}
    </QueryView>
  )
}

function QuizResult({ result, onBack }: { result: ExamResult; onBack: () => void }) {
  const { score, passed, correct_count, total, details = [] } = result
  return (
    <>
      <View
        className={`items-center gap-1 rounded-2xl p-6 ${passed ? 'bg-success-soft' : 'bg-danger-soft'}`}
      >
        <Text className={`text-amount font-bold ${passed ? 'text-success' : 'text-danger'}`}>
          {score}
        </Text>
        <Text>{`得分 ${correct_count}/${total} 题正确`}</Text>
      </View>
      <Text role="heading" aria-level={2} className="text-lead font-semibold">
        答案解析
      </Text>
      {details.map((answer) => (
        <ScoredQuestionCard key={answer.question_id} answer={answer} />
      ))}
      <Button label="返回章节列表" onPress={onBack} />
    </>
  )
}
