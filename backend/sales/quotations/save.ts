import type { SentQuotation } from '@/features/sales/quotations/types'
import { findGoodsBySn } from '../../books/catalogue/read'
import { readClient } from '../../books/clients'
import type { Database } from '../../frame/database'
import { wallClock } from '../../frame/days'
import { checkLockVersion, refuse } from '../../frame/replies'
import { readSetting } from '../../frame/settings'
import { TEMPLATES } from './templates'

const MOST_LINES = 500

function nextNumber(db: Database, time: number): string {
  const stem = `BJ${wallClock(time).format('YYYYMMDD')}`
  const sql = 'SELECT max(priceOrderSn) FROM priceOrders WHERE priceOrderSn LIKE ?'
  const last = Number(db.value<string>(sql, `${stem}%`)?.slice(stem.length) ?? 0)
  return stem + String(last + 1).padStart(4, '0')
}

function storeLines(db: Database, priceOrderId: number, sent: SentQuotation): void {
  const lines = sent.requestPriceOrderDts
  if (lines.length > MOST_LINES) refuse(`选择的商品数量不能超过${MOST_LINES}`)
  db.run('DELETE FROM priceOrderLines WHERE priceOrderId = ?', priceOrderId)
  for (const { goodsSn, unitId, quantity, price } of lines) {
    const goods = findGoodsBySn(db, goodsSn) ?? refuse(`商品 ${goodsSn} 不存在`)
    if (!(Number(quantity) > 0)) refuse('商品数量必须大于0')
    const line = { priceOrderId, goodsId: goods.id, unitId: unitId || 0, quantity, price }
    db.insert('priceOrderLines', line)
  }
}

const headOf = (db: Database, { clientId, clientName, remark }: SentQuotation) => ({
  clientId: clientId ? readClient(db, clientId).id : null,
  clientName: clientName ?? '',
  remark: remark ?? '',
})

export function addQuotation(
  db: Database,
  sent: SentQuotation,
  { templateId = TEMPLATES.withPictures.id, createTime = Date.now() } = {},
): number {
  const id = db.insert('priceOrders', {
    ...headOf(db, sent),
    priceOrderSn: nextNumber(db, createTime),
    currencySymbol: readSetting<string>(db, 'currencySymbol') ?? '',
    ...{ templateId, createTime },
  })
  storeLines(db, id, sent)
  return id
}

export function changeQuotation(db: Database, id: number, sent: SentQuotation): number {
  const sql = 'SELECT optimisticLockVersion FROM priceOrders WHERE id = ?'
  const version = db.value<number>(sql, id) ?? refuse('报价单不存在')
  checkLockVersion(version, sent.optimisticLockVersion)
  db.update('priceOrders', id, {
    ...headOf(db, sent),
    optimisticLockVersion: version + 1,
  })
  storeLines(db, id, sent)
  return id
}
