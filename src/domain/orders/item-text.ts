import type { OrderItem } from './service-order'

/** An item as whoever does or checks it has to read it: "上门助浴（床上助浴、修剪指甲）". */
export const itemText = ({ name, options }: Pick<OrderItem, 'name' | 'options'>) =>
  options?.length ? `${name}（${options.join('、')}）` : name
