import { type LineHost, offerGoodsById } from '@/domain/lines/goodsDetails'
import { isTaken } from '@/domain/lines/refusals'

/** Puts that many of a SKU's main unit into the order. */
export async function addGoodsById(host: LineHost, goodsId: number, quantity: number) {
  const [row] = await offerGoodsById(host, [goodsId])
  const line = row && host.store.lineOfUnit(row.goodsSn)
  if (line) isTaken(host.store.stepQuantity(line, quantity))
}
