import { Line } from '@/console/kit'
import type { ExamQuestion } from '../academy-types'
import { letterOf } from './question-rules'

/** A question's options behind their letters, the right ones ticked. */
export function OptionLines({ question: { options, answers } }: { question: ExamQuestion }) {
  return options.map((option, at) => {
    const isRight = answers.includes(option)
    return (
      <Line key={option} strong={isRight} tone={isRight ? 'success' : 'ink'}>
        {`${letterOf(at)}. ${option}${isRight ? ' ✓' : ''}`}
      </Line>
    )
  })
}
