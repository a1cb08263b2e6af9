/*
 * Runs the quick cash desk. The calculator gives the amount, the choices give account, item,
 * client and remark, and the till carries out the trade. Payments started by button or by scanner,
 * and trades left from an earlier visit, end in showPaid, which clears the entry and opens the
 * receipt.
 */
import { onMounted } from 'vue'
import { isBoxTerminal, isOnTerminal } from '@/domain/documents/online/terminal'
import { mayScanToPay, readPayCode } from '@/domain/documents/online/readPayCode'
import { isScanPayOffered } from '@/domain/documents/online/tipDialog'
import type { PayWay } from '@/domain/documents/rules/payments'
import { autoPrint } from '@/domain/printing/BluetoothPrintService'
import { keyFor } from '@/foundation/core/remembered'
import { getUserAccResource } from '@/foundation/core/appContext'
import { isPayCode } from '@/foundation/core/codes/barcodes'
import { device } from '@/foundation/core/device'
import type { SaveTicket } from '@/foundation/core/http'
import { isEX } from '@/foundation/core/serverConfig'
import {
  defineWindow,
  go,
  reportFailure,
  showConfirm,
  ticketOf,
  toastShow,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { isShowScannerMode } from '@/foundation/plugins/deviceFacts'
import { useScanner } from '@/foundation/services'
import { showMenu } from '@/foundation/widgets'
import type { FastReceipt } from '../types'
import { jobOf, markOf, openReceiptDetail } from './receiptActions'
import { useCalculator } from './useCalculator'
import { useReceiptChoices } from './useReceiptChoices'
import { useTill } from './useTill'

const openScanPayModal = defineWindow(() => import('./ScanPayWindow.vue'))

/** A phone's scanner covers the page a moment after it was asked for. */
const openCamera = () =>
  device.isPhone ? withSpinner(readPayCode(), 1000, '正打开摄像头...') : readPayCode()

/** What the back end is sent as the pay code, or nothing when the user thinks better of it. */
async function authCodeFor(way: PayWay, scanned?: string): Promise<string | undefined> {
  // An empty string means go ahead without a code, undefined means stop. Cash is confirmed first
  // because it is booked at once.
  if (way === 'cash') return (await showConfirm('确认要进行现金快速收款？')) ? '' : undefined
  if (way === 'pos') return ''
  if (!(await mayScanToPay())) return undefined
  // A code already read by the scanner is used directly. Otherwise a device in scanner mode that
  // is not a box terminal opens the window, and the others use the camera.
  return scanned ?? (isShowScannerMode() && !isBoxTerminal() ? openScanPayModal() : openCamera())
}

export function useCash() {
  const screen = useScreen()
  const calculator = useCalculator()
  const choices = useReceiptChoices()
  const { record } = choices
  const { scanPay, isWaiting, findEarlier, left } = useTill()
  // The key is kept on the device per user, so a ticket left open can be found again on a later
  // visit.
  const { saving, ticket, run } = useSave({ deviceKey: keyFor('user', 'fastReceiptSaveKey_') })

  async function collect(payType: PayWay, scanned: string | undefined, ticket: SaveTicket) {
    // Account and item may still be loading. Without waiting, the check for an account below could
    // fail too early.
    await choices.loaded()
    const amount = calculator.total.value
    const { account, accountItem, client, remark } = record
    // Returning undefined tells take that there is no receipt, so nothing is cleared, shown or
    // printed.
    if (amount <= 0) return void toastShow('请输入收款金额')
    if (!account) return void toastShow('请选择结算账户')
    const authCode = await authCodeFor(payType, scanned)
    // Compared with undefined and not tested for truth, since the empty code of cash and POS must
    // pass.
    if (authCode === undefined) return undefined
    const ids = { accountId: account.id, accountItem: accountItem?.id, clientId: client?.val }
    return scanPay({ amount, payType, remark, authCode, ...ids }, ticket)
  }

  function showPaid(receipt: FastReceipt | undefined) {
    // A stopped or failed collection comes without a receipt and leaves the entry as it is, ready
    // for another try.
    if (!receipt) return
    // An earlier client's late payment must not wipe what was typed for the next one.
    if (receipt.amount === calculator.total.value) {
      calculator.clear()
      Object.assign(record, { remark: '', client: undefined })
    }
    // The user may have gone on to another screen, and a receipt opened then would interrupt her
    // there.
    if (screen.isShown.value) openReceiptDetail({ receipt }).catch(reportFailure)
  }

  async function take(
    task: (ticket: SaveTicket) => Promise<FastReceipt | undefined>,
    heldFor = ticket,
  ) {
    // The ticket handed over is the one that holds the screen. It is the screen's own by default;
    // takeUpEarlierVisit passes another.
    const receipt = await run(task, heldFor)
    showPaid(receipt)
    // Printed only when there is a receipt, it was not paid by POS, and markOf finds no mark on
    // it.
    if (receipt && receipt.payType !== 'pos' && !markOf(receipt)) await autoPrint(jobOf(receipt))
  }

  // The inner ticket is the one run hands to the task, and hides the screen's own of the same
  // name.
  const payAction = (payType: PayWay, scanned?: string) =>
    take((ticket) => collect(payType, scanned, ticket))

  // Handles what a former visit left. A trade still under way is waited for; an open trade or a
  // pending key is looked up; with neither, nothing happens.
  async function takeUpEarlierVisit() {
    const { underWay, hasOpenTrade } = left
    if (underWay) {
      // Puts the amount back on the calculator, so that showPaid recognises it. With 25 under way
      // the expression is "25", the total matches the receipt's 25, and the entry is cleared.
      calculator.expression.value = String(underWay.amount)
      // The visit that started it prints it, or tells of its failure.
      showPaid(await run(() => underWay.receipt.catch(() => undefined)))
    } else if (hasOpenTrade || ticket.pendingKey) {
      // An open ticket would hold her on the screen until the cloud can be reached.
      await take(() => findEarlier(ticket), ticketOf('earlier quick receipt'))
    }
  }
  onMounted(() => takeUpEarlierVisit().catch(reportFailure))

  // Not awaited: a code that is read twice must be dropped, not queued.
  useScanner((code) => {
    // Other codes get a hint and start no payment. A pay code is dropped without a message where
    // scan payment is not offered.
    if (!isPayCode(code)) toastShow('请扫描客户的付款码')
    else if (isScanPayOffered()) payAction('barpay', code).catch(reportFailure)
  })

  // Appends the expression as typed, not its total, so 12+8 is kept as 12+8. Text already in the
  // remark stays in front.
  async function addToRemark() {
    const question = '确认将当前计算的金额信息添加到备注？'
    if (await showConfirm(question, { buttons: ['取消', '确认'] }))
      record.remark += calculator.expression.value
  }

  const showMore = (tap: Event) =>
    showMenu(tap, [
      { text: '收款历史', right: 'clientFinanceManView', run: () => go('eventmenu.cashHistory') },
      isOnTerminal() && !isEX() && { text: 'POS机管理', run: () => go('eventmenu.posManage') },
    ])

  // Asked once when the screen is set up, so the page can hide the choice of client from a user
  // without that right.
  const mayChooseClient = getUserAccResource('clientView')
  return {
    ...choices,
    calculator,
    mayChooseClient,
    saving,
    isWaiting,
    payAction,
    addToRemark,
    showMore,
  }
}
