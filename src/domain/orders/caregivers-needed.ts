/** Says that an order needs several caregivers; nothing when one is enough. */
export const caregiversNeeded = ({ caregiver_count: count = 1 }: { caregiver_count?: number }) =>
  count > 1 ? `需${count}名护理员` : ''
