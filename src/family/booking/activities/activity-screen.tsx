import { useRef } from 'react'
import { type LayoutChangeEvent, ScrollView, View } from 'react-native'
import { MINUTES_OF_SEATS } from '@/core/limits'
import { QueryView } from '@/core/query/query-view'
import { usePull } from '@/core/query/use-pull'
import { asId } from '@/core/router/params'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { RefreshControl } from '@/core/ui/refresh-control'
import { Screen } from '@/core/ui/screen'
import { EmptyView, SkeletonCards } from '@/core/ui/state-views'
import { Text } from '@/core/ui/text'
import { fmtPrice } from '@/family/catalog/category/service-row-text'
import { PageHeader } from '@/session/page-header'
import { BookingSection } from '../checkout/booking-section'
import { activityIntroduction, sessionDuration } from './activity-rules'
import { SessionChoice } from './session-choice'
import { SignUpForm } from './sign-up-form'
import { type SignUp, useSignUp } from './use-sign-up'

const PARAMS = { itemId: asId }

/** A community activity: its sessions, and the sign-up for one of them. */
export function FamilyActivityScreen() {
  const signUp = useSignUp(useSafeSearchParams(PARAMS).itemId)
  const { sessions, catalog, item, session, form } = signUp
  const pull = usePull(sessions, catalog)
  const price = Number(item?.price)

  const page = useRef<ScrollView>(null)
  const shownSessionId = useRef<number>(undefined)
  // The form opens below the sessions, out of sight. Only once it is laid out is its place known,
  // and the page long enough to get there.
  function showForm({ nativeEvent }: LayoutChangeEvent) {
    if (shownSessionId.current === form.sessionId) return
    shownSessionId.current = form.sessionId
    page.current?.scrollTo({ y: nativeEvent.layout.y, animated: true })
  }

  return (
    <Screen>
      <PageHeader
        title={item?.name ?? '活动详情'}
        note="社区文娱 · 按场次报名 · 名额有限"
        backTestID="family-activity-back"
      >
        {price ? (
          <Text className="text-lead font-bold text-price">
            ¥{fmtPrice(price)}
            <Text className="text-caption text-muted">/人</Text>
          </Text>
        ) : null}
      </PageHeader>
      <ScrollView
        ref={page}
        contentContainerClassName="gap-4 px-4 pt-1 pb-8"
        refreshControl={<RefreshControl {...pull} />}
      >
        <QueryView query={signUp.offer} loading={<SkeletonCards />}>
          {({ sessions: { sessions: list } }) => (
            <>
              <Introduction signUp={signUp} />
              <BookingSection title={`选择场次（${list.length}）`}>
                {list.length === 0 ? (
                  <EmptyView
                    icon="calendar"
                    text="您所在城市暂无可报名场次"
                    hint="敬请期待或更换城市"
                  />
                ) : null}
                <View role="radiogroup" aria-label="选择场次" className="gap-2.5">
                  {list.map((one) => (
                    <SessionChoice
                      key={one.id}
                      session={one}
                      name={item?.name}
                      isChosen={one.id === form.sessionId}
                      onPress={() => signUp.pick(one)}
                    />
                  ))}
                </View>
              </BookingSection>
              {session ? (
                <View key={session.id} onLayout={showForm}>
                  <SignUpForm signUp={signUp} session={session} />
                </View>
              ) : null}
              <Text className="text-center text-caption text-muted">
                {`报名成功后请在${MINUTES_OF_SEATS}分钟内完成支付；活动开始前可在订单详情取消报名并全额退款`}
              </Text>
            </>
          )}
        </QueryView>
      </ScrollView>
    </Screen>
  )
}

function Introduction({ signUp: { item, needsTravelAgreement } }: { signUp: SignUp }) {
  const router = useSafeRouter()
  const minutes = Number(item?.duration_min)
  const tags = [
    minutes > 0 && `时长约 ${sessionDuration(minutes)}`,
    needsTravelAgreement && '须签出行协议 · 含意外险',
  ].filter((tag) => tag !== false)

  function askService() {
    if (!item) return
    router.push('/family/chat', {
      contextType: 'catalog',
      contextId: item.id,
      contextTitle: item.name || '社区文娱活动',
      prefill: '这个活动包含什么？',
      convScene: 'service',
    })
  }
  return (
    <BookingSection title="活动简介">
      <Card className="gap-3">
        <Text>{activityIntroduction(item)}</Text>
        {tags.length > 0 ? (
          <View className="flex-row flex-wrap gap-2">
            {tags.map((tag) => (
              <Text key={tag} className="rounded-full bg-brand-soft px-3 py-1 text-brand">
                {tag}
              </Text>
            ))}
          </View>
        ) : null}
        <Button
          small
          kind="soft"
          icon="headset"
          label="问客服 · 本活动相关问题"
          onPress={askService}
        />
      </Card>
    </BookingSection>
  )
}
