/** Where each community activity takes place every week; Sunday is 0. */
export const sampleVenues = [
  {
    item: '社区手工活动',
    ...{ cityId: 1, weekday: 3, session_time: '09:30', total_slots: 20 },
    title: '玉林剪纸与花灯课堂',
    location: '武侯区玉林北街7号 玉林社区党群服务中心二楼',
  },
  {
    item: '社区书法歌唱活动',
    ...{ cityId: 1, weekday: 5, session_time: '14:00', total_slots: 30 },
    title: '少城书法与合唱联谊',
    location: '青羊区泡桐树街24号 少城社区活动室',
  },
  {
    item: '反诈科普讲座',
    ...{ cityId: 1, weekday: 2, session_time: '10:00', total_slots: 60 },
    title: '守住养老钱：反诈课堂',
    location: '锦江区红星路三段26号 春熙路街道文化站',
  },
  {
    item: '近郊集体出游',
    ...{ cityId: 1, weekday: 6, session_time: '08:00', total_slots: 40 },
    title: '青城山脚慢游一日',
    location: '集合地点：青羊区少城路12号 人民公园东门',
  },
  {
    item: '社区手工活动',
    ...{ cityId: 2, weekday: 4, session_time: '09:30', total_slots: 20 },
    title: '观音桥编织小课堂',
    location: '江北区建新东路46号 观音桥社区服务中心',
  },
  {
    item: '社区书法歌唱活动',
    ...{ cityId: 2, weekday: 1, session_time: '14:00', total_slots: 24 },
    title: '渝中红歌与书法下午',
    location: '渝中区和平路219号 七星岗社区活动室',
  },
  {
    item: '近郊集体出游',
    ...{ cityId: 2, weekday: 6, session_time: '08:00', total_slots: 40 },
    title: '北碚公园赏花一日',
    location: '集合地点：渝中区人民路173号 人民广场北口',
  },
]
