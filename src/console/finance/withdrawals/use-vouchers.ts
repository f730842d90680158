import { showActions, showAlert } from '@/core/dialogs/dialog-bus'
import { useAction } from '@/core/query/use-action'
import { openExternal } from '@/core/shell/open-external'
import { generateVoucher, readWithdrawal } from './withdrawal-requests'

/** Opens a paper, or offers a button for it: a browser may block a tab after a request. */
function openPaper(url: string, failure: string) {
  const again = () => openExternal(url, { onFail: () => showAlert(failure, '请重试') })
  void openExternal(url, {
    onFail: () =>
      showActions('凭证已就绪', '未能自动打开新窗口，请点击「打开凭证」查看', [
        { text: '取消', style: 'cancel' },
        { text: '打开凭证', onPress: again },
      ]),
  })
}

type Paper = 'transfer_proof_url' | 'voucher_url'

/** Makes and opens the papers of a payout, one at a time. */
export function useVouchers() {
  const generate = useAction(generateVoucher, {
    reload: false,
    failed: '生成失败',
    onDone({ url }) {
      if (url) openPaper(url, '生成失败')
      else void showAlert('提示', '凭证生成失败：未返回访问地址')
    },
  })
  // The addresses of a list that has been open for a while have expired.
  const view = useAction(({ id }: { id: number; paper: Paper }) => readWithdrawal(id), {
    reload: false,
    failed: '加载失败',
    onDone: (fresh, { paper }) => openPaper(fresh[paper] ?? '', '加载失败'),
  })
  return {
    generate: generate.run,
    generating: generate.input,
    view: (id: number, paper: Paper) => view.run({ id, paper }),
  }
}
