/*
 * Lets the user pick one of many choices from a list that opens under a box. `SelectBox` draws the
 * box, measures where it stands and mounts `Menu` only while open; `Select` merely puts a name
 * before it. `Menu` filters and shows the entries and hands a picked key back to `SelectBox`,
 * which closes the list and then tells the owner. The chosen value stays with the owner, so the
 * box changes its words only when a new `value` or `shown` comes in.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react'
import { Platform, ScrollView, View } from 'react-native'
import { Icon } from '@/core/ui/icon/icon'
import { Text } from '@/core/ui/text'
import { arrowKeys } from './arrow-keys'
import { Control } from './control'
import { Input } from './field'
import type { Choice } from './filters'
import { type Point, Popover } from './popover'

type Option<Key> = Choice<Key> & { note?: string }

type Props<Key> = {
  label: string
  /** A `note` is a quieter line under its entry. */
  choices: readonly Option<Key>[]
  value: Key | null | undefined
  onChange: (key: Key) => void
  /** Stands there while `value` is none of the choices. */
  placeholder?: string
  disabled?: boolean
  /**
   * Only whether it is set matters here: it colours the edge, and its words are not drawn.
   */
  error?: string
  /** The box's words, where they are not the chosen entry's. */
  shown?: string
  /** What the list says when it has no entry. */
  empty?: string
  /** The list opens each time this rises: for a choice that follows from another. */
  openCount?: number
}

/**
 * Counted on all choices: 11 show no search input, 12 do.
 */
const SEARCH_FROM = 12
/**
 * In pixels, the `min-h-8` of an `Entry`. `showChosen` computes its offset from it, so change both
 * together.
 */
const ENTRY_HEIGHT = 32
const LEAST_WIDTH = 160

/** One of many, behind its name in a `FilterBar`. A handful of choices are `Chips`. */
export function Select<Key extends string | number>(props: Props<Key> & { width?: number }) {
  // `width` is held back from the box, which fills the view around it.
  const { width = LEAST_WIDTH, ...box } = props
  return (
    <View className="max-w-full flex-row items-center gap-2">
      <Text aria-hidden className="text-caption text-muted">
        {box.label}
      </Text>
      <View className="shrink" style={{ width }}>
        <SelectBox {...box} />
      </View>
    </View>
  )
}

/** The bare box of `Select`, as wide as its place. Its name reads "label：chosen". */
export function SelectBox<Key extends string | number>(props: Props<Key>) {
  const { label, choices, value, onChange, placeholder = '请选择', disabled, error } = props
  const box = useRef<View>(null)
  const [isOpen, setOpen] = useState(false)
  const [place, setPlace] = useState({ x: 0, y: 0, width: 0 })
  // An empty `shown` falls through to the chosen entry's label. With no match this is undefined,
  // and the placeholder stands in the box.
  const chosen = props.shown || choices.find(({ key }) => key === value)?.label

  function open() {
    // The list starts 4 below the box: one at y 100 with a height of 32 gives 136. The measures
    // arrive through a callback, so the list may be drawn first at the place held before.
    box.current?.measureInWindow((x, y, width, height) => setPlace({ x, y: y + height + 4, width }))
    setOpen(true)
  }
  // An effect event sees the newest `open` without being a dependency, so that only a change of
  // `openCount` opens the list. Zero or undefined leaves it closed.
  const openUnasked = useEffectEvent(open)
  useEffect(() => {
    if (props.openCount) openUnasked()
  }, [props.openCount])

  // An error outranks the open state, so the edge stays red while the list is open.
  const edge = error ? 'border-danger' : isOpen ? 'border-brand' : 'border-edge'
  return (
    <View ref={box} collapsable={false}>
      <Control
        label={`${label}：${chosen ?? placeholder}`}
        aria-expanded={isOpen}
        disabled={disabled}
        onPress={open}
        className={`h-8 flex-row items-center gap-2 rounded-md border px-2.5 ${edge} ${
          disabled ? 'bg-muted-soft' : 'bg-surface hover:border-brand'
        }`}
      >
        <Text
          numberOfLines={1}
          className={`flex-1 text-left text-caption ${chosen && !disabled ? '' : 'text-muted'}`}
        >
          {chosen ?? placeholder}
        </Text>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} tone="muted" size={11} />
      </Control>
      {isOpen ? (
        <Menu
          label={label}
          choices={choices}
          value={value}
          empty={props.empty}
          place={place}
          onClose={() => setOpen(false)}
          onChange={(key) => {
            setOpen(false)
            // Picking the entry that is already chosen just closes the list.
            if (key !== value) onChange(key)
          }}
        />
      ) : null}
    </View>
  )
}

