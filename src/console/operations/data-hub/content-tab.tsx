import type { UseQueryResult } from '@tanstack/react-query'
import { View } from 'react-native'
import { ALL, Chips, FilterBar, Grid, IconButton, Line, StatTiles } from '@/console/kit'
import { fmtYuan } from '@/core/format/format'
import { safeArray } from '@/core/format/safe'
import { Tag } from '@/core/ui/status-pill'
import type { DataHubContent, Range } from './data-hub-requests'
import * as hub from './hub-formats'
import { Ranking } from './ranking'
import { Source } from './source'

const RANGES = [{ key: '7', label: '近7天' }, { key: '30', label: '近30天' }, ALL] as const

type Props = { query: UseQueryResult<DataHubContent>; range: Range; onRange: (to: Range) => void }

export function ContentTab({ query, range, onRange }: Props) {
  return (
    <>
      <FilterBar>
        <Chips label="时间范围" choices={RANGES} value={range} onChange={onRange} />
        <View className="ml-auto">
          <IconButton icon="rotate" label="重新加载作品数据" onPress={() => void query.refetch()} />
        </View>
      </FilterBar>
      <Source query={query}>
        {(content, asOf) => (
          <>
            <Totals {...content} asOf={asOf} />
            <Rankings {...content} />
          </>
        )}
      </Source>
    </>
  )
}

const count = (label: string, value?: number) => ({ label, value: hub.fmtNum(value) })

function Totals({ totals, videos, asOf }: DataHubContent & { asOf: string }) {
  const courses = videos?.totals
  return (
    <>
      {totals ? (
        <View className="gap-2">
          <Line quiet>{`文章维度 · 口径：已删除/已驳回不计入 · ${asOf}`}</Line>
          <StatTiles
            least={120}
            stats={[
              count('文章数', totals.articles),
              count('阅读量', totals.reads),
              count('点赞', totals.likes),
              count('评论', totals.comments),
              count('转发', totals.shares),
              count('收藏', totals.favorites),
            ]}
          />
        </View>
      ) : null}
      {courses ? (
        <View className="gap-2">
          <Line quiet>
            {`视频/课程维度 · 口径：上架课程（含免费/付费），互动含视频点赞收藏 · ${asOf}`}
          </Line>
          <StatTiles
            least={120}
            stats={[
              {
                ...count('课程数', courses.videos),
                note: `已售出 ${hub.fmtNum(courses.paidVideos)} 门`,
              },
              count('播放量', courses.plays),
              count('点赞', courses.likes),
              count('评论', courses.comments),
              count('收藏', courses.favorites),
              count('购买人数', courses.buyers),
              {
                label: '课程收入',
                tone: 'price',
                value: hub.fmtMoney(courses.revenue),
                note: `销量 ${hub.fmtNum(courses.purchases)}`,
              },
            ]}
          />
        </View>
      ) : null}
    </>
  )
}

const top = ({ length }: unknown[]) => `TOP ${Math.min(50, length)}`

function Rankings({ list, videos }: DataHubContent) {
  const articles = safeArray(list)
  const courses = safeArray(videos?.list)
  return (
    <Grid least={440} most={2}>
      <Ranking
        title="文章 TOP（按阅读量）"
        beside={top(articles)}
        empty="暂无作品数据"
        rows={articles.map((one) => ({
          title: one.title,
          value: one.reads,
          text: hub.fmtNum(one.reads),
          facts: [
            one.category || '未分类',
            `点赞 ${hub.fmtNum(one.likes)}`,
            `评论 ${hub.fmtNum(one.comments)}`,
            `收藏 ${hub.fmtNum(one.favorites)}`,
            `转发 ${hub.fmtNum(one.shares)}`,
            `CTR ${hub.fmtPct(one.ctr)}`,
          ],
        }))}
      />
      <Ranking
        title="视频/课程 TOP（按播放量）"
        beside={top(courses)}
        empty="暂无课程数据"
        tone="warning"
        rows={courses.map((one) => ({
          title: one.title,
          value: one.plays,
          text: hub.fmtNum(one.plays),
          tag:
            one.priceMode === 'paid' ? (
              <Tag text={fmtYuan(one.price)} tone="orange" />
            ) : (
              <Tag text="免费" tone="success" />
            ),
          facts: [
            one.status === 'published' ? '已上架' : one.status === 'draft' ? '草稿' : '已下架',
            `点赞 ${hub.fmtNum(one.likes)}`,
            `收藏 ${hub.fmtNum(one.favorites)}`,
            `购买 ${hub.fmtNum(one.sales)} 人`,
            ...(one.priceMode === 'free' ? [] : [`转化 ${one.convertRate ?? 0}%`]),
          ],
        }))}
      />
    </Grid>
  )
}
