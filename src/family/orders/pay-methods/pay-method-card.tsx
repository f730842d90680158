import { View } from 'react-native'
import { Button, IconButton } from '@/core/ui/button'
import { Card } from '@/core/ui/card'
import { KindIcon } from '@/core/ui/record-kind'
import { Text } from '@/core/ui/text'
import type { FamilyPayMethod } from '../pay-method'
import { kindOfPayMethod } from './pay-method-kinds'

type Props = { method: FamilyPayMethod; onMakeDefault: () => void; onDelete: () => void }

export function PayMethodCard({ method, onMakeDefault, onDelete }: Props) {
  const kind = kindOfPayMethod(method.type)
  return (
    <Card flush>
      <View className="flex-row items-center gap-3 py-3 pr-2 pl-4">
        <KindIcon kind={kind} />
        <View className="min-w-0 flex-1 gap-0.5">
          <View className="flex-row items-center gap-2">
            <Text className="shrink text-lead font-bold">{method.label}</Text>
            {method.is_default ? (
              <Text className="shrink-0 rounded-md bg-brand-soft px-2 py-0.5 text-caption text-brand">
                默认
              </Text>
            ) : null}
          </View>
          <Text className="text-caption text-muted">
            {[kind.label, method.bank_name, method.account_no].filter(Boolean).join(' · ')}
          </Text>
        </View>
        <IconButton
          icon="trash-can"
          label={`解绑${method.label}`}
          tone="muted"
          onPress={onDelete}
        />
      </View>
      {method.is_default ? null : (
        <View className="min-h-12 justify-center border-t border-line px-3">
          <Button small kind="plain" label="设为默认支付方式" onPress={onMakeDefault} />
        </View>
      )}
    </Card>
  )
}
