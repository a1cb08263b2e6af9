import { toEditedLine } from '@/domain/lines/rules/savedLines'
import { serialNosOf, withSerialNos } from '@/domain/lines/rules/lines'
import type { LinePolicy } from '@/domain/lines/rules/policy'
import type { SerialRow } from '@/domain/lines/rules/serialNos'
import type { OrderLine } from '@/domain/lines/rules/types'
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

/**
 * The lines of a saved order as they are. A serial number that names none of them goes to its goods'
 * first line with room.
 */
export function linesOfOrder(
  orderGood: readonly PurchaseLine[],
  serialNos: readonly SerialRow[],
  policy: LinePolicy,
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
  return lines.map(({ serials, ...good }) =>
    withSerialNos(
      lineOf(good, policy),
      serials.map(({ serialNo, remark }) => ({ serialNo, remark })),
    ),
  )
}

/** Goods go back out of the batch that they came in; a new delivery brings a batch of its own. */
export function linesOfCopy(goodsGroup: readonly PurchaseLine[], policy: LinePolicy): OrderLine[] {
  return goodsGroup
    .map((good) => lineOf(good, policy))
    .map((line) => (policy.goesBack ? line : { ...line, batch: undefined }))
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
