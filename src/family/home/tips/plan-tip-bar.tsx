import { useSafeRouter } from '@/core/router/safe-router'
import type { CarePlan } from '@/domain/care-plans/care-plan'
import { TipBar } from '@/domain/home/tips/tip-bar'
import { useDismissal } from '@/domain/home/tips/use-dismissal'

/** Names the care plans that wait for a signature, and leads to the first. */
export function PlanTipBar({ plans }: { plans: CarePlan[] }) {
  const router = useSafeRouter()
  const { isOpen, dismiss } = useDismissal('family_plan_tip_dismissed_v1')
  const [first] = plans
  if (!isOpen || !first) return null
  const named = plans.map(
    ({ elderName, planMonth }) => `${elderName ?? '老人'} ${Number(planMonth.slice(5))}月`,
  )
  return (
    <TipBar
      icon="signature"
      text={`${named.join('、')}护理计划待签字`}
      action="去签字 →"
      onAction={() => router.push('/family/care-plan-detail', { id: first.id })}
      onClose={dismiss}
    />
  )
}
