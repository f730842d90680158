import { Button } from '@/console/kit'
import { useLinkTo } from '@/core/router/safe-router'

/** A new city sells nothing before headquarters has authorised services for it. */
export function AuthorizeLink({ cityId }: { cityId: number }) {
  const linkTo = useLinkTo()
  return (
    <Button
      kind="text"
      label="0 项服务，去授权"
      {...linkTo('/admin/catalog', { authorize: cityId })}
    />
  )
}
