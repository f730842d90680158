import { useAction } from '@/core/query/use-action'
import { recalcOrderTools } from './editor-requests'

/** Orders keep the tools that their items had when they were placed; this brings them up to date. */
export const useRecalcOrderTools = () =>
  useAction(recalcOrderTools, {
    confirm: {
      title: '确认重算',
      text: '将按服务项目前配置的配套工具，重建全部进行中订单的工具清单快照。\n已完成/已取消订单不受影响，订单价格与状态不变。',
      yes: '开始重算',
    },
    done: ({ scanned, updated }) => ({
      title: '重算完成',
      text: `扫描进行中订单 ${scanned ?? 0} 单，更新 ${updated ?? 0} 单的配套工具清单`,
    }),
    failed: '重算失败',
    reload: false,
  })
