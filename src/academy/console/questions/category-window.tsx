import { useState } from 'react'
import { View } from 'react-native'
import { Button, Dialog, EmptyState, IconButton, Input, Loaded } from '@/console/kit'
import { inDialog } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { useScreenQuery } from '@/core/query/use-screen-query'
import { addCategory, categoryTree, deleteCategory, renameCategory } from '../academy-requests'
import type { QuestionCategory } from '../academy-types'
import { CategoryTree } from '../pickers'

type Props = {
  selectedId: number | null
  /**
   * Runs for a choice, when the selected leaf gets another name, and with nothing when it is
   * deleted.
   */
  onSelect: (leaf?: QuestionCategory) => void
  onClose: () => void
}

/** Chooses a question's leaf, and keeps the tree. All its actions take the one typed name. */
export function CategoryWindow({ selectedId, onSelect, onClose }: Props) {
  const query = useScreenQuery(categoryTree)
  const [text, setText] = useState('')
  const name = text.trim()
  const add = useAction((parentId: number | null) => addCategory(name, parentId), {
    failed: '新增失败',
    onDone: () => setText(''),
  })
  const rename = useAction((id: number) => renameCategory(id, name), {
    failed: '重命名失败',
    onDone(_, id) {
      setText('')
      if (id === selectedId) onSelect({ id, name })
    },
  })
  const remove = useAction(deleteCategory, {
    confirm: {
      title: '确认删除',
      text: '删除该分类（需先删除其子分类和关联题目）',
      yes: '删除',
      danger: true,
    },
    failed: '删除失败',
    onDone: (_, id) => id === selectedId && onSelect(),
  })
  const addUnder = (id: number | null) => (name ? add.run(id) : inDialog('请先输入分类名称'))

  const actions = (node: QuestionCategory) => (
    <>
      <IconButton
        icon="plus"
        label={`为${node.name}新增子分类`}
        onPress={() => addUnder(node.id)}
      />
      <IconButton
        icon="pen"
        label={`重命名${node.name}`}
        onPress={() => (name ? rename.run(node.id) : inDialog('请先输入新的分类名称'))}
      />
      <IconButton
        icon="trash-can"
        tone="danger"
        label={`删除${node.name}`}
        onPress={() => remove.run(node.id)}
      />
    </>
  )
  return (
    <Dialog
      title="分类（多级树，题目挂叶子节点）"
      actions={[{ label: '完成', kind: 'primary', onPress: onClose }]}
      onClose={onClose}
    >
      <View className="flex-row gap-2">
        <View className="flex-1">
          <Input
            label="分类名称"
            placeholder="输入分类名称后，点击对应操作"
            value={text}
            onChangeText={setText}
            onSubmitEditing={() => addUnder(null)}
          />
        </View>
        <Button label="新增一级分类" busy={add.input === null} onPress={() => addUnder(null)} />
      </View>
      <Loaded query={query}>
        {(tree) =>
          tree.length === 0 ? (
            <EmptyState icon="folder-open" title="暂无分类，请先新增一级分类" />
          ) : (
            <View>
              <CategoryTree
                tree={tree}
                selectedId={selectedId}
                onSelect={onSelect}
                actions={actions}
              />
            </View>
          )
        }
      </Loaded>
    </Dialog>
  )
}
