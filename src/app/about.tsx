import { Text, View } from 'react-native'
export default function I() {
  return (
    <View className="flex-1 bg-page">
      <Text className="text-brand">about</Text>
    </View>
  )
}
