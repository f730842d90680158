import { readConfigs } from '../console/configs'
import type { Fields } from '../core/body'
import { saveSetting } from '../core/settings'
import type { Db } from '../core/store'

interface Synonym {
  /** The word as people say it. */
  from: string
  /** The word as the catalogue has it. */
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
  { from: '擦玻璃', to: '玻璃清洗' },
  { from: '洗衣服', to: '衣物' },
  { from: '钟点工', to: '钟点' },
  { from: '护工', to: '陪护' },
  { from: '修脚', to: '足部护理' },
  { from: '尿不湿', to: '纸尿裤' },
  { from: '拐棍', to: '拐杖' },
  { from: '按摩', to: '推拿' },
  { from: '打针', to: '注射' },
  { from: '遗嘱', to: '法律' },
  { from: '律师', to: '法律' },
]

const isWord = (word: unknown) => typeof word === 'string' && normal(word) !== ''
const isWeight = (weight: unknown) => typeof weight === 'number' && weight >= 0 && weight <= 100
const fieldsOf = (value: unknown) => (value ?? {}) as Fields

const listOf = <Entry>(fits: (entry: unknown) => boolean, text: string) => ({
  default: [] as Entry[],
  shape: { fits: (list: unknown) => Array.isArray(list) && list.every(fits), text },
})

/** What headquarters steers the search with. */
export const SEARCH_KEYS = {
  search_hot_words: listOf<string>(isWord, '词语的列表'),
  search_blocked_words: listOf<string>(isWord, '词语的列表'),
  search_synonyms: listOf<Synonym>(
    (pair) => isWord(fieldsOf(pair).from) && isWord(fieldsOf(pair).to),
    '「口语词=标准词」的列表',
  ),
  search_weights: {
    default: { hot: 20, sales: 10 },
    shape: {
      fits: (value: unknown) => isWeight(fieldsOf(value).hot) && isWeight(fieldsOf(value).sales),
      text: '两个 0~100 的数字',
    },
  },
}

const tuningOf = (db: Db) => readConfigs(db, SEARCH_KEYS)

export const weightsOf = (db: Db) => tuningOf(db).search_weights

export const hotWords = (db: Db): string[] => {
  const words = tuningOf(db).search_hot_words
  return words.length > 0 ? words : DEFAULT_HOT_WORDS
}

export const synonyms = (db: Db) => tuningOf(db).search_synonyms

export const isBlocked = (db: Db, keyword: string) =>
  tuningOf(db).search_blocked_words.some((word) => keyword.includes(normal(word)))

export function seedSearchWords(db: Db) {
  saveSetting(db, 'search_synonyms', sampleSynonyms)
  saveSetting(db, 'search_blocked_words', ['博彩', '神药', '代孕'])
}

/** A text as the search compares it: blanks, capitals and full-width letters make no difference. */
export const normal = (text: string) => text.normalize('NFKC').replace(/\s/g, '').toLowerCase()
