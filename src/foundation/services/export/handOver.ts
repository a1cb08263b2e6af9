import { device } from '@/foundation/core/device'
import { showAlert } from '@/foundation/platform'
import { pluginMessage, pluginProxy, whilePatient } from '@/foundation/plugins'
import { openFile, type SavedFile } from '../files'
import { type Share, socialsharing } from '../sharing/share'

export const NO_PDF_VIEWER = '请先下载PDF阅读器，方可查看PDF格式对账单'
export const NO_EXCEL_VIEWER = '请先下载Excel阅读器，方可查看excel格式对账单'

const IOS_VIEWER = 'location=no,toolbarposition=top,closebuttoncaption=关闭,toolbarcolor=#33cbcc'

function tellNotShared(error: unknown): false {
  const reason = pluginMessage(error)
  void showAlert(reason ? `文件分享失败:${reason}` : '文件分享失败')
  return false
}

/**
 * Answers whether the file was shared. The user is told when it was not. Of a share after which she
 * stayed in the other app, nothing is ever heard: the file is in her hands.
 */
export async function shareFile({ address }: SavedFile, target?: Share['target']) {
  async function share() {
    await socialsharing({ files: [address], isFile: true, target })
    return true
  }
  return (await whilePatient(share().catch(tellNotShared))) ?? true
}

/** The in-app browser of iOS shows documents itself. A browser has downloaded the file already. */
export async function viewFile(file: SavedFile, noViewer: string): Promise<void> {
  if (device.platform === 'ios') await pluginProxy.browser.openInApp(file.address, IOS_VIEWER)
  else if (!(await openFile(file))) void showAlert(noViewer)
}

export function tellWhereSaved({ address }: SavedFile): void {
  if (!device.isPhone) return
  const place = address.replace('file:///storage/emulated/0', '内部存储')
  void showAlert(`文件导出成功,文件存储在:${place}`)
}
