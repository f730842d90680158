const NEVER_SHOWN = ['statsOverview', 'noticeBar', 'incomeEntry']

/** The blocks that the caregiver's hall shows, top to bottom: her orders come first. */
export function hallBlockKeys(blockOrder: string[], hasPassedExams: boolean) {
  const dropped = hasPassedExams ? [...NEVER_SHOWN, 'trainingEntry'] : NEVER_SHOWN
  const keys = blockOrder.filter((key) => !dropped.includes(key))
  return [...new Set(keys.includes('myOrders') ? ['myOrders', ...keys] : keys)]
}
