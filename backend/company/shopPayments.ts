import type { Area } from '../frame/area'
import type { Database } from '../frame/database'
import { refuse } from '../frame/replies'

const REFUSALS = {
  storehouseId: { statusCode: 1409, noun: '仓库' },
  accountId: { statusCode: 1410, noun: '结算账户' },
}

/** A warehouse or an account to which the micro-shop's payments lead neither stops nor goes. */
export function checkNoShopPayment(db: Database, column: keyof typeof REFUSALS, id: number): void {
  const { statusCode, noun } = REFUSALS[column]
  if (!db.value(`SELECT 1 FROM shopPaymentDefaults WHERE ${column} = ?`, id)) return
  refuse(`该${noun}已用于微商城收款，请先在网店-店铺设置-支付渠道中更换`, { statusCode })
}

/** Kept by the micro-shop's payment settings. */
export const shopPaymentsArea: Area = {
  schema: 'CREATE TABLE shopPaymentDefaults (storehouseId INTEGER, accountId INTEGER);',
}
