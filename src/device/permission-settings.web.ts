import { showAlert } from '@/core/dialogs/dialog-bus'

/** Tells where the permissions are: no page can open the browser's settings. */
export async function openPermissionSettings(what = '摄像头和麦克风'): Promise<boolean> {
  await showAlert('开启权限', `请点击浏览器地址栏旁的设置图标，允许本页面使用${what}。`)
  return true
}
