import { colors, palette } from '@/core/ui/theme'

/**
 * The quick entries that have switches at the console. Their keys tie them to these: no entry that
 * staff add has one.
 */
export const switchedEntries = () => [
  {
    key: 'community',
    title: '社区活动',
    subtitle: '集体场次报名 · 名额有限',
    icon: 'people-group',
    color: colors.cyan,
    link: '/family/category?categoryId=6&section=c5-activity',
    enabled: true,
    sort: 1,
  },
  {
    key: 'festival',
    title: '节日关怀',
    subtitle: '上门定制 · 影像反馈子女',
    icon: 'champagne-glasses',
    color: palette.festival,
    link: '/family/category?categoryId=6&section=c5-festival,c5-photo',
    enabled: true,
    sort: 2,
  },
]
