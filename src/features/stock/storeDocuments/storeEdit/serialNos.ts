/*
 * For goods that leave, a window answers line by line which serial numbers go; for goods that
 * come, the numbers are entered once for the whole goods item and then spread over its lines. Both
 * ways write into `serialNos` of the given lines, and leave it untouched when the window gives
 * nothing back. The two checks at the end compare that list with the line's pieces.
 */
import { openSerialWindow } from '@/domain/lines/pickers/lineDetails'
import { toastHint } from '@/foundation/platform'
import { enterGoodsSerialNos } from '../../lines/goodsSerialNos'
import { mainQuantityOf, piecesOf, spreadSerialNos } from '../rules/quantities'
import type { StoreLine, StoreOrder } from '../types'

// `lines` are those of one goods item.

/** Goods that leave take numbers out of the stock, line by line. */
export async function chooseLeaving(order: StoreOrder, lines: StoreLine[], tapped: StoreLine) {
  const leaving = lines.filter(({ quantity }) => quantity > 0)
  if (leaving.length === 0) return toastHint('请输入待出库数量')
  const { storehouseId, storehouseName, pendingSn: ordersSn } = order
  const chosen = await openSerialWindow({
    timeStamp: leaving.indexOf(tapped),
    context: { storehouseId, storehouseName, ordersSn },
    lines: leaving.map(({ goodsSn, name, quantity, unit, serialNos }, timeStamp) => ({
      goodsSn,
      name,
      quantity,
      timeStamp,
      unitName: unit,
      isGift: 0 as const,
      saleSerialNos: serialNos,
    })),
  })
  // The index in `leaving` is the key of the answer: with quantities 2, 0 and 3 the keys are 0, -1
  // and 1. Nothing was sent under -1, so a line without a quantity loses its numbers.
  if (chosen) for (const line of lines) line.serialNos = chosen.get(leaving.indexOf(line)) ?? []
}

export function shareSerialNos(
  lines: StoreLine[],
  serialNos = lines.flatMap((line) => line.serialNos),
) {
  const shares = spreadSerialNos(lines, serialNos)
  lines.forEach((line, index) => (line.serialNos = shares[index] ?? []))
}

/** Goods that come bring their numbers along, whatever their unit. */
export async function enterComing(
  { storehouseName = '' }: StoreOrder,
  lines: StoreLine[],
  { name }: StoreLine,
) {
  const chosen = await enterGoodsSerialNos({
    name,
    storehouseName,
    quantityName: '入库数量',
    quantity: mainQuantityOf(lines),
    chosen: lines.flatMap((line) => line.serialNos),
  })
  if (chosen) shareSerialNos(lines, chosen)
}

/**
 * At quantity 0 a line does not count as overfull, even while it holds numbers.
 */
export const hasTooManySerialNos = (line: StoreLine) =>
  line.quantity !== 0 && line.serialNos.length > piecesOf(line)

export const lacksSerialNos = (line: StoreLine) =>
  line.serialnoEnable && line.serialNos.length < piecesOf(line)
