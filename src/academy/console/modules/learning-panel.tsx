import { View } from 'react-native'
import {
  ALL,
  Button,
  CheckField,
  Chips,
  ChoiceField,
  type Column,
  choicesIn,
  Field,
  FilterBar,
  FormDialog,
  FormRow,
  Line,
  NumberField,
  Table,
  useEditedRow,
  useList,
  useOpened,
} from '@/console/kit'
import { useMay } from '@/console/shell'
import { AUTHORS } from '@/console/shell/rights'
import { showAlert } from '@/core/dialogs/dialog-bus'
import { useForm } from '@/core/form/use-form'
import { useAction } from '@/core/query/use-action'
import { CLASSROOMS } from '../../classrooms'
import { type LearningModule, moduleList, removeModule, saveModule } from './module-requests'
import {
  formOfModule,
  MODULE_TYPES,
  type ModuleForm,
  moduleBody,
  moduleErrors,
  moduleLine,
} from './module-rules'

const ROOMS = choicesIn(CLASSROOMS)
const ROOM_FILTERS = [ALL, ...ROOMS]

const COLUMNS: Column<LearningModule>[] = [
  { title: '标题', width: 280, main: true, cell: ({ title }) => <Line strong>{title}</Line> },
  { title: '教室 · 类型 · 时长', width: 400, cell: moduleLine },
]

/** Simple study materials, by classroom. */
export function LearningPanel() {
  const mayWrite = useMay()(AUTHORS)
  const list = useList(moduleList, { qualification_type: '' })
  const editor = useOpened<{ id?: number }>()
  const remove = useAction(removeModule, {
    confirm: ({ title }) => ({
      title: '确认删除',
      text: `删除学习资料：${title}`,
      yes: '删除',
      danger: true,
    }),
    failed: '删除失败',
  })
  return (
    <>
      <FilterBar>
        <Chips label="教室" choices={ROOM_FILTERS} {...list.filter('qualification_type')} />
        <View className="grow items-end">
          {mayWrite && <Button kind="primary" label="+ 新增" onPress={() => editor.open({})} />}
        </View>
      </FilterBar>
      <Table
        label="学习资料"
        list={list}
        columns={COLUMNS}
        empty="暂无学习资料"
        actionsWidth={140}
        actions={
          mayWrite
            ? (saved) => [
                { label: '编辑', onPress: () => editor.open({ id: saved.id }) },
                { label: '删除', kind: 'danger', onPress: () => remove.run(saved) },
              ]
            : undefined
        }
      />
      {editor.item && <ModuleDialog {...editor.item} onClose={editor.close} />}
    </>
  )
}

const tell = (error: string, name: keyof ModuleForm) =>
  void showAlert(name === 'title' ? '错误' : '保存失败', error)

function ModuleDialog({ id, onClose }: { id?: number; onClose: () => void }) {
  const saved = useEditedRow(moduleList({ qualification_type: '' }), id)
  const form = useForm(formOfModule(saved.data), moduleErrors)
  const save = useAction((values: ModuleForm) => saveModule(id, moduleBody(values)), {
    failed: '保存失败',
    onDone: onClose,
  })
  return (
    <FormDialog
      size="medium"
      title={id ? '编辑学习资料' : '新增学习资料'}
      form={form}
      query={saved}
      onClose={onClose}
      submit={{ label: '保存', busy: save.isBusy, onPress: () => form.submit(save.run, tell) }}
    >
      <Field label="标题" placeholder="请输入标题" {...form.text('title')} />
      <ChoiceField
        label="所属教室"
        choices={ROOMS}
        value={form.values.qualification_type}
        onChange={(key) => form.set({ qualification_type: key, classroom: CLASSROOMS[key] })}
      />
      <FormRow>
        <ChoiceField label="资料类型" choices={MODULE_TYPES} {...form.choice('type')} />
        <NumberField label="学习时长（分钟）" {...form.text('duration_min')} />
      </FormRow>
      <Field
        multiline
        label="正文内容"
        placeholder="输入学习资料正文、视频URL或文档说明"
        {...form.text('content')}
      />
      <Field
        label="附件 JSON（可选）"
        placeholder='["url1","url2"]'
        {...form.text('attachments')}
      />
      <CheckField label="设为必修" {...form.choice('is_required')} />
    </FormDialog>
  )
}
