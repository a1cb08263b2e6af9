import { remembered } from '@/foundation/core/remembered'
import { isEX } from '@/foundation/core/serverConfig'
import { showConfirm } from '@/foundation/platform'
import { scanCode } from '@/foundation/services'
import { isBoxTerminal, isOnTerminal } from './terminal'

export const prefersFrontCamera = remembered('preferFrontCameraForScanPay', {
  for: 'device',
  as: ['true', 'false'],
  usual: true,
})

/** The demonstration account collects real money too. */
export const mayScanToPay = async () =>
  !isEX() ||
  showConfirm(
    '当前为体验环境，扫码将会对二维码进行收款。若要继续体验此功能，请控制您的金额，以免造成不必要损失！',
    { title: '是否继续体验扫码收款？', buttons: ['否', '是'] },
  )

/** Before money is taken while an earlier trade may still be paid. */
export const mayChargeAnew = () =>
  showConfirm('还不能确认上一笔是否已付款。请先和客户核对，以免重复收款。', {
    buttons: ['先去核对', '继续收款'],
  })

/** The client's pay code from the camera, or nothing. Empty where the terminal will read it itself. */
export async function readPayCode(): Promise<string | undefined> {
  if (isBoxTerminal()) return ''
  const preferFrontCamera = isOnTerminal() && prefersFrontCamera.value
  return scanCode({ preferFrontCamera })
}
