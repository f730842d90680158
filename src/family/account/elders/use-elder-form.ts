import { useRef, useState } from 'react'
import { useNewest } from '@/core/use-newest'
import type { ElderRecord } from '@/domain/elders/elder-record'
import { deriveIdCardInfo } from '@/domain/id-card/id-card-number'
import type { FieldSource } from '@/identity/id-card/id-card-ocr'
import { useFieldCalls } from '../called-field'
import { type ElderForm, EMPTY_ELDER_FORM, formOfElder } from './elder-form'
import {
  type CheckedKey,
  type ElderErrors,
  elderFieldError,
  elderFormErrors,
} from './elder-validation'
import { fetchRegionLabel } from './id-card-requests'

type Draft = {
  form: ElderForm
  /** Where the value of a field came from, unless it was typed. */
  sources: { [key in keyof ElderForm]?: FieldSource }
  errors: ElderErrors
}

export type ElderFormState = ReturnType<typeof useElderForm>

/** The form of one record, from its opening to its closing. */
export function useElderForm(elder: ElderRecord | undefined) {
  const isEditing = elder !== undefined
  const [draft, setDraft] = useState<Draft>(() => ({
    form: elder ? formOfElder(elder) : EMPTY_ELDER_FORM,
    sources: {},
    errors: {},
  }))
  const [opened] = useState(draft)
  const [regionLabel, setRegionLabel] = useState('')
  const regionTurns = useNewest()
  const fieldCalls = useFieldCalls<keyof ElderForm>()
  // Answers come late: they meet the form as it is by then.
  const latest = useRef(draft)

  const show = (changes: Partial<Draft>) => {
    latest.current = { ...latest.current, ...changes }
    setDraft(latest.current)
  }

  const write = (values: Partial<ElderForm>, source?: FieldSource) => {
    const { form, sources, errors } = latest.current
    const each = <Value>(value: Value) =>
      Object.fromEntries(Object.keys(values).map((key) => [key, value]))
    show({
      form: { ...form, ...values },
      sources: { ...sources, ...each(source) },
      errors: { ...errors, ...each(undefined) },
    })
    if (values.idCardNo !== undefined) void readIdCardNo(values.idCardNo)
  }

  /** What is there wins, unless it was itself read from an ID number. Tells how much was written. */
  const fill = (values: { [key in keyof ElderForm]?: string }, source: FieldSource) => {
    const { form, sources } = latest.current
    const news = Object.entries(values).filter(([name, value]) => {
      const key = name as keyof ElderForm
      const isFree = !String(form[key]).trim() || (source === 'derived' && sources[key] === source)
      return isFree && value.trim() && value.trim() !== form[key]
    })
    if (news.length > 0) {
      write(Object.fromEntries(news.map(([key, value]) => [key, value.trim()])), source)
    }
    return news.length
  }

  const readIdCardNo = async (number: string) => {
    const isNewest = regionTurns.begin()
    setRegionLabel('')
    const info = deriveIdCardInfo(number)
    if (!info) return
    fill({ gender: info.gender, age: String(info.age) }, 'derived')
    const label = await fetchRegionLabel(info.regionCode).catch(() => '')
    if (!isNewest()) return
    setRegionLabel(label)
    fill({ address: label }, 'derived')
  }

  return {
    ...draft,
    ...fieldCalls,
    isEditing,
    isChanged: draft.form !== opened.form,
    /** The region that issued the ID card. */
    regionLabel,
    /** Takes what the user typed or chose, or found with the help of `source`. */
    change: write,
    fill,
    /** Judges a field that the user leaves. */
    check: (key: CheckedKey) => {
      const { form, errors } = latest.current
      show({ errors: { ...errors, [key]: elderFieldError(form, key, isEditing) } })
    },
    /** Judges everything and shows what is wrong. */
    validate: () => {
      const errors = elderFormErrors(latest.current.form, isEditing)
      show({ errors })
      return errors
    },
  }
}
