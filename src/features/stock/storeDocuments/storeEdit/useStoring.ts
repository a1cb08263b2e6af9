/*
 * Saves the pending document and keeps the editor in step with the server. `store` runs the
 * checks, sets the time, sends the request and, when that worked, answers with the step that
 * leaves the screen. When the screen is returned to, or the server refuses the save, `catchUp`
 * reads the document again and lays the fresh data under what was entered. `version` ties these
 * together: it comes from the last read and goes out with the next request.
 */
import { ref } from 'vue'
import { setting } from '@/domain/company/settings'
import { areasFor } from '@/domain/documents/delivery/deliveries'
import { refuseIfOvertaken } from '@/domain/documents/editor/overtaken'
import { useSaveOnce } from '@/domain/documents/editor/useSaveOnce'
import { decidedFields, getSaleOrderDeliveryParams } from '@/domain/documents/rules/delivery'
import { markBooksStale } from '@/domain/documents/staleMarks'
import { getGoodsListStoredCount } from '@/domain/lines/goodsDetails'
import { getUserAccResource } from '@/foundation/core/appContext'
import {
  hasStatusCode,
  isRefused,
  momentOf,
  type SaveTicket,
  StatusCode,
  unlessFailed,
} from '@/foundation/core/http'
import {
  showAlert,
  showConfirm,
  toastHint,
  toastShow,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { useUnsavedGuard } from '@/foundation/widgets'
import { getStoreDocument, storeGoods } from '../api'
import { type Door, IN, OUT } from '../doors'
import { mayStore, openStoreOrder } from '../open'
import { goodsShortOfStock, linesOfGoods } from '../rules/quantities'
import { movingOf, toSentLines, withAdditions } from '../rules/records'
import type { StoreLine, StoreOrder, StoreRequest } from '../types'
import { isClosed, leaveClosed, openPending } from './opening'
import { hasTooManySerialNos, lacksSerialNos, shareSerialNos } from './serialNos'
import type { Counting } from './useCounting'
import type { StoreHeading } from './useStoreHeading'
import type { Quantities } from './useQuantities'

const goesOnWithout = (word: string) =>
  showConfirm('商品选中的序列号数量小于商品的数量，是否继续?', {
    buttons: ['取消', `继续${word}`],
  })

async function stockLasts(lines: StoreLine[], storehouseId = 0) {
  const all = withAdditions(lines)
  const goodsSns = [...new Set(all.map(({ goodsSn }) => goodsSn))]
  const counts = await withSpinner(getGoodsListStoredCount(storehouseId, goodsSns))
  // The fresh counts have to be on the lines before the shortage is judged. Goods without a count
  // keep the stock they had.
  for (const line of all) line.stock = counts.get(line.goodsSn)?.number ?? line.stock
  return goodsShortOfStock(lines).size === 0
}

async function goesOnShort(): Promise<boolean> {
  if (setting('saleNegativeStore')) {
    return showConfirm('商品库存不足，是否继续?', { buttons: ['取消', '继续出库'] })
  }
  await showAlert('有商品库存不足，如需继续出库，请在“系统配置”中启用负库存出售。')
  return false
}

/** Books what was entered, once, and keeps the editor true to what still waits. */
export function useStoring(
  door: Door,
  order: StoreOrder,
  quantities: Quantities,
  { header, takeOrder, deliveryOver, followClock }: StoreHeading,
  counting: Pick<Counting, 'lateCodes' | 'takeCode'>,
) {
  const { word, kind } = door
  const screen = useScreen()
  const { lines } = quantities
  const { saving, run } = useSave()
  const status = ref(order.status)
  let version = order.optimisticLockVersion

  // Serves both the unsaved guard and the request, so a field added here is watched as well as
  // sent.
  const entered = () => ({
    distributionUserId: header.distributor?.val,
    otherCost: header.otherCost,
    otherAccountItemId: header.otherAccountItem?.id,
    remark: header.remark,
    ...toSentLines(lines.value),
  })
  const { isDirty, markSaved } = useUnsavedGuard(
    () => [entered(), decidedFields(header.delivery)],
    `还没有确认${word}，确定离开吗？`,
  )

  /** Reads the order as it stands, and names what of it has changed. */
  async function catchUp(): Promise<string[]> {
    const fresh = await openPending(door, order.pendingSn)
    // Read before the fresh data is laid in, which could itself make the editor look changed.
    const hasHerWork = isDirty.value
    version = fresh.order.optimisticLockVersion
    status.value = fresh.order.status
    const changed = [...takeOrder(fresh), ...quantities.takePending(fresh.lines)]
    // Without work of the user's own, the fresh state becomes the one to compare with. A closed
    // document has nothing left to save, so leaving it need raise no question.
    if (!hasHerWork || isClosed(fresh.order)) markSaved()
    if (!isClosed(fresh.order)) return changed
    if (screen.isShown.value) await leaveClosed(door, fresh.order, screen)
    return []
  }

  screen.onReturn(async () => {
    const changed = await catchUp()
    followClock()
    if (changed.length > 0) await showAlert(`${changed.join('、')}已更新，请核对后再确认。`)
  })

  async function passesChecks() {
    if (!mayStore(door)) return false
    const moving = movingOf(lines.value)
    if (moving.length === 0) return void toastHint(`请输入${word}数量`)
    // Quantities may have changed since the numbers were entered. If two lines of 1 and 2 pieces
    // hold 2 and 1 numbers, the first has too many and the 3 are spread anew; a line at quantity 0
    // has the same effect. Goods that leave had theirs chosen line by line, so they are passed
    // over.
    for (const { goodsSn, serialNos } of door === IN ? lines.value : []) {
      const own = serialNos.length > 0 ? linesOfGoods(lines.value, goodsSn) : []
      if (own.some(hasTooManySerialNos) || own.some(({ quantity }) => quantity === 0)) {
        shareSerialNos(own)
      }
    }
    // Comes after the spreading, so it judges what that has left.
    const overfull = moving.find(hasTooManySerialNos)
    if (overfull)
      return void (await showAlert(`【${overfull.name}】的序列号数量不能超过${word}数量`))
    if (moving.some(lacksSerialNos) && !(await goesOnWithout(word))) return false
    if (door !== OUT || (await stockLasts(lines.value, order.storehouseId))) return true
    const reading = getStoreDocument(door, 'pending', order.pendingSn)
    // Stock may be short because someone else has just stored this same document, so the version
    // is compared before the user is asked to go on short.
    await refuseIfOvertaken(
      version,
      reading.then((now) => now.order),
    )
    return goesOnShort()
  }

  /** An address that was corrected since the editor was opened raises no conflict. */
  async function latestDelivery() {
    const { orderDelivery } = await getStoreDocument(door, 'pending', order.pendingSn)
    const delivery = orderDelivery ? await deliveryOver(orderDelivery) : header.delivery
    return getSaleOrderDeliveryParams(await areasFor(delivery), delivery)
  }

  const requestOf = async (): Promise<StoreRequest> => ({
    ordersSn: order.pendingSn,
    optimisticLockVersion: version,
    businessTime: header.businessTime,
    ...entered(),
    orderDelivery: await latestDelivery(),
  })

  async function storeLines(ticket: SaveTicket) {
    try {
      // A request whose answer was lost may have taken the stock that the checks would miss.
      if (!ticket.pendingKey && !(await passesChecks())) return undefined
      // Stands before `requestOf`, which reads `header.businessTime`. A day that the user chose
      // stays.
      followClock(momentOf(ticket))
      const request = storeGoods(door, await requestOf(), ticket)
      const { order: done, warning } = await withSpinner(request)
      markSaved()
      markBooksStale()
      toastShow(warning ? `${word}成功！\n${warning}` : `${word}成功！`, {
        duration: warning ? undefined : 'short',
      })
      const isShown = done.doneSn && getUserAccResource(kind.rights.view)
      const shown = { oppositeId: order.oppositeId, ...done }
      // The step that leaves the screen is handed back, not taken here. Without a done number, or
      // without the right to view documents, it goes back instead of opening the result.
      return () => (isShown ? openStoreOrder(door, shown, screen.replaceByName) : screen.back())
    } catch (error) {
      const isOvertaken = hasStatusCode(error, StatusCode.changedMeanwhile)
      // Either kind of refusal may mean that the editor is out of date, so the document is read
      // again. `unlessFailed` keeps a failure of that read from replacing the error in hand.
      const changed = isOvertaken || isRefused(error) ? await unlessFailed(catchUp()) : undefined
      if (!isOvertaken) throw error
      markBooksStale()
      const news = changed?.length ? `${changed.join('、')}已更新，` : ''
      await showAlert(`该单据刚被其他人处理过，${news}本次没有${word}。请核对后再确认。`)
      return undefined
    }
  }

  const saveOnce = useSaveOnce(counting)
  const store = () => run((ticket) => saveOnce(() => storeLines(ticket)))

  return { status, saving, store }
}
