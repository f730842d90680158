import { ScrollView, View } from 'react-native'
import { Alert } from '@/core/dialogs/dialog-bus'
import { fmtSeconds } from '@/core/format/format'
import { BottomBar } from '@/core/ui/bottom-bar'
import { Button } from '@/core/ui/button'
import { Screen } from '@/core/ui/screen'
import { Text } from '@/core/ui/text'
import { useColor } from '@/core/ui/use-color'
import { answeredCount } from '../answers'
import { QuestionCard } from '../question-cards'
import type { ExamResult } from '../study-types'
import { handInQuestion } from './exam-rules'
import type { Sitting } from './sitting'
import { useSitting } from './use-sitting'

type Props = { sitting: Sitting; onResult: (result: ExamResult) => void }

export function AnsweringView({ sitting, onResult }: Props) {
  const { answers, setAnswers, seconds, handIn, isHandingIn } = useSitting(sitting, onResult)
  const barColor = useColor('brand-deep')
  const { questions } = sitting
  const answered = answeredCount(questions, answers)
  const ask = () =>
    Alert.alert('确认交卷', handInQuestion(answered, questions.length), [
      { text: '再检查一下', style: 'cancel' },
      { text: '确认交卷', style: 'destructive', onPress: handIn },
    ])
  return (
    <Screen
      safeAreaEdges={['top', 'left', 'right']}
      statusBarStyle="light"
      statusBarColor={barColor}
    >
      <View className="flex-row items-center gap-3 bg-brand-deep px-4 py-3">
        <View className="flex-1">
          <Text role="heading" className="text-lead font-semibold text-surface">
            考试中 · 请勿离开界面
          </Text>
          <Text className="text-surface">{`已答 ${answered}/${questions.length}`}</Text>
        </View>
        <View
          role="timer"
          className={`rounded-full px-4 py-1.5 ${seconds < 60 ? 'bg-danger' : 'bg-surface/15'}`}
        >
          <Text className="text-title font-bold text-surface tabular-nums">
            {fmtSeconds(seconds)}
          </Text>
        </View>
      </View>
      <ScrollView contentContainerClassName="gap-3 p-4">
        {questions.map((question, at) => (
          <QuestionCard
            key={question.question_id}
            number={at + 1}
            question={question}
            answers={answers}
            onChange={setAnswers}
          />
        ))}
      </ScrollView>
      <BottomBar>
        <Button label="交卷" busy={isHandingIn} onPress={ask} />
      </BottomBar>
    </Screen>
  )
}
