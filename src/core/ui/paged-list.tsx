import type { ReactElement, Ref } from 'react'
import { FlatList, View } from 'react-native'
import { apiErrorText } from '@/core/api/api'
import type { PagedQuery } from '@/core/query/use-paged-query'
import { usePull } from '@/core/query/use-pull'
import { Button } from './button'
import { RefreshControl } from './refresh-control'
import { Spinner } from './spinner'
import { EmptyView, ErrorView, SkeletonCards } from './state-views'
import { Text } from './text'

type Props<Item> = {
  /** The list, as `usePagedQuery` gives it. */
  query: PagedQuery<Item>
  renderItem: (item: Item) => ReactElement
  /** Shown when there is nothing: a text, or a view that also leads on. */
  empty: string | ReactElement
  header?: ReactElement
  /** Stands in for the first page until it is there, in the shape of the entries. */
  loading?: ReactElement
  /** Whether further pages come while scrolling, or only on "加载更多". */
  more?: 'scroll' | 'button'
  listRef?: Ref<FlatList<Item>>
}

/** A list of any length that fills the rest of its screen and scrolls by itself. */
export function PagedList<Item>({
  query,
  renderItem,
  empty,
  header,
  loading = <SkeletonCards />,
  more = 'scroll',
  listRef,
}: Props<Item>) {
  const pull = usePull(query)
  return (
    <FlatList
      ref={listRef}
      className="flex-1"
      contentContainerClassName="p-4"
      data={query.items}
      keyExtractor={(item) => String(query.idOf(item))}
      renderItem={({ item }) => renderItem(item)}
      ItemSeparatorComponent={Gap}
      ListHeaderComponent={header}
      ListHeaderComponentClassName={header ? 'pb-3' : ''}
      ListEmptyComponent={<Nothing query={query} empty={empty} loading={loading} />}
      ListFooterComponent={query.items.length > 0 ? <ListEnd query={query} /> : null}
      refreshControl={<RefreshControl {...pull} />}
      onEndReached={() => {
        if (more === 'scroll' && query.hasMore && !query.moreFailed) void query.loadMore()
      }}
      onEndReachedThreshold={0.5}
    />
  )
}

// A `Screen` around it must not scroll as well.
PagedList.screenRole = 'list' as const

const Gap = () => <View className="h-3" />

type NothingProps = {
  query: Pick<PagedQuery<never>, 'loaded' | 'error' | 'refetch'>
  empty: string | ReactElement
  loading: ReactElement
}

function Nothing({ query, empty, loading }: NothingProps) {
  if (query.error) {
    return <ErrorView text={apiErrorText(query.error)} onRetry={() => void query.refetch()} />
  }
  if (!query.loaded) return loading
  return typeof empty === 'string' ? <EmptyView text={empty} /> : empty
}

type ListEndProps = {
  query: Pick<PagedQuery<never>, 'hasMore' | 'loadingMore' | 'moreFailed' | 'loadMore'>
}

function ListEnd({ query }: ListEndProps) {
  const { hasMore, loadingMore, moreFailed, loadMore } = query
  // One height for all, or the list would jump under the finger.
  return (
    <View className="h-16 flex-row items-center justify-center gap-2">
      {loadingMore ? (
        <>
          <Spinner size={18} />
          <Text className="text-caption text-muted">加载中...</Text>
        </>
      ) : hasMore ? (
        <Button
          small
          kind="plain"
          label={moreFailed ? '加载失败，点击重试' : '加载更多'}
          onPress={() => void loadMore()}
        />
      ) : (
        <Text className="text-caption text-muted">没有更多了</Text>
      )}
    </View>
  )
}
