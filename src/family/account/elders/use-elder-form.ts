import { useRef, useState } from 'react'
import type { View } from 'react-native'
import type { Versioned } from '@/core/api/api'
import { useForm } from '@/core/form/use-form'
import { useFreshEntry } from '@/core/query/use-fresh-entry'
import { useNewest } from '@/core/use-newest'
import type { ElderRecord } from '@/domain/elders/elder-record'
import { deriveIdCardInfo } from '@/domain/id-card/id-card-number'
import type { FieldSource } from '@/identity/id-card/id-card-ocr'
import { fetchRegionLabel } from '@/identity/id-card/id-card-requests'
import { type ElderForm, EMPTY_ELDER_FORM, formOfElder } from './elder-form'
import { familyElders } from './elder-requests'
import { type CheckedKey, elderFieldError, elderFormErrors } from './elder-validation'

type Draft = Versioned<ElderForm> & {
  /** Where the value of a field came from, unless it was typed. */
  sources: { [key in keyof ElderForm]?: FieldSource }
}

export type ElderFormState = ReturnType<typeof useElderForm>

/** The form of one record, from its opening to its closing. */
export function useElderForm(shown: ElderRecord | undefined) {
  const elder = useFreshEntry(familyElders, shown)
  const isEditing = elder !== undefined
  const form = useForm<Draft>(
    {
      ...(elder ? formOfElder(elder) : EMPTY_ELDER_FORM),
      version: elder?.version,
      sources: {},
    },
    (values) => elderFormErrors(values, isEditing),
  )
  const [regionLabel, setRegionLabel] = useState('')
  const regionLookup = useNewest()
  const choices = useRef<{ [key in keyof ElderForm]?: View | null }>({})

  /** Takes what the user typed or chose, or found with the help of `source`. */
  function change(values: Partial<ElderForm>, source?: FieldSource) {
    const { sources, medicalTags } = form.latest()
    const kept = Object.entries(sources).filter(([key]) => !(key in values))
    const added = source ? Object.keys(values).map((key) => [key, source]) : []
    form.set({
      // A typed history mends the error that stands at the tags.
      ...('medicalOther' in values && { medicalTags }),
      ...values,
      sources: Object.fromEntries([...kept, ...added]),
    })
    if (values.idCardNo !== undefined) void readIdCardNo(values.idCardNo)
  }

  /**
   * Fills in what was found, and tells how much was written. What is there wins, unless it was
   * itself read from an ID number.
   */
  function fill(values: { [key in keyof ElderForm]?: string }, source: FieldSource) {
    const { sources, ...now } = form.latest()
    const news = Object.entries(values).filter(([name, value]) => {
      const key = name as keyof ElderForm
      const isFree = !String(now[key]).trim() || (source === 'derived' && sources[key] === source)
      return isFree && value.trim() && value.trim() !== now[key]
    })
    if (news.length > 0) {
      change(Object.fromEntries(news.map(([key, value]) => [key, value.trim()])), source)
    }
    return news.length
  }

  async function readIdCardNo(number: string) {
    const isNewest = regionLookup.begin()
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
    form,
    /** The region that issued the ID card. */
    regionLabel,
    change,
    fill,
    /**
     * Gives the `ref` of a field that is chosen, not typed: an error has to be brought into sight.
     */
    placeChoice: (key: keyof ElderForm) => (view: View | null) => {
      choices.current[key] = view
    },
    choiceAt: (key: keyof ElderForm) => choices.current[key],
    /** Judges a field that the user leaves: by itself, for its partner may be typed next. */
    check: (key: CheckedKey) =>
      form.check(key, (values) => ({ [key]: elderFieldError(values, key, isEditing) })),
  }
}
