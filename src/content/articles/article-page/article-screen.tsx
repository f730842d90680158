import { useState } from 'react'
import { ScrollView, View } from 'react-native'
import { ApiError, NO_ANSWER } from '@/core/api/api'
import { fmtDate } from '@/core/format/format'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { asId, asText } from '@/core/router/params'
import { useSafeRouter, useSafeSearchParams } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { KeyboardAvoid } from '@/core/ui/keyboard-avoid'
import { Screen } from '@/core/ui/screen'
import { SmartImage } from '@/core/ui/smart-image'
import { EmptyView, LoadingView } from '@/core/ui/state-views'
import { Tag } from '@/core/ui/status-pill'
import { Text } from '@/core/ui/text'
import { useAuth } from '@/session/auth-context'
import { PageHeader } from '@/session/page-header'
import { MarkdownView } from '../../markdown/lazy-markdown'
import { type ArticleView, articleView } from '../article-requests'
import { CommentBar } from '../comments/comment-bar'
import { CommentSection } from '../comments/comment-section'
import { useComments } from '../comments/use-comments'
import { useLoginGate } from '../use-login-gate'
import { ArticleButtons } from './article-buttons'
import { Sharing } from './sharing'
import { useReadReport } from './use-read-report'

/** One care guide, with its likes, favourites, shares and comments. Guests read it too. */
export function FamilyArticleDetail() {
  const { id, source } = useSafeSearchParams({ id: asId, source: asText })
  const { isLoading } = useAuth()
  const query = useScreenQuery({ ...articleView(id ?? 0), enabled: !!id && !isLoading })
  const isGone = query.error instanceof ApiError && query.error.status === 404
  const article = isGone ? undefined : query.data
  // A login empties the page for a moment: what was typed and wanted lives above its content.
  const [isSharing, setSharing] = useState(false)
  const share = () => setSharing(true)
  const requireLogin = useLoginGate(id ?? 0, !!article, share)
  const comments = useComments(id ?? 0, !!article, requireLogin)
  const scrolling = useReadReport(id, source)

  if (!id || !article) {
    return (
      <Screen>
        <PageHeader title="文章" />
        {!id || isGone ? (
          <Missing text={query.error ? goneText(query.error) : '文章不存在'} />
        ) : query.error ? (
          <Missing text={NO_ANSWER} onRetry={() => void query.refetch()} />
        ) : (
          <LoadingView />
        )}
      </Screen>
    )
  }
  return (
    <Screen safeAreaEdges={['top', 'left', 'right']}>
      <KeyboardAvoid belowStatusBar>
        <PageHeader title={article.title} />
        <ScrollView
          tabIndex={0}
          className="flex-1 bg-surface"
          keyboardShouldPersistTaps="handled"
          {...scrolling}
        >
          {article.cover_url ? (
            <SmartImage eager uri={article.cover_url} className="aspect-video w-full" />
          ) : null}
          <View className="gap-4 px-5 py-4">
            <Head article={article} />
            <View className="h-px bg-line" />
            <MarkdownView content={article.body} />
          </View>
          <CommentSection comments={comments} counted={article.comment_count} />
        </ScrollView>
        <CommentBar comments={comments}>
          <ArticleButtons
            article={article}
            id={id}
            requireLogin={requireLogin}
            onShare={() => requireLogin('share') && share()}
          />
        </CommentBar>
      </KeyboardAvoid>
      <Sharing id={id} article={article} isOpen={isSharing} onClose={() => setSharing(false)} />
    </Screen>
  )
}

const goneText = ({ message }: Error) =>
  message.startsWith('请求失败(') ? '文章不存在或已下架' : message

function Missing({ text, onRetry }: { text: string; onRetry?: () => void }) {
  const router = useSafeRouter()
  return (
    <View role="alert">
      <EmptyView icon="newspaper" text={text}>
        <View className="w-40 gap-3">
          {onRetry ? <Button label="点击重试" onPress={onRetry} /> : null}
          <Button
            label="回到首页"
            kind={onRetry ? 'soft' : 'primary'}
            onPress={() => router.replace('/')}
          />
        </View>
      </EmptyView>
    </View>
  )
}

function Head({ article }: { article: ArticleView }) {
  const { title, subtitle, author, created_at, category } = article
  const quiet = 'text-small text-muted'
  return (
    <View className="gap-2">
      <Text selectable className="text-headline font-extrabold">
        {title}
      </Text>
      {subtitle ? <Text className="text-muted">{subtitle}</Text> : null}
      <View className="flex-row flex-wrap items-center gap-x-1 gap-y-1">
        {author ? <Text className={quiet}>作者 {author}</Text> : null}
        {created_at ? <Text className={quiet}>{fmtDate(created_at)}</Text> : null}
        {category ? <Tag text={category} tone="brand" /> : null}
        {article.is_original ? <Tag text="原创" tone="warning" /> : null}
        <Text className={`ml-auto ${quiet}`}>{article.read_count ?? 0} 阅读</Text>
      </View>
    </View>
  )
}
