import { View } from 'react-native'
import { Text } from '@/core/ui/text'
import { ProviderBlock } from './provider-block'
import type { HospitalPicker } from './use-hospital-picker'

/** Tells what everybody who orders medical care has to know, and who will carry it out. */
export const MedicalHead = ({ picker }: { picker: HospitalPicker }) => (
  <>
    <Text className="bg-warning-soft px-4 py-1.5 text-warning">
      本服务由合作医院持证医护上门执行；医疗类项目下单前需经医生评估并开具医嘱；不承接急救，急症请拨打
      120；下单即同意电子知情协议
    </Text>
    <View className="px-4 pt-2">
      <ProviderBlock picker={picker} />
    </View>
  </>
)
