import { Text } from '@/core/ui/text'

/** Names the services that need a signed care plan: without one their order is refused. */
export const PlanHint = ({ services }: { services: readonly string[] }) =>
  services.length > 0 ? (
    <Text className="text-warning">
      {services.map((name) => `「${name}」`).join('')}
      须按护理计划服务：老人需有服务当月已签字的护理计划，没有的请先联系客服制定
    </Text>
  ) : null
