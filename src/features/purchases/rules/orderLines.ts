import { toEditedLine } from '@/domain/lines/rules/savedLines'
import { serialNosOf, withSerialNos } from '@/domain/lines/rules/lines'
import type { LinePolicy } from '@/domain/lines/rules/policy'
import { withPaidPrices } from '@/domain/lines/rules/prices'
import type { SerialRow } from '@/domain/lines/rules/serialNos'
import { GOODS_TRADE_TYPE, type OrderLine } from '@/domain/lines/rules/types'
import { freshLineKey } from '@/domain/lines/store/lineStore'
import type { SentPurchaseLine } from '../saveTypes'
import type { PurchaseLine } from '../types'

const lineOf = (good: PurchaseLine, policy: LinePolicy): OrderLine => ({
  ...toEditedLine(good, policy),
  timeStamp: freshLineKey(),
  type: policy.newLineType,
  isGift: 0,
  goodsRemark: '',
})

/** Where it is known of which purchase goods go back, they do so in any unit for what was paid. */
const asPaid = (lines: OrderLine[], sourceSn: string | undefined) =>
  sourceSn ? withPaidPrices(lines, () => true) : lines

/**
 * The lines of a saved order as they are. A serial number that names none of them goes to its goods'
 * first line with room.
 */
export function linesOfOrder(
  orderGood: readonly PurchaseLine[],
  serialNos: readonly SerialRow[],
  policy: LinePolicy,
  sourceSn?: string,
): OrderLine[] {
  const lines = orderGood.map((good) => ({ ...good, serials: [] as SerialRow[] }))
  for (const serial of serialNos) {
    const own = lines.filter(({ goodsSn }) => goodsSn === serial.goodsSn)
    const line =
      own.find(({ id }) => id === serial.ordersDtId) ??
      own.find(({ serials, unitQuantity }) => serials.length + 1 <= unitQuantity) ??
      own[0]
    line?.serials.push(serial)
  }
  const edited = lines.map(({ serials, ...good }) =>
    withSerialNos(
      lineOf(good, policy),
      serials.map(({ serialNo, remark }) => ({ serialNo, remark })),
    ),
  )
  return asPaid(edited, sourceSn)
}

/** Goods go back out of the batch that they came in; a new delivery brings a batch of its own. */
export function linesOfCopy(
  goodsGroup: readonly PurchaseLine[],
  policy: LinePolicy,
  sourceSn?: string,
): OrderLine[] {
  const lines = goodsGroup.map((good) => lineOf(good, policy))
  const goBack = policy.newLineType === GOODS_TRADE_TYPE.WHOLESALE
  return goBack ? asPaid(lines, sourceSn) : lines.map((line) => ({ ...line, batch: undefined }))
}

export function toSentLine(line: OrderLine): SentPurchaseLine {
  const { goodId, unitId, price, discount, truePrice, isUnpriced, remark } = line
  const { batchId, batchSn, produceDate, expireDate } = line.batch ?? {}
  return {
    goodId,
    unitId,
    unitQuantity: line.quantity,
    ...(!isUnpriced && { price, discount, truePrice }),
    remark,
    batchId,
    batchSn,
    produceDate,
    expireDate,
    serialNos: serialNosOf(line).map(({ serialNo, remark }) => ({ serialNo, remark })),
  }
}