type MenuProps<Key> = Props<Key> & { place: Point & { width: number }; onClose: () => void }

function Menu<Key extends string | number>(props: MenuProps<Key>) {
  const { label, choices, value, onChange, place, onClose } = props
  const scroller = useRef<ScrollView>(null)
  // Starts empty at each opening, because closing unmounts the menu.
  const [text, setText] = useState('')
  const word = text.trim().toLowerCase()
  // An empty word is contained in every label, so all choices show until something is typed.
  const found = choices.filter((choice) => choice.label.toLowerCase().includes(word))
  // A position among the found entries, not among all choices; -1 when the chosen one is filtered
  // out or there is none.
  const chosenAt = found.findIndex(({ key }) => key === value)
  // Asks `choices` and not `found`, or the input would vanish while typing narrows the list.
  const hasSearch = choices.length >= SEARCH_FROM
  // Leaves up to three entries visible above the chosen one: position 10 scrolls to 7 × 32 = 224,
  // while 2 and -1 both stay at 0. It runs from `onLayout`, as the list cannot scroll before it is
  // laid out.
  const showChosen = () =>
    scroller.current?.scrollTo({ y: Math.max(0, chosenAt - 3) * ENTRY_HEIGHT, animated: false })

  // The list is at least 160 wide, also while `place` still has its initial width of 0. Focus goes
  // to the search input if there is one, otherwise to the chosen entry, or to the first when none
  // is chosen.
  return (
    <Popover label={label} at={place} width={Math.max(place.width, LEAST_WIDTH)} onClose={onClose}>
      <View className="gap-1" {...arrowKeys('down', 'radio')}>
        {hasSearch ? (
          <Input
            autoFocus
            label="搜索"
            placeholder="搜索"
            icon="magnifying-glass"
            autoComplete="off"
            value={text}
            onChangeText={setText}
            onSubmitEditing={() => word && found[0] && onChange(found[0].key)}
          />
        ) : null}
        <ScrollView
          ref={scroller}
          onLayout={showChosen}
          keyboardShouldPersistTaps="handled"
          className="max-h-68"
        >
          <View role="radiogroup" aria-label={label}>
            {found.map((choice, at) => (
              <Entry
                key={choice.key}
                choice={choice}
                isOn={at === chosenAt}
                takesFocus={!hasSearch && at === Math.max(0, chosenAt)}
                onPress={() => onChange(choice.key)}
              />
            ))}
          </View>
        </ScrollView>
        {found.length === 0 ? (
          <Text className="px-2 pb-2 text-caption text-muted">{props.empty ?? '暂无可选项'}</Text>
        ) : null}
      </View>
    </Popover>
  )
}

type EntryProps = {
  /**
   * The key's type does not matter here: `onPress` already carries the key.
   */
  choice: Option<unknown>
  isOn: boolean
  takesFocus: boolean
  onPress: () => void
}

function Entry({ choice, isOn, takesFocus, onPress }: EntryProps) {
  return (
    <Control
      ref={takesFocus ? focusIt : undefined}
      role="radio"
      label={choice.label}
      aria-checked={isOn}
      disabled={choice.disabled}
      onPress={onPress}
      className={`min-h-8 flex-row items-center gap-2 rounded-md px-2 py-1 web:-outline-offset-2! ${
        choice.disabled ? 'opacity-50' : isOn ? 'bg-brand-soft' : 'hover:bg-ink/8'
      }`}
    >
      <View className="flex-1">
        <Text className={`text-caption ${isOn ? 'font-medium text-brand' : ''}`}>
          {choice.label}
        </Text>
        {choice.note ? <Text className="text-small text-muted">{choice.note}</Text> : null}
      </View>
      {isOn ? <Icon name="check" tone="brand" size={12} /> : null}
    </Control>
  )
}

/**
 * Stands outside the component to remain the same function: React calls a ref anew whenever its
 * function changes, and an inline one would pull the focus back at each render. On unmount it gets
 * null.
 */
const focusIt = (view: View | null) => {
  if (Platform.OS === 'web') view?.focus()
}
