import { View } from 'react-native'
import {
  ALL,
  Button,
  Chips,
  type Column,
  choicesIn,
  FilterBar,
  Inline,
  Line,
  SearchField,
  Table,
  useList,
  useOpened,
} from '@/console/kit'
import { useMay } from '@/console/shell'
import { AUTHORS } from '@/console/shell/rights'
import { useAction } from '@/core/query/use-action'
import { StatusPill, Tag } from '@/core/ui/status-pill'
import { CategoryField } from '../category-field'
import { CoverTile } from '../cover-tile'
import { CourseEditor } from './course-editor'
import { courseList, removeCourse, togglePublish } from './course-requests'
import { COURSE_STATUS } from './course-rules'
import type { Course } from './course-types'

const STATUS_FILTERS = [ALL, ...choicesIn(COURSE_STATUS)]

const COLUMNS: Column<Course>[] = [
  { title: '封面', width: 140, cell: (course) => <CoverTile uri={course.cover_url} icon="book" /> },
  {
    title: '课程',
    width: 340,
    main: true,
    cell: ({ title, category_name, chapter_count = 0, paper_id, paper_title }) => (
      <>
        <Line strong lines={1}>
          {title}
        </Line>
        <Inline>
          <Line quiet>{`${category_name || '未分类'} · ${chapter_count} 章节 ·`}</Line>
          <Line quiet tone={paper_id ? 'warning' : 'muted'}>
            {paper_id ? `结业考：${paper_title || '已关联'}` : '未关联结业考'}
          </Line>
        </Inline>
      </>
    ),
  },
  {
    title: '状态',
    width: 110,
    cell: ({ status }) => <StatusPill status={COURSE_STATUS[status] ?? status} />,
  },
  {
    title: '适用护工',
    width: 200,
    cell: ({ caregiver_tags = [] }) => (
      <Inline>
        {caregiver_tags.map((tag) => (
          <Tag key={tag} text={tag} tone="neutral" />
        ))}
      </Inline>
    ),
  },
]

/** The courses that study tasks can assign. */
export function CoursePanel() {
  const mayWrite = useMay()(AUTHORS)
  const list = useList(courseList, { keyword: '', status: '', category_id: '' as number | '' })
  const editor = useOpened<{ id?: number }>()
  const publish = useAction(togglePublish, {
    failed: { title: '错误', otherwise: '发布状态变更失败' },
  })
  const remove = useAction(removeCourse, {
    confirm: ({ title }) => ({
      title: '确认删除',
      text: `确定删除课程「${title}」吗？其下所有章节将一并删除。`,
      yes: '删除',
      danger: true,
    }),
    failed: { title: '错误', otherwise: '删除失败' },
  })
  const { category_id } = list.filters

  return (
    <>
      <FilterBar>
        <SearchField placeholder="搜索课程标题" {...list.filter('keyword')} />
        <View className="w-32">
          <CategoryField
            label="分类筛选"
            placeholder="按分类"
            title="按分类筛选（叶子节点）"
            value={category_id || null}
            shown={category_id ? '已选分类' : undefined}
            onChange={({ id }) => list.setFilters({ category_id: id })}
          />
        </View>
        <Chips label="状态" choices={STATUS_FILTERS} {...list.filter('status')} />
        <View className="grow items-end">
          {mayWrite && (
            <Button kind="primary" icon="plus" label="新增课程" onPress={() => editor.open({})} />
          )}
        </View>
      </FilterBar>
      <Table
        label="课程"
        list={list}
        columns={COLUMNS}
        empty={mayWrite ? '暂无课程，点击「新增课程」开始编排' : '暂无课程'}
        emptyIcon="book"
        failure="加载课程列表失败"
        actionsWidth={190}
        actions={
          mayWrite
            ? (course) => [
                { label: '编辑', onPress: () => editor.open({ id: course.id }) },
                {
                  label: course.status === 'published' ? '下线' : '发布',
                  disabled: publish.isBusy,
                  onPress: () => publish.run(course),
                },
                { label: '删除', kind: 'danger', onPress: () => remove.run(course) },
              ]
            : undefined
        }
      />
      {editor.item && <CourseEditor {...editor.item} onClose={editor.close} />}
    </>
  )
}
