import { useEffect, useState } from 'react'
import { useNewest } from '@/core/use-newest'
import { fetchResults, fetchSuggestions } from './search-requests'
import type { SearchAnswer } from './search-result'

const TYPING_PAUSE = 300
const KEYWORD_LENGTH = 50

/** The text of the search field with its suggestions, and the results of the newest search. */
export function useSearch(cityId: number | null) {
  const [text, setText] = useState('')
  const [keyword, setKeyword] = useState('')
  const [answer, setAnswer] = useState<SearchAnswer | null>(null)
  const suggestions = useSuggestions(cityId)
  const { begin } = useNewest()

  async function search(wanted = text) {
    const next = wanted.trim().slice(0, KEYWORD_LENGTH)
    if (!next) return
    const isNewest = begin()
    setText(next)
    setKeyword(next)
    setAnswer(null)
    suggestions.follow('')
    const found = await fetchResults(next, cityId).catch(() => ({ groups: [] }))
    if (isNewest()) setAnswer(found)
  }

  function type(typed: string) {
    setText(typed)
    suggestions.follow(typed)
  }

  return { text, type, keyword, answer, search, suggestions: suggestions.list }
}

/** Suggestions for what is being typed; a text that was searched for needs none. */
function useSuggestions(cityId: number | null) {
  const [typed, setTyped] = useState('')
  const [list, setList] = useState<string[]>([])

  useEffect(() => {
    if (!typed) return
    let isCurrent = true
    const timer = setTimeout(async () => {
      const found = await fetchSuggestions(typed, cityId).catch(() => null)
      if (found && isCurrent) setList(found)
    }, TYPING_PAUSE)
    return () => {
      isCurrent = false
      clearTimeout(timer)
    }
  }, [typed, cityId])

  function follow(text: string) {
    setTyped(text.trim())
    if (!text.trim()) setList([])
  }
  return { list, follow }
}
