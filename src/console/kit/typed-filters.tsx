import { useState } from 'react'
import { View } from 'react-native'
import { Button } from './button'
import { Input } from './field'
import { FilterBar } from './filters'
import { SubmitContext } from './submit'
import type { List } from './use-list'

type Texts = Record<string, string>

type Filtered<Filters> = List<unknown> & {
  filters: Filters
  setFilters: (changes: Partial<Filters>) => void
  turnTo: (page: number, changes?: Partial<Filters>) => void
}

/**
 * Free texts above a `useList`, by their placeholders. They count from "查询" or Enter on, and also
 * when a page is turned. Show the `list` that comes back.
 */
export function useTypedFilters<Filters extends Texts, Whole extends Filtered<Filters>>(
  list: Whole & { filters: Filters },
  placeholders: Record<keyof Filters, string>,
) {
  const [typed, setTyped] = useState<Partial<Filters>>({})
  const search = () => list.setFilters(typed)
  const bar = (
    <FilterBar>
      <View className="flex-1 flex-row flex-wrap gap-2">
        <SubmitContext value={search}>
          {Object.entries<string>(placeholders).map(([name, placeholder]) => (
            <View key={name} className="min-w-44 flex-1">
              <Input
                label={placeholder}
                placeholder={placeholder}
                autoCapitalize="none"
                autoComplete="off"
                value={typed[name] ?? list.filters[name] ?? ''}
                onChangeText={(text) => setTyped((old) => ({ ...old, [name]: text }))}
              />
            </View>
          ))}
        </SubmitContext>
        <Button kind="primary" label="查询" onPress={search} />
      </View>
    </FilterBar>
  )
  return { bar, list: { ...list, turnTo: (page: number) => list.turnTo(page, typed) } as Whole }
}
