import { setting } from '@/domain/company/settings'
import { go, offered } from '@/foundation/platform'
import { showActions } from '@/foundation/widgets'
import { isFromShop } from './rules/savedOrders'
import type { OrderGood, SaleOrder } from './types'

export type ShopOrigin = Pick<SaleOrder, 'preOrdersType' | 'preOrdersSn' | 'memberOrdersSns'>

/** The numbers of the shop orders behind a sale: several that were merged, or one. */
export function shopOrdersOf({ memberOrdersSns = [], preOrdersSn }: ShopOrigin): string[] {
  return memberOrdersSns.length > 0 || !preOrdersSn ? memberOrdersSns : [preOrdersSn]
}

/** What one order of the micro-shop has brought into a sale, which only that room can tell. */
interface SoldForShopOrder {
  lines: OrderGood[]
  /** Its buyer has sent them back for her money. */
  isReturned: boolean
}

export interface ShopOrderLines {
  linesOfShopOrder(ordersSn: string, sold: readonly OrderGood[]): Promise<SoldForShopOrder>
}

export const linesOfShopOrder: (
  ...args: Parameters<ShopOrderLines['linesOfShopOrder']>
) => Promise<SoldForShopOrder | undefined> = async (ordersSn, sold) =>
  (await offered('shopOrderLines')[0]?.())?.linesOfShopOrder(ordersSn, sold)

/** Opens the shop order behind a sale. Of several that were merged, the user chooses. */
export async function goBrdOrderEdit(order: ShopOrigin): Promise<void> {
  const merged = shopOrdersOf(order).map((text) => ({ text }))
  const chosen =
    merged.length > 1 ? await showActions(merged, { title: '合并的商城订单' }) : merged[0]
  const ordersSn = chosen?.text
  if (ordersSn) await go('eventmenu.brdOrderEdit', { ordersSn })
}

/** Each store has taken the money of its own shop orders, so they stay with its warehouse. */
export function depotLockOf(saved?: ShopOrigin): string | undefined {
  const { status, onlineReceiptType } = setting('storeIndependentReceiptConfig')
  const isLocked = isFromShop(saved) && status === 1 && onlineReceiptType === 2
  return isLocked ? '已开启独立收款，转单不允许修改仓库' : undefined
}
