/**
 * The visits that a package's order still holds, for whoever may end it: they end together. Nothing for
 * an order of one visit.
 */
export const restOfPackage = (visits = 1) =>
  visits > 1 ? `套餐剩余的 ${visits} 次服务` : undefined
