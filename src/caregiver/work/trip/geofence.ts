import { ARRIVE_RADIUS_M } from '@/core/limits'

export const isInside = (metres?: number) => metres !== undefined && metres <= ARRIVE_RADIUS_M

/** `error` is by how many metres the distance may be wrong. */
export function distanceText(metres: number, error = 0) {
  if (isInside(metres)) return `已到达服务地址附近（${metres}米）`
  return isInside(metres - error)
    ? `定位精度约 ${error} 米，如已到达服务地址可直接打卡`
    : `距服务地址 ${metres}米，需进入${ARRIVE_RADIUS_M / 1000}公里内方可打卡`
}

/** The message with the time of the last track point as its ending, in place of an older one. */
export const withTrackTime = (message: string, time: string) =>
  `${message.replace(/（最近.*）/, '')}（最近 ${time}）`
