import { View } from 'react-native'
import { Inline, Line, Loaded, Section, Toggle } from '@/console/kit'
import { isCityAccount, useDelegate, useInspect } from '@/console/shell'
import { queryClient } from '@/core/query/query-client'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { Spinner } from '@/core/ui/spinner'
import { useAuth } from '@/session/auth-context'
import { reviewMode, saveReviewMode } from './comment-requests'

const MODES = {
  pre: {
    name: '先审后发',
    line: '新评论需审核通过后才公开展示',
    done: '已切换为先审后发：新评论需审核后公开',
  },
  post: {
    name: '先发后审',
    line: '新评论立即公开，可随时驳回/删除',
    done: '已切换为先发后审：新评论立即公开',
  },
}

/** How comments are reviewed in the whole country: a city sees it, and headquarters sets it. */
export function ModeCard() {
  const query = useScreenQuery(reviewMode)
  const { isReadonly } = useInspect()
  const { isDelegate } = useDelegate()
  const isOfCity = isCityAccount(useAuth().profile) || isDelegate
  const toggleMode = useAction(saveReviewMode, {
    done: (_, mode) => MODES[mode].done,
    onDone: (_, mode) => queryClient.setQueryData(reviewMode.queryKey, mode),
  })
  return (
    <Section>
      <Loaded query={query} loading={<Spinner size={16} />}>
        {(mode) => {
          const { name, line } = MODES[mode === 'pre' ? 'pre' : 'post']
          return (
            <Inline apart>
              <View className="shrink">
                <Inline>
                  <Line strong>{`评论审核模式：${name}`}</Line>
                  <Line quiet>{line}</Line>
                </Inline>
              </View>
              {toggleMode.isBusy ? (
                <Spinner size={16} />
              ) : (
                <Toggle
                  label="先审后发"
                  text={isOfCity ? '由总部统一设置' : '对全国生效'}
                  value={mode === 'pre'}
                  disabled={isReadonly || isOfCity}
                  onChange={(isOn) => toggleMode.run(isOn ? 'pre' : 'post')}
                />
              )}
            </Inline>
          )
        }}
      </Loaded>
    </Section>
  )
}
