import { openTipDialogForWay } from '../tipDialog'
import { AppContext } from '@/foundation/core/appContext'
import { setAliLog } from '@/foundation/core/log'
import { defineWindow, toastShow } from '@/foundation/platform'

const openReceiptCode = defineWindow(() => import('./ReceiptCodeWindow.vue'))

/** Shows the code through which clients pay the company, or how to get one. */
export async function showScanPayQRCode(logTag: string, { onlyToast = false } = {}): Promise<void> {
  if (!AppContext.isScanPayOpen) {
    setAliLog('scanPayQRCodeModalLog', logTag)
    await openTipDialogForWay('scan', logTag)
  } else if (onlyToast) toastShow('您已开通Tavrel支付！')
  else await openReceiptCode()
}
