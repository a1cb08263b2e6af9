import { pickBatch } from '@/domain/goods/pickers/batches'
import { defineWindow, toastHint, toastShow } from '@/foundation/platform'
import { batchPlaceOf, type LineHost } from '../goodsDetails'
import { limitPriceToast } from '../limitPriceToast'
import { isTaken } from '../refusals'
import { isPicked, lineLabel } from '../rules/lines'
import type { LineStore } from '../store/lineStore'
import { remarkSummary } from '../rules/remarks'
import { GOODS_TRADE_TYPE, type LineKey, type OrderLine } from '../rules/types'

const openRemarkWindow = defineWindow(() => import('../lineWindows/singleGoods/RemarkWindow.vue'))

const openCommonPriceWindow = defineWindow(
  () => import('../lineWindows/singleGoods/CommonPriceWindow.vue'),
)

/** The window of `pickLineSerialNos`, also for lines that lie in no `LineStore`. */
export const openSerialWindow = defineWindow(
  () => import('../lineWindows/serialNumbers/SerialNumberWindow.vue'),
)

/** Shows the serial numbers that a saved order binds to the lines of one SKU. */
export const viewSerialNos = defineWindow(
  () => import('../lineWindows/serialNumbers/BoundSerialNumbers.vue'),
)

type LineRequest = LineHost & { line: LineKey }

/**
 * The picked lines of this line's SKU that go its way, in or out. While it has no quantity itself,
 * the user is told so.
 */
function pickedLinesOf(store: LineStore, line: LineKey): OrderLine[] {
  const picked = store.entryOf(line.goodsSn)?.unitList.filter(isPicked) ?? []
  const lines = picked.filter(({ type }) => type === store.lineOf(line)?.type)
  if (lines.some((other) => other.timeStamp === line.timeStamp)) return lines
  toastHint('请先输入数量')
  return []
}

/** Gives all these lines one remark. Where theirs differ, confirming none leaves them as they are. */
export async function editCommonRemark(store: LineStore, lines: readonly OrderLine[]) {
  const goodsRemark = lines[0]?.goodsRemark ?? ''
  const { comRemark } = remarkSummary(lines)
  const remark = await openRemarkWindow({
    remark: comRemark,
    goodsRemark,
    maxLength: store.policy.details.remarkLength,
  })
  if (remark === undefined || remark === comRemark) return
  lines.forEach((line) => store.setRemark(line, remark))
}

export async function editLineRemark({ store, line }: { store: LineStore; line: LineKey }) {
  const current = store.lineOf(line)
  if (current) await editCommonRemark(store, [current])
}

/** See `store.setCommonPrice`. */
export async function editCommonPrice(store: LineStore, line: OrderLine) {
  const { policy } = store
  const typed = await openCommonPriceWindow({ line, policy })
  if (typed && isTaken(store.setCommonPrice(line, typed)))
    limitPriceToast(store, store.entryOf(line.goodsSn)?.unitList)
}

/** Opens on this line; the SKU's other lines can be given their batches there too. */
export async function pickLineBatch({ store, context, line }: LineRequest): Promise<void> {
  // What has left the warehouse came from its batch.
  const lines = pickedLinesOf(store, line).filter((other) => !other.outUnitNumber)
  if (store.lineOf(line)?.outUnitNumber) return toastShow('该商品已出库，不允许修改批次')
  if (!lines[0]) return
  const { goodsSn, name, type, shelfLife, shelfLifeType } = lines[0]
  const kind = type === GOODS_TRADE_TYPE.WHOLESALE ? undefined : store.policy.incoming
  const labelled = lines.map((other) => ({ ...other, label: lineLabel(other) }))
  const chosen = await pickBatch({
    goodsSn,
    name,
    lines: labelled,
    timeStamp: line.timeStamp,
    incoming: kind && { kind, shelfLife, shelfLifeType },
    zeroNumber: kind !== undefined,
    storehouseName: context.storehouseName,
    ...batchPlaceOf({ store, context }),
  })
  chosen?.forEach(({ timeStamp, batch }) => store.setBatch({ goodsSn, timeStamp }, batch))
}

/** Opens on this line; the SKU's other lines can be given their serial numbers there too. */
export async function pickLineSerialNos({ store, context, line }: LineRequest): Promise<void> {
  const lines = pickedLinesOf(store, line)
  if (!lines[0]) return
  const way = lines[0].type === GOODS_TRADE_TYPE.WHOLESALE ? 'exchange' : 'returned'
  const { incoming, details, picker } = store.policy
  const side = incoming && (incoming === 'return' ? way : 'sentBack')
  const choose = details.pickSerialNos ?? openSerialWindow
  const togglesByCode = side !== undefined || picker.isClassic
  const chosen = await choose({ lines, timeStamp: line.timeStamp, context, side, togglesByCode })
  for (const [timeStamp, serialNos] of chosen ?? []) {
    isTaken(store.setSerialNos({ goodsSn: line.goodsSn, timeStamp }, serialNos))
  }
}
