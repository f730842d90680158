import type { HousekeepingProvider, HousekeepingWorker } from './provider-types'

/** The question before a company's items go off sale, and its housekeepers get none of its orders. */
export const stopCompany = ({ id, company_name }: HousekeepingProvider) => ({
  of: `company-${id}` as const,
  title: '停用服务商',
  text: (ahead: string) =>
    `停用后，「${company_name}」的关联服务项在家属端随即停售。` +
    (ahead &&
      `\n目前${ahead}。这些订单不会自动取消：护理员已接单的照常上门，尚未接单的改由其他护理员承接。`),
  yes: '确认停用',
})

/** The question before a housekeeper gets no more orders: she may be the last of her company. */
export const stopWorker = ({ id, name }: Pick<HousekeepingWorker, 'id' | 'name'>) => ({
  of: `worker-${id}` as const,
  title: '停止接单',
  text: (ahead: string) =>
    ahead &&
    `「${name}」已接的，以及所属服务商在当地没有其他人可接的，${ahead}。\n` +
      '停止接单后这些订单不会自动取消，如需换人请改派。',
  yes: '停止接单',
})
