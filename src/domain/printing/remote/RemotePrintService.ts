/*
 * Sends an order to other devices for printing. `remotePrint` asks how many copies are wanted and
 * passes the typed text to `sendPrintHttp`, which can also be called directly with a known number.
 * The request goes out as an 'orderPrintQueue' event, the one that the printing room's push
 * listener hands to the inbox.
 */
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { device } from '@/foundation/core/device'
import { showPrompt, toastShow, withSpinner } from '@/foundation/platform'
import { localSortInfo } from '@/foundation/services/rememberedStates'
import { copiesProblem, printSortConfigOf, type RemoteRequest } from './remoteRules'

/** Asks the colleagues' stations to print an order. */
export async function sendPrintHttp(orderType: number, orderSn: string, copies: number | string) {
  // Every field has to be a text, so order type 1 travels as '1'.
  const parameter: RemoteRequest = {
    orderSn,
    orderType: String(orderType),
    printTimes: String(copies),
    printSortConfig: printSortConfigOf(localSortInfo.value),
  }
  const sent = { event: 'orderPrintQueue', parameter }
  const path = '/admin/system/push/sendJPushByAlias.ac'
  accepted(await withSpinner(diraServices.post<Envelope>(path, sent)), '发送失败')
  toastShow('发送成功', { duration: 'short' })
}

/** Asks for the copies first. */
export async function remotePrint(orderType: number, orderSn: string): Promise<void> {
  const copies = await showPrompt('请输入打印份数', {
    message:
      '打印份数不能超过10份，且拥有该单据打印权限的同事开着APP和远程打印接收功能时，会自动为您打印',
    buttons: ['取消', device.isPhone ? '确认' : '确定'],
    defaultText: '1',
    inputmode: 'numeric',
    check: copiesProblem,
  })
  // Only `undefined` means that nothing was entered; '0' passes `copiesProblem` and is sent.
  if (copies !== undefined) await sendPrintHttp(orderType, orderSn, copies)
}
