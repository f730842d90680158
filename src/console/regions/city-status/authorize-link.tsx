import { Button } from '@/console/kit'
import { useLinkTo } from '@/core/router/safe-router'

type Props = { cityId: number; label: string }

/** A new city sells nothing before headquarters has authorised services for it. */
export function AuthorizeLink({ cityId, label }: Props) {
  const linkTo = useLinkTo()
  return <Button kind="text" label={label} {...linkTo('/admin/catalog', { authorize: cityId })} />
}
