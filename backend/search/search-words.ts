import { readSetting, saveSetting } from '../core/settings'
import type { Db } from '../core/store'

interface Synonym {
  /** As people say it. */
  from: string
  /** As the catalogue calls it. */
  to: string
}

const DEFAULT_HOT_WORDS = ['助浴', '陪诊', '理发', '康复训练', '住院陪护', '助餐', '保洁', '法律']

const sampleSynonyms: Synonym[] = [
  { from: '洗澡', to: '助浴' },
  { from: '看病', to: '陪诊' },
  { from: '褥疮', to: '压疮' },
  { from: '剪头发', to: '理发' },
  { from: '做饭', to: '烹饪' },
  { from: '烧饭', to: '三菜一汤' },
  { from: '打扫', to: '保洁' },
  { from: '护工', to: '陪护' },
  { from: '按摩', to: '推拿' },
  { from: '打针', to: '注射' },
  { from: '遗嘱', to: '法律' },
  { from: '律师', to: '法律' },
]

/** The words that headquarters steers the search with. */
export const hotWords = (db: Db): string[] => {
  const words = readSetting(db, 'search_hot_words') as string[] | undefined
  return words?.length ? words : DEFAULT_HOT_WORDS
}

export const synonyms = (db: Db) => (readSetting(db, 'search_synonyms') ?? []) as Synonym[]

export const isBlocked = (db: Db, keyword: string) =>
  ((readSetting(db, 'search_blocked_words') ?? []) as string[]).some((word) =>
    keyword.includes(normal(word)),
  )

export function seedSearchWords(db: Db) {
  saveSetting(db, 'search_synonyms', sampleSynonyms)
  saveSetting(db, 'search_blocked_words', ['博彩', '神药', '代孕'])
}

/** Blanks, capitals and full-width letters make no difference. */
export const normal = (text: string) => text.normalize('NFKC').replace(/\s/g, '').toLowerCase()
