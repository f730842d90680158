import { QueryView } from '@/core/query/query-view'
import { useSafeRouter } from '@/core/router/safe-router'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { PhotoRow } from '@/core/ui/photo-row'
import { Text } from '@/core/ui/text'
import { FormGroup } from '../form-group'
import type { HousekeepingItem } from '../housekeeping-item'
import { archiveLabel } from '../item-labels'
import { answerLines, valuesOf } from '../profile/profile-form'
import type { Booking } from './use-booking'

type Props = { item: HousekeepingItem; booking: Booking }

/** Shows what whoever comes is told of the chosen home, and leads to where it is corrected. */
export function ProfileCard({ item, booking: { address, profiles, profile, profileType } }: Props) {
  const router = useSafeRouter()
  if (!profileType || !address) return null
  const name = archiveLabel(item)
  const edit = () =>
    router.push('/family/hk-profile', {
      type: profileType,
      profileId: profile?.id,
      homeId: address.id,
    })
  return (
    <FormGroup title={`${name}（随单告知服务人员）`}>
      <Card className="gap-2">
        <QueryView inline query={profiles} failure="档案加载失败">
          {() =>
            profile ? (
              <>
                {answerLines(profileType, profile).map((line) => (
                  <Text key={line}>{line}</Text>
                ))}
                <PhotoRow photos={valuesOf(profile).photos} label="现场照片" />
                <Button small kind="soft" label={`修改${name}`} onPress={edit} />
              </>
            ) : (
              <>
                <Text className="text-muted">当前地址还没有{name}</Text>
                <Button small kind="soft" label={`填写${name}`} onPress={edit} />
              </>
            )
          }
        </QueryView>
      </Card>
    </FormGroup>
  )
}
