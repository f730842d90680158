import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useForm } from '@/core/form/use-form'
import { deriveIdCardInfo, isValidIdCardNo } from '@/domain/id-card/id-card-number'
import { type IdCardOcrResult, parseOcrBack, parseOcrFront, UNREADABLE } from './id-card-ocr'
import { fetchRegionLabel, type IdCardSide } from './id-card-requests'
import { type PhotoOptions, type Reading, useIdCardPhotos } from './use-id-card-photos'

const SIDES = {
  front: ['name', 'idNumber', 'gender', 'nationality', 'birthDate', 'address'],
  back: ['authority', 'validPeriod'],
} as const

export type IdCardKey = (typeof SIDES)[IdCardSide][number]
type Source = 'ocr' | 'computed'
type Texts = Record<IdCardKey, string>

type Values = Texts & {
  /** Where the value of a field came from, unless it was typed. */
  sources: Partial<Record<IdCardKey, Source>>
  /** The two ends of `validPeriod`, as they were read. They are never shown. */
  validity?: { validFrom?: string; validUntil?: string }
}

const KEYS = [...SIDES.front, ...SIDES.back]
const emptied = (keys: readonly IdCardKey[]) =>
  Object.fromEntries(keys.map((key) => [key, ''])) as Texts

type Options = Pick<PhotoOptions, 'role' | 'stored' | 'onUnread' | 'uploadToast'> & {
  /** What is on file, and carries no source. */
  start?: { name?: string; idNumber?: string }
  /** The fields that the form has, if not all. */
  keys?: readonly IdCardKey[]
  /** Whether an answer fills nothing unless its `ok` is true. */
  needsOk?: boolean
  /** Whether a number that cannot be one is not filled in. */
  soundNumberOnly?: boolean
  /** Whether a side's first photo leaves what stands in its fields. */
  firstPhotoKeeps?: boolean
  /** Words an answer that has filled `count` fields, in place of the usual words. */
  word?: (answer: IdCardOcrResult, count: number) => Reading
}

export type IdCardForm = ReturnType<typeof useIdCardForm>

/** Holds a person's own ID card: its photos, and the fields that are read from them or typed. */
export function useIdCardForm({ start, keys = KEYS, ...options }: Options) {
  const { needsOk, soundNumberOnly, firstPhotoKeeps, word } = options
  const form = useForm<Values>(
    derived({
      ...emptied(KEYS),
      name: start?.name ?? '',
      idNumber: start?.idNumber ?? '',
      sources: {},
    }),
  )
  const [capturing, setCapturing] = useState<IdCardSide | null>(null)

  function edit(changes: Partial<Texts>) {
    const old = form.latest()
    const kept = Object.entries(old.sources).filter(([key]) => !(key in changes))
    const values = { ...old, ...changes, sources: Object.fromEntries(kept) }
    form.set('idNumber' in changes ? derived(values) : values)
  }

  function take(answer: IdCardOcrResult, side: IdCardSide): Reading {
    const isRefused = needsOk ? answer.ok !== true : answer.ok === false
    const { validFrom, validUntil, ...back } = parseOcrBack(answer)
    const read: Partial<Texts> = side === 'front' ? parseOcrFront(answer) : back
    if (soundNumberOnly && !isValidIdCardNo(read.idNumber)) read.idNumber = ''
    const old = form.latest()
    const values = filled(old, read, 'ocr', needsOk && isRefused ? [] : keys)
    const news = keys.filter((key) => values[key] !== old[key])
    if (news.includes('validPeriod')) values.validity = { validFrom, validUntil }
    form.set(news.includes('idNumber') ? derived(values) : values)

    const count = news.length
    if (word) return word(answer, count)
    const { code, message } = isRefused ? answer : {}
    if (count > 0) return { state: 'partial', message: '', code, count }
    return { state: 'failed', message: message || UNREADABLE, code, count }
  }

  const photos = useIdCardPhotos({
    ...options,
    take,
    clearFields(side, hadPhoto) {
      if (hadPhoto || !firstPhotoKeeps) edit(emptied(SIDES[side]))
    },
    // The focus follows after the banner has taken its place.
    onManual: () => setTimeout(() => form.focus('name'), 300),
  })

  const info = deriveIdCardInfo(form.values.idNumber)
  const regionCode = info?.regionCode ?? ''
  const region = useQuery({
    queryKey: ['region-label', regionCode],
    queryFn: () => fetchRegionLabel(regionCode),
    enabled: regionCode !== '',
  })
  const { front, back } = photos.photos

  return {
    values: form.values,
    age: info?.age,
    /** The region that issued the number; "" while it is not known. */
    regionLabel: region.data ?? '',
    photos: photos.photos,
    /** Whether leaving the form would lose a photo or a text. */
    isChanged: form.isChanged || photos.isChanged,
    /** Whether both photos are in the storage: one that is still under way is missing. */
    hasPhotos: Boolean(front?.key && back?.key),
    recognition: photos.recognition,
    retry: photos.retry,
    edit,
    /** Gives the properties of a `Field`, and the source of its value. */
    field: (key: IdCardKey) => ({
      ...form.text(key),
      onChangeText: (text: string) => edit({ [key]: text }),
      source: form.values.sources[key],
    }),
    /** Gives the properties of a side's `IdCardUploader`. */
    tile: (side: IdCardSide) => ({
      label: SIDE_LABELS[side],
      mark: 'required' as const,
      media: photos.photos[side],
      uploading: photos.uploading[side],
      onPick: () => setCapturing(side),
      onRemove: () => photos.remove(side),
    }),
    /** The properties of the `MediaCaptureModal`. It stays until the upload has ended. */
    capture: {
      visible: capturing !== null,
      mode: 'image' as const,
      title: `拍摄${SIDE_LABELS[capturing ?? 'front']}`,
      busy: capturing !== null && photos.uploading[capturing],
      async onResult(file: Parameters<typeof photos.upload>[1]) {
        if (!capturing) return
        await photos.upload(capturing, file)
        setCapturing((side) => (side === capturing ? null : side))
      },
      onClose: () => setCapturing(null),
    },
    /** Whether the birth date in its field is not the one in the number. */
    hasOtherBirthDate: !!info && ![info.birthDate, ''].includes(form.values.birthDate.trim()),
    /** Gives what a submission tells of the card, besides name and number. */
    submission: () => ({
      idCardFrontKey: front?.key,
      idCardBackKey: back?.key,
      ...detailsOf(form.latest()),
    }),
  }
}

const SIDE_LABELS = { front: '身份证人像面', back: '身份证国徽面' }

/** Fills what was read into the empty fields. */
function filled(old: Values, offer: Partial<Texts>, source: Source, keys: readonly IdCardKey[]) {
  const values = { ...old, sources: { ...old.sources } }
  for (const key of keys) {
    const text = offer[key]?.trim()
    if (!text || old[key].trim()) continue
    values[key] = text
    values.sources[key] = source
  }
  return values
}

const derived = (values: Values) =>
  filled(values, deriveIdCardInfo(values.idNumber) ?? {}, 'computed', ['birthDate', 'gender'])

function detailsOf({ name, idNumber, sources, validity, ...texts }: Values) {
  const given = Object.entries(texts).map(([key, text]) => [key, text.trim() || undefined])
  return {
    ...(Object.fromEntries(given) as Partial<typeof texts>),
    // The dates that were read do not go along with a period that was corrected.
    ...(sources.validPeriod === 'ocr' && validity),
    ocrFields: Object.keys(sources).length > 0 ? sources : undefined,
  }
}
