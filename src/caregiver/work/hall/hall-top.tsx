import { View } from 'react-native'
import { useSafeRouter } from '@/core/router/safe-router'
import type { HomeBlockLink } from '@/domain/home/blocks/home-block'
import { renderHomeBlock } from '@/domain/home/blocks/home-blocks'
import { AnnouncementBar } from '@/domain/home/tips/announcement-bar'
import { PhoneBindTipBar } from '@/domain/home/tips/phone-bind-tip-bar'
import { ProfileCompleteCard } from '@/domain/home/tips/profile-complete-card'
import type { CaregiverHall } from '../caregiver-order'
import { StatusBanner } from '../order-card/status-banner'
import { useCaregiverLogin } from '../order-card/use-caregiver-login'
import { hallBlockData, linkTarget } from './hall-blocks'
import { hallTip } from './hall-rules'
import { NewsStrip } from './news-strip'
import type { useHallBlocks } from './use-hall-blocks'

type Props = { hall: CaregiverHall; blocks: ReturnType<typeof useHallBlocks> }

/** What stands above the orders. */
export function HallTop({ hall, blocks }: Props) {
  const router = useSafeRouter()
  const { isCaregiver } = useCaregiverLogin()
  const data = hallBlockData(hall)

  function handleCgNavigate(link: HomeBlockLink) {
    const target = linkTarget(link, hall)
    // Unlike a push, this lays no second hall on the first.
    if (target) router.navigate(...target)
  }

  return (
    <View>
      <StatusBanner tip={hallTip(hall)} />
      {isCaregiver && (
        <>
          <NewsStrip />
          <ProfileCompleteCard
            role="caregiver"
            nickname={hall.nickname}
            avatarUrl={hall.avatarUrl}
            phone={hall.phone}
            idVerified={hall.idVerified}
            meLoaded
          />
          <PhoneBindTipBar role="caregiver" meLoaded />
        </>
      )}
      <AnnouncementBar role="caregiver" cityId={hall.city_id} />
      {blocks.map(({ key, block }) => (
        <View key={key} className="mx-4 mt-3">
          {renderHomeBlock({ block, data, onNavigate: handleCgNavigate })}
        </View>
      ))}
    </View>
  )
}
