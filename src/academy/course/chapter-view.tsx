import { useState } from 'react'
import { View } from 'react-native'
import { useAction } from '@/core/query/use-action'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Icon } from '@/core/ui/icon/icon'
import { SmartImage } from '@/core/ui/smart-image'
import { Text } from '@/core/ui/text'
import type { CaregiverStudyChapter } from '../study-types'
import { completeChapter } from './chapter-requests'
import { LearningVideoPlayer } from './learning-video-player'
import { QuizSection } from './quiz-section'

type Props = {
  chapter: CaregiverStudyChapter
  taskId: number
  /** The task's deadline has passed: the chapter can be read, but nothing counts. */
  isOver: boolean
  /** The chapter's film has been seen to the end, whether or not the backend knows. */
  isWatched: boolean
  onWatched: () => void
  /** Called when a quiz has its result. */
  onScored: () => void
  onBack: () => void
}

export function ChapterView(props: Props) {
  const { chapter, taskId, isOver, isWatched, onWatched, onScored, onBack } = props
  const [isDone, setDone] = useState(chapter.status === 'completed')
  const complete = useAction(() => completeChapter(chapter.chapter_id, taskId), {
    failed: { title: '提示', otherwise: '操作失败，请重试' },
    onDone: () => setDone(true),
  })
  const isVideo = chapter.content_type === 'video'
  if (!isVideo && chapter.content_type !== 'article') {
    return <QuizSection chapter={chapter} taskId={taskId} onScored={onScored} onBack={onBack} />
  }

  function onComplete() {
    if (isOver) return
    onWatched()
    void complete.run()
  }
  return (
    <>
      {isVideo ? (
        <Film chapter={chapter} isOver={isOver} onComplete={onComplete} />
      ) : (
        <Article chapter={chapter} />
      )}
      {isDone ? (
        <View
          role="status"
          className="h-12 flex-row items-center justify-center gap-2 rounded-2xl bg-success-soft"
        >
          <Icon name="circle-check" tone="success" size={18} />
          <Text className="font-semibold text-success">本章节已完成</Text>
        </View>
      ) : (
        !isOver &&
        (!isVideo || isWatched) && (
          <Button label="完成学习" busy={complete.isBusy} onPress={() => complete.run()} />
        )
      )}
      <Button kind="soft" label="返回章节列表" onPress={onBack} />
    </>
  )
}

type FilmProps = Pick<Props, 'chapter' | 'isOver'> & { onComplete: () => void }

function Film({ chapter, isOver, onComplete }: FilmProps) {
  return (
    <Card flush>
      <LearningVideoPlayer
        uri={chapter.resource?.video_url ?? ''}
        coverUri={chapter.resource?.cover_url ?? undefined}
        onComplete={onComplete}
      />
      <View className="gap-2 p-4">
        <Text className="text-lead font-semibold">{chapter.title}</Text>
        <Text className="text-muted">
          {isOver ? '' : '请完整观看本视频，观看至结尾后系统将自动标记为已完成。'}
          {chapter.no_seek ? '本视频已开启防快进，切后台将自动暂停。' : ''}
        </Text>
      </View>
    </Card>
  )
}

function Article({ chapter: { title, resource } }: Pick<Props, 'chapter'>) {
  return (
    <Card flush>
      {resource?.cover_url ? (
        <SmartImage uri={resource.cover_url} className="aspect-video w-full" />
      ) : null}
      <View className="gap-3 p-4">
        <Text className="text-lead font-semibold">{title}</Text>
        <Text selectable className="leading-7">
          {resource?.content || '暂无正文内容'}
        </Text>
        {resource?.images?.map((uri, at) => (
          <SmartImage
            key={at}
            uri={uri}
            label={`配图 ${at + 1}`}
            className="aspect-video w-full overflow-hidden rounded-xl"
          />
        ))}
      </View>
    </Card>
  )
}
