import { useRef, useState } from 'react'
import { ScrollView } from 'react-native'
import { failureText } from '@/core/api/api'
import { QueryView } from '@/core/query/query-view'
import { usePull } from '@/core/query/use-pull'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asId } from '@/core/router/params'
import { useSafeSearchParams } from '@/core/router/safe-router'
import { RefreshControl } from '@/core/ui/refresh-control'
import { Screen } from '@/core/ui/screen'
import { CAREGIVER_CONTENT_BOTTOM_PADDING } from '@/core/ui/tab-bar-size'
import { PageHeader } from '@/session/page-header'
import { useRequireAuth } from '@/session/use-require-auth'
import type { CaregiverStudyChapter } from '../study-types'
import { ChapterList } from './chapter-list'
import { studyCourse } from './chapter-requests'
import { ChapterView } from './chapter-view'

const PARAMS = { taskId: asId }

/** The course of one task: its chapters, or the open one in their place. */
export function CgStudyCourseScreen() {
  const { ready } = useRequireAuth('caregiver', '/caregiver-login')
  const { taskId = 0 } = useSafeSearchParams(PARAMS)
  const query = useScreenQuery({ ...studyCourse(taskId), enabled: ready })
  const pull = usePull(query)
  // The chapter as it was when she opened it: each read signs the film's address anew, which would
  // restart it.
  const [opened, setOpened] = useState<CaregiverStudyChapter>()
  const [watched, setWatched] = useState<number[]>([])
  const scroller = useRef<ScrollView>(null)

  function closeChapter() {
    setOpened(undefined)
    void query.refetch()
  }

  if (!ready) return <Screen />
  return (
    <Screen>
      <PageHeader
        title={opened?.title || query.data?.title || '课程学习'}
        fallback="/caregiver/learning"
      />
      <ScrollView
        ref={scroller}
        key={opened?.chapter_id}
        contentContainerClassName="gap-3 px-4 pt-2"
        contentContainerStyle={{ paddingBottom: CAREGIVER_CONTENT_BOTTOM_PADDING }}
        refreshControl={opened ? undefined : <RefreshControl {...pull} />}
      >
        {opened ? (
          <ChapterView
            chapter={opened}
            taskId={taskId}
            isOver={query.data?.expired === true}
            isWatched={watched.includes(opened.chapter_id)}
            onWatched={() => setWatched([...watched, opened.chapter_id])}
            onScored={() => scroller.current?.scrollTo({ y: 0, animated: false })}
            onBack={closeChapter}
          />
        ) : (
          <QueryView query={query} failure={failureText(query.error, '加载失败，请稍后重试')}>
            {(detail) => <ChapterList detail={detail} onOpen={setOpened} />}
          </QueryView>
        )}
      </ScrollView>
    </Screen>
  )
}
