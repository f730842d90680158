import { View } from 'react-native'
import {
  Button,
  type Column,
  EmptyState,
  FailureNotice,
  Inline,
  Line,
  PlainTable,
  Section,
  useOpened,
} from '@/console/kit'
import type { Loadable } from '@/core/query/query-view'
import { useAction } from '@/core/query/use-action'
import { Tag } from '@/core/ui/status-pill'
import { isOfHq, useMallDesk } from '../mall-desk'
import { removeCat, saveAsCity } from '../mall-requests'
import type { MallCategory } from '../mall-types'
import { CategoryDialog, SAVED_AS_CITY } from './category-dialog'

const COLUMNS: Column<MallCategory>[] = [
  {
    title: '类目',
    width: 280,
    main: true,
    cell: (category) => (
      <Inline>
        <Line strong>{category.name}</Line>
        {isOfHq(category) ? (
          <Tag text="总部来源" tone="navy" />
        ) : (
          <Tag text="本城来源" tone="warning" />
        )}
        {category.status === 'on' ? (
          <Tag text="启用" tone="success" />
        ) : (
          <Tag text="停用" tone="muted" />
        )}
      </Inline>
    ),
  },
  {
    title: '归属',
    width: 200,
    main: true,
    cell: (category) =>
      `所属城市：${category.city_name || (isOfHq(category) ? '平台总部' : '本城')}`,
  },
]

type Props = {
  categories: Loadable<MallCategory[]>
  /** Whether the list is unfolded. */
  value: boolean
  onChange: (isOpen: boolean) => void
}

export function CategoryCard({ categories, value: isOpen, onChange }: Props) {
  const { isHq, mayEdit } = useMallDesk()
  const editing = useOpened<{ category?: MallCategory }>()
  const copy = useAction(saveAsCity, {
    confirm: ({ name }) => ({
      title: '另存为本城',
      text: `将「${name}」复制为本城经营类目，总部类目保持不变。`,
      yes: '确认',
    }),
    done: SAVED_AS_CITY,
    failed: '操作失败',
  })
  const remove = useAction(removeCat, {
    confirm: ({ name }) => ({
      title: '删除类目',
      text: `确认删除「${name}」？删除后存量子类目不影响历史商品，但将无法再被新商品选择。`,
      yes: '删除',
      danger: true,
    }),
    failed: '操作失败',
  })

  const actionsOf = (category: MallCategory) => [
    !isHq && isOfHq(category)
      ? { label: '另存为本城', disabled: copy.isBusy, onPress: () => copy.run(category) }
      : { label: '编辑', onPress: () => editing.open({ category }) },
    isHq && {
      label: '删除',
      kind: 'danger' as const,
      disabled: remove.isBusy,
      onPress: () => remove.run(category),
    },
  ]

  const all = categories.data
  return (
    <Section
      title="经营类目管理"
      beside={
        <View className="-my-1 flex-1 flex-row items-center gap-2">
          <View className="flex-1">{all && <Line tone="muted">共 {all.length} 个类目</Line>}</View>
          {isHq && mayEdit && <Button label="＋ 新增类目" onPress={() => editing.open({})} />}
          <Button kind="text" label={isOpen ? '收起' : '展开'} onPress={() => onChange(!isOpen)} />
        </View>
      }
    >
      <FailureNotice query={categories} title="类目加载失败" />
      {isOpen && all?.length === 0 && <EmptyState title="暂无经营类目" />}
      {isOpen && all && all.length > 0 && (
        <PlainTable
          label="经营类目"
          rows={all}
          columns={COLUMNS}
          actions={mayEdit ? actionsOf : undefined}
        />
      )}
      {editing.item && <CategoryDialog {...editing.item} onClose={editing.close} />}
    </Section>
  )
}
