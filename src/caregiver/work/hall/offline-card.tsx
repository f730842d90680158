import { View } from 'react-native'
import { Button } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { Text } from '@/core/ui/text'

/** Stands where the open orders would be, so that nobody waits for them in vain. */
export const OfflineCard = ({ goOnline }: { goOnline: () => void }) => (
  <View className="mx-4 mt-3">
    <Card className="gap-3">
      <View>
        <Text role="heading" className="text-lead font-bold">
          您已离线
        </Text>
        <Text>上线后才能看到可抢工单，并收到新订单提醒</Text>
      </View>
      <Button large label="上线" onPress={goOnline} />
    </Card>
  </View>
)
