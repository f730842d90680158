import { useRef, useState } from 'react'
import { ScrollView, type StyleProp, View, type ViewStyle } from 'react-native'
import { Button, Control, Dialog, IconButton, INPUT_STYLE, Input, Line } from '@/console/kit'
import { Icon } from '@/core/ui/icon/icon'
import { Spinner } from '@/core/ui/spinner'
import { Text } from '@/core/ui/text'
import { type RegionCascaderValue, regionPathLabel } from './region-value'
import { type Cascade, type CascadeColumn, useCascade } from './use-cascade'

type Props = Partial<Pick<Cascade, 'value' | 'maxLevel'>> & {
  /** Runs when a choice is complete, and at no other time. */
  onChange: (value: RegionCascaderValue) => void
  placeholder?: string
  disabled?: boolean
  /** The title of the dialog. */
  title?: string
  style?: StyleProp<ViewStyle>
}

/** The consoles' one way to choose a province, a city or a district. */
export function RegionCascader({
  value,
  onChange,
  maxLevel = 3,
  placeholder = '请选择省 / 市 / 区县',
  disabled = false,
  title = '选择地区',
  style,
}: Props) {
  const [isOpen, setOpen] = useState(false)
  const label = regionPathLabel(value)
  return (
    <View style={style}>
      <Control
        label={label || placeholder}
        aria-haspopup="dialog"
        disabled={disabled}
        onPress={() => setOpen(true)}
        className={`${INPUT_STYLE} items-center border-edge ${
          disabled ? 'bg-muted-soft opacity-50' : 'bg-surface hover:border-brand'
        }`}
      >
        <Text numberOfLines={1} className={`flex-1 text-caption ${label ? '' : 'text-muted'}`}>
          {label || placeholder}
        </Text>
        <Icon name="chevron-down" tone="muted" size={11} />
      </Control>
      {isOpen && (
        <CascaderDialog
          key={[maxLevel, value?.provinceCode, value?.cityCode, value?.districtCode].join()}
          title={title}
          value={value}
          maxLevel={maxLevel}
          onComplete={(chosen) => {
            onChange(chosen)
            setOpen(false)
          }}
          onClose={() => setOpen(false)}
        />
      )}
    </View>
  )
}

function CascaderDialog({
  title,
  onClose,
  ...cascade
}: Cascade & { title: string; onClose: () => void }) {
  const { columns, chosen, retry } = useCascade(cascade)
  const [keyword, setKeyword] = useState('')
  const clear = () => setKeyword('')
  const label = regionPathLabel(chosen) || regionPathLabel(cascade.value)
  return (
    <Dialog
      title={title}
      size={cascade.maxLevel === 3 ? 'medium' : 'small'}
      closeLabel="关闭地区选择"
      onClose={onClose}
    >
      <View className="gap-2">
        <Input
          label="地区关键字搜索"
          placeholder="搜索已加载的省 / 市 / 区县名称"
          icon="magnifying-glass"
          autoComplete="off"
          value={keyword}
          onChangeText={setKeyword}
          // Enter must not send the form that the picker stands in.
          onSubmitEditing={undefined}
          suffix={
            keyword ? (
              <View className="-my-px -mr-2.5">
                <IconButton icon="xmark" label="清空搜索" onPress={clear} />
              </View>
            ) : null
          }
        />
        <View className="min-h-5">{label ? <Line tone="brand">已选：{label}</Line> : null}</View>
        <View className="h-90 flex-row gap-px overflow-hidden rounded-md border border-line bg-line">
          {columns.map((column) => (
            <View key={column.title} className="flex-1 bg-surface">
              <Text className="bg-muted-soft px-3 py-1.5 text-small text-muted">
                {column.title}
              </Text>
              <ColumnBody
                {...column}
                keyword={keyword.trim()}
                onChoose={(node) => {
                  clear()
                  column.onChoose(node)
                }}
                onRetry={() => {
                  clear()
                  retry()
                }}
              />
            </View>
          ))}
        </View>
      </View>
    </Dialog>
  )
}

/** The height of `h-8`. */
const ROW_HEIGHT = 32

type BodyProps = CascadeColumn & { keyword: string; onRetry: () => void }

function ColumnBody({ nodes, chosen, keyword, onChoose, onRetry, ...state }: BodyProps) {
  const scroller = useRef<ScrollView>(null)
  const shown = nodes.filter(({ name }) => name.includes(keyword))
  if (state.isLoading || state.hasFailed || shown.length === 0) {
    return (
      <View role={state.hasFailed ? 'alert' : undefined} className="items-center gap-2 px-2 py-10">
        {state.isLoading ? (
          <Spinner size={16} />
        ) : state.hasFailed ? (
          <>
            <Line tone="danger">加载失败，请检查网络</Line>
            <Button label="重试" onPress={onRetry} />
          </>
        ) : (
          <Line quiet>{keyword ? '无匹配项' : '请先选择上级'}</Line>
        )}
      </View>
    )
  }

  function showChosen() {
    const at = chosen ? shown.indexOf(chosen) : 0
    scroller.current?.scrollTo({ y: Math.max(0, at - 4) * ROW_HEIGHT, animated: false })
  }
  return (
    <ScrollView
      ref={scroller}
      keyboardShouldPersistTaps="handled"
      nestedScrollEnabled
      onContentSizeChange={showChosen}
      contentContainerClassName="p-1"
    >
      {shown.map((node) => {
        const isChosen = node === chosen
        return (
          <Control
            key={node.code}
            label={`地区选项 ${node.name}`}
            aria-current={isChosen}
            onPress={() => onChoose(node)}
            className={`h-8 flex-row items-center gap-1 rounded px-2 ${
              isChosen ? 'bg-brand-soft' : 'hover:bg-ink/5'
            }`}
          >
            <Text
              numberOfLines={1}
              className={`flex-1 text-caption ${isChosen ? 'font-medium text-brand' : ''}`}
            >
              {node.name}
            </Text>
            {node.hasChildren && !isChosen ? (
              <Icon name="chevron-right" tone="muted" size={10} />
            ) : null}
          </Control>
        )
      })}
    </ScrollView>
  )
}
