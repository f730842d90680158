/**
 * The question before a package goes off sale, in the cities `inCities` or in all of the account's.
 * Its services go on, and so does what families have bought.
 */
export const stopPackage = ({ id, name }: { id: number; name: string }, inCities?: number[]) => ({
  of: `package-${id}` as const,
  in: inCities?.join(),
  title: '下架套餐',
  text: (ahead: string) =>
    ahead &&
    `「${name}」${inCities ? '在取消授权的城市' : ''}${ahead}。\n下架后这些订单不会自动取消，仍照常派单和上门。`,
  yes: '确认下架',
})
