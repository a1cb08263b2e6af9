import { withSpinner } from '@/platform'
import { askFor, type OrderGoods } from '../orderGoods'
import { SALE_SHOW_STORE_TYPE, type StoreShowType } from '../preferences'
import { isTaken } from '../refusals'
import type { OrderLine } from '../rules/types'
import { chooseCandidate } from '../scan/candidates'
import { getGoodsBySpuIds } from '../searchApi'

export const stockLabel = (type: StoreShowType) =>
  type === SALE_SHOW_STORE_TYPE.availableNumber ? '可用' : '库存'

export function pickQuantity(order: OrderGoods, line: OrderLine, quantity: number): void {
  isTaken(order.store.setQuantity(line, quantity))
}

export async function openSku(order: OrderGoods, goodsSn: string): Promise<void> {
  const line = order.store.lineOfUnit(goodsSn)
  if (line) pickQuantity(order, line, line.quantity + 1)
}

export async function openSpu(order: OrderGoods, spuId: number): Promise<void> {
  const rows = await withSpinner(askFor(order, (context) => getGoodsBySpuIds([spuId], context)))
  order.store.addGoods(rows)
  const unit = await chooseCandidate({ units: rows })
  const line = unit && order.store.lineOfUnit(unit.goodsSn, unit.unitId)
  if (line) pickQuantity(order, line, line.quantity + 1)
}
