import { Notice } from '@/console/kit'
import { type Owned, ownVersions } from './content-origin'

/** Stands in an entry's editor: what is saved there does not reach every city. */
export function OwnVersions({ entry }: { entry?: Pick<Owned, 'copied_in'> | null }) {
  const stay = entry && ownVersions(entry)
  return stay ? <Notice tone="warning">{`修改只对总部版本生效${stay}`}</Notice> : null
}
