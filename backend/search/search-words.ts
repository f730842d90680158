import { readConfigs } from '../console/configs'
import type { Fields } from '../core/body'
import { ADMINS } from '../core/guard'
import { saveSetting } from '../core/settings'
import type { Db } from '../core/store'

interface Synonym {
  /** The word as people say it. */
  from: string
  /** The word as the catalogue has it. */
  to: string
}

const DEFAULT_HOT_WORDS = ['助浴', '陪诊', '理发', '康复训练', '住院陪护', '助餐', '保洁', '法律']

/** By the word of the catalogue: what people say for it. */
const SPOKEN: Record<string, string[]> = {
  助浴: ['洗澡'],
  陪诊: ['看病'],
  压疮: ['褥疮'],
  理发: ['剪头发'],
  洗发: ['洗头'],
  助餐: ['送饭'],
  采血: ['抽血'],
  烹饪: ['做饭'],
  三菜一汤: ['烧饭'],
  保洁: ['打扫', '打扫卫生', '搞卫生'],
  玻璃清洗: ['擦玻璃', '擦窗户', '擦窗'],
  衣物: ['洗衣服'],
  钟点: ['钟点工'],
  陪护: ['护工'],
  足部护理: ['修脚', '洗脚'],
  纸尿裤: ['尿不湿', '尿布', '尿失禁'],
  拐杖: ['拐棍'],
  推拿: ['按摩'],
  注射: ['打针'],
  偏瘫: ['中风', '脑梗', '半身不遂', '瘫痪'],
  卧床: ['瘫痪'],
  康复: ['中风', '脑梗', '半身不遂'],
  额温枪: ['体温计', '温度计', '量体温'],
  法律: ['遗嘱', '律师'],
  失智: ['老年痴呆', '痴呆'],
  血糖: ['糖尿病', '测血糖'],
  血压: ['高血压', '量血压'],
  护理垫: ['尿垫'],
  防摔: ['摔跤'],
  取药: ['拿药', '配药'],
  褥疮: ['压疮'],
}

const sampleSynonyms: Synonym[] = Object.entries(SPOKEN).flatMap(([to, words]) =>
  words.map((from) => ({ from, to })),
)

const isWord = (word: unknown) => typeof word === 'string' && normal(word) !== ''
const isWeight = (weight: unknown) => typeof weight === 'number' && weight >= 0 && weight <= 100
const fieldsOf = (value: unknown) => (value ?? {}) as Fields

const listOf = <Entry>(fits: (entry: unknown) => boolean, text: string) => ({
  default: [] as Entry[],
  shape: { fits: (list: unknown) => Array.isArray(list) && list.every(fits), text },
  writers: ADMINS,
})

/** What headquarters steers the search with, be it from inside a city. */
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
    writers: ADMINS,
  },
}

const tuningOf = (db: Db) => readConfigs(db, SEARCH_KEYS)

export const weightsOf = (db: Db) => tuningOf(db).search_weights

export const hotWords = (db: Db): string[] => {
  const words = tuningOf(db).search_hot_words
  return words.length > 0 ? words : DEFAULT_HOT_WORDS
}

export const synonyms = (db: Db) => tuningOf(db).search_synonyms

/** A keyword as it is, and in the words of the catalogue: every search for what is on sale asks this. */
export const readingsOf = (db: Db, keyword: string) => [
  keyword,
  ...synonyms(db).flatMap(({ from, to }) =>
    keyword.includes(normal(from)) ? keyword.replaceAll(normal(from), () => normal(to)) : [],
  ),
]

export const isBlocked = (db: Db, keyword: string) =>
  tuningOf(db).search_blocked_words.some((word) => keyword.includes(normal(word)))

export function seedSearchWords(db: Db) {
  saveSetting(db, 'search_synonyms', sampleSynonyms)
  saveSetting(db, 'search_blocked_words', ['博彩', '神药', '代孕'])
}

/** A text as the search compares it: blanks, capitals and full-width letters make no difference. */
export const normal = (text: string) => text.normalize('NFKC').replace(/\s/g, '').toLowerCase()
