import { type ReactNode, useState } from 'react'
import { Animated, Platform } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Press } from '@/core/ui/press'
import { Text } from '@/core/ui/text'
import { type ArticleView, markArticle } from '../article-requests'
import type { RequireLogin } from '../use-login-gate'
import { useMark } from '../use-mark'

type Props = { id: number; article: ArticleView; requireLogin: RequireLogin; onShare: () => void }

export function ArticleButtons({ id, article, requireLogin, onShare }: Props) {
  const [scale] = useState(() => new Animated.Value(1))
  const to = (toValue: number) =>
    Animated.timing(scale, { toValue, duration: 75, useNativeDriver: Platform.OS !== 'web' })
  const both = { requireLogin, failure: '操作失败，请重试', quietMs: 300 }
  const like = useMark({
    ...both,
    isOn: article.is_liked,
    count: article.like_count,
    send(isOn) {
      Animated.sequence([to(1.35), to(1)]).start()
      return markArticle(id, 'like', isOn)
    },
  })
  const favorite = useMark({
    ...both,
    isOn: article.is_favorited,
    count: article.favorite_count,
    send: (isOn) => markArticle(id, 'favorite', isOn),
    done: ({ is_favorited }) => (is_favorited ? '已收藏' : '已取消收藏'),
  })
  return (
    <>
      <Counted name={like.isOn ? '取消点赞' : '点赞'} count={like.count} onPress={like.toggle}>
        <Animated.View style={{ transform: [{ scale }] }}>
          <Icon name="heart" tone={like.isOn ? 'danger' : 'faint'} size={20} />
        </Animated.View>
      </Counted>
      <Counted
        name={favorite.isOn ? '取消收藏' : '收藏'}
        count={favorite.count}
        onPress={favorite.toggle}
      >
        <Icon name="star" tone={favorite.isOn ? 'warning' : 'faint'} size={20} />
      </Counted>
      <Counted name="分享" count={article.share_count ?? 0} onPress={onShare}>
        <Icon name="share-nodes" tone="muted" size={20} />
      </Counted>
    </>
  )
}

function Counted(props: { name: string; count: number; onPress: () => void; children: ReactNode }) {
  return (
    <Press
      label={`${props.name} ${props.count}`}
      onPress={() => props.onPress()}
      className="items-center justify-center gap-0.5"
    >
      {props.children}
      <Text className="text-small text-muted">{props.count}</Text>
    </Press>
  )
}
