import { View } from 'react-native'
import { AnnouncementBar } from '@/domain/home/tips/announcement-bar'
import { PhoneBindTipBar } from '@/domain/home/tips/phone-bind-tip-bar'
import { ProfileCompleteCard } from '@/domain/home/tips/profile-complete-card'
import type { CaregiverHall } from '../caregiver-order'
import { StatusBanner } from '../order-card/status-banner'
import { useCaregiverLogin } from '../order-card/use-caregiver-login'
import { hallTip } from './hall-rules'
import { NewsStrip } from './news-strip'

/** What stands above the orders: only what may keep her from them, and news. */
export function HallTop({ hall }: { hall: CaregiverHall }) {
  const { isCaregiver } = useCaregiverLogin()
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
    </View>
  )
}
