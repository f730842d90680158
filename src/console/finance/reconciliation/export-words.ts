/** What `useExport` tells after an export. `total` is the length of the list on the screen. */
export const exportWords = (total: number) => ({
  done: `已导出 ${total} 条记录`,
  failed: { title: '导出失败，请重试', toast: true },
})
