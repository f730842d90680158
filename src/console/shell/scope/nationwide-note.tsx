import { Notice } from '@/console/kit'
import { useRegionScope } from './region-scope'

/**
 * Stands above settings of the whole country on a page whose lists keep to the data scope: what is
 * saved there does not.
 */
export function NationwideNote() {
  const { regionParam, scopeLabel, locked } = useRegionScope()
  if (!regionParam || locked) return null
  return <Notice>{`以下设置保存后对全国生效，不限于「${scopeLabel}」`}</Notice>
}
