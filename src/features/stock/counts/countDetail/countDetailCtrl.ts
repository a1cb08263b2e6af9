/*
 * Runs the page that shows one count: it loads the count, tells of scans that came too late, and
 * offers to copy or revoke it. When the loaded data shows another state than draft, the watcher
 * looks for scans still kept on the device. A first try at revoking passes the check for the last
 * count, the age limit and a confirmation before it is sent, and afterwards the shown state is
 * changed in place.
 */
import { watch } from 'vue'
import { confirmRevoke } from '@/domain/documents/detail/useRevoke'
import { useShownDocument } from '@/domain/documents/detail/useShownDocument'
import { operationRecordsItem } from '@/domain/documents/operationRecords/operationRecordsItem'
import { markBooksStale } from '@/domain/documents/staleMarks'
import { ORDER_STATE, type OrderState } from '@/domain/documents/types'
import { isInDays } from '@/foundation/core/time/periods'
import {
  checkRight,
  showAlert,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { getCount, getCountSerialNos, getLastCount, revokeCount } from '../api'
import { dropScans, findScans } from '../offline/scanBuffer'
import { COUNT } from '../screens'
import { COUNT_STATUS } from '../types'

/**
 * With seven late goods the message names five and ends in 等, while the total still says seven.
 */
const NAMED = 5

/**
 * A colleague may end a count while a user still scans offline. Nothing can take her scans then, so
 * she is told once what they were.
 */
async function tellOfLateScans(orderNo: string): Promise<void> {
  // Only she could end a count that was never saved, and it holds all of them.
  const late = (await findScans(orderNo)).filter((scan) => !scan.isNew)
  if (late.length === 0) return
  const names = late.slice(0, NAMED).map(({ goods }) => goods?.name ?? '')
  await showAlert(
    `该盘点单已结束，您在本机扫码的${late.length}种商品没有计入：${names.join('、')}${late.length > NAMED ? '等' : ''}`,
  )
  // Stays behind the alert, so the scans are kept until she has been told and are not reported
  // again on the next visit.
  await dropScans(orderNo)
}

const REVOCABLE_DAYS = 7

/**
 * Whatever is neither revoked nor draft counts as sold, a missing status included.
 */
function stateOf(status: number | undefined): OrderState {
  if (status === COUNT_STATUS.revoked) return ORDER_STATE.revoked
  return status === COUNT_STATUS.draft ? ORDER_STATE.draft : ORDER_STATE.sold
}

export function useCountDetail() {
  const { replace } = useScreen()
  const shown = useShownDocument(COUNT, async (orderNo) => {
    const { header, subOrders } = await getCount(orderNo)
    return {
      header,
      subOrders,
      order: { state: stateOf(header.status), updateTime: header.updateTime },
    }
  })
  const { ordersSn: orderNo, detail } = shown
  const serialNos = useLoad(() => getCountSerialNos(orderNo))
  watch(detail.data, (count) => {
    if (count && count.order.state !== ORDER_STATE.draft) void tellOfLateScans(orderNo)
  })
  const { run } = useSave()

  function copy() {
    const order = { ...detail.data.value?.header, orderFrom: 'storeStockTransferEdit' }
    const toast = '权限不足，请联系贵公司负责人进行授权！'
    if (checkRight('storeOrderEdit', { toast }))
      void replace('eventmenu.storeEdit', { goods: { order } })
  }

  async function leadToLast(lastOrderNo: string) {
    const question = '仅支持撤销最后一张盘点单,是否需要去撤销最后一张盘点单?'
    if (await showConfirm(question, { buttons: ['取消', '确认'] })) {
      await replace('eventmenu.storeDetail', { orderNo: lastOrderNo })
    }
  }

  const revoke = () =>
    run(async (ticket) => {
      // After a lost answer it may be revoked already, and so no longer the last.
      if (!ticket.pendingKey) {
        const last = await withSpinner(getLastCount())
        // Ends the run without revoking anything, whether or not she goes to the other count.
        if (last.orderNo !== orderNo) return leadToLast(last.orderNo)
        if (!isInDays(last.updateTime, Date.now(), REVOCABLE_DAYS)) {
          return showAlert('该单生成时间已超过7天，不支持撤销')
        }
      }
      if (!(await confirmRevoke('单据撤销将本单原来的盘亏/盘盈数量进行恢复，是否确认撤销该单据?')))
        return
      // Marked ahead of the request, since a revocation whose answer is lost may still have
      // changed the books.
      markBooksStale()
      toastShow((await withSpinner(revokeCount(orderNo, ticket))) || '撤销成功')
      shown.change({ state: ORDER_STATE.revoked, updateTime: Date.now() })
    })

  // A function, so that `isBooked` is read each time the menu is built; without it the entry to
  // revoke falls away.
  const menu = () => [
    operationRecordsItem(orderNo),
    shown.isBooked.value && {
      text: '撤销',
      icon: 'revoke',
      danger: true,
      run: revoke,
    },
  ]

  return { shown, serialNos: serialNos.data, copy, menu }
}
