/*
 * Adds and changes quotations. Both ways write the header first and then the lines, which need the
 * quotation's id, and a change replaces all lines instead of comparing them. Goods, quantities and
 * the number of lines are checked while the lines are prepared, before any former line is deleted.
 */
import type { SentQuotation } from '@/features/sales/quotations/types'
import { findGoodsBySn } from '../../books/catalogue/read'
import { readClient } from '../../books/clients'
import type { User } from '../../frame/area'
import type { Database } from '../../frame/database'
import { wallClock } from '../../frame/days'
import { checkLockVersion, refuse } from '../../frame/replies'
import { readSetting } from '../../frame/settings'
import { maySellAt } from '../saving/priceRights'
import { TEMPLATES } from './templates'

const MOST_LINES = 500

/**
 * Numbers count up within a day: after one that ends in 0007 comes 0008, and a day without
 * quotations starts at 0001. The zeros in front let max, which compares text here, find the
 * highest.
 */
function nextNumber(db: Database, time: number): string {
  const stem = `BJ${wallClock(time).format('YYYYMMDD')}`
  const sql = 'SELECT max(priceOrderSn) FROM priceOrders WHERE priceOrderSn LIKE ?'
  const last = Number(db.value<string>(sql, `${stem}%`)?.slice(stem.length) ?? 0)
  return stem + String(last + 1).padStart(4, '0')
}

/** Whoever sets its prices. What she could not sell at herself is no offer of the shop. */
type Quoter = Pick<User, 'can'>

function storeLines(db: Database, priceOrderId: number, sent: SentQuotation, quoter: Quoter): void {
  const sentLines = sent.requestPriceOrderDts
  if (sentLines.length > MOST_LINES) refuse(`选择的商品数量不能超过${MOST_LINES}`)
  // An offer that stands in the former lines stays one.
  const lines = sentLines.map(({ goodsSn, unitId: sentUnit, quantity, price }) => {
    const goods = findGoodsBySn(db, goodsSn) ?? refuse(`商品 ${goodsSn} 不存在`)
    // Written as a negation so that a quantity that is no number is refused too, along with 0 and
    // less.
    if (!(Number(quantity) > 0)) refuse('商品数量必须大于0')
    const unit = { goodsId: goods.id, unitId: sentUnit || 0 }
    // A price that the quoter may not sell at is still saved, but its line is marked 0 and so is
    // no offer.
    const isOffered = Number(maySellAt(db, unit, price, quoter))
    return { priceOrderId, ...unit, quantity, price, isOffered }
  })
  // This has to come after the prices are judged, while the former lines are still there. The new
  // lines get new ids.
  db.run('DELETE FROM priceOrderLines WHERE priceOrderId = ?', priceOrderId)
  for (const line of lines) db.insert('priceOrderLines', line)
}

/**
 * The name is stored as sent, also when a client is linked, so it may differ from the client's
 * own.
 */
const headOf = (db: Database, { clientId, clientName, remark }: SentQuotation) => ({
  clientId: clientId ? readClient(db, clientId).id : null,
  clientName: clientName ?? '',
  remark: remark ?? '',
})

export function addQuotation(
  db: Database,
  sent: SentQuotation,
  quoter: Quoter,
  { templateId = TEMPLATES.withPictures.id, createTime = Date.now() } = {},
): number {
  // The number and the creation time come from the same moment, so the day in the number is that
  // of the quotation.
  const id = db.insert('priceOrders', {
    ...headOf(db, sent),
    priceOrderSn: nextNumber(db, createTime),
    currencySymbol: readSetting<string>(db, 'currencySymbol') ?? '',
    templateId,
    createTime,
  })
  storeLines(db, id, sent, quoter)
  return id
}

export function changeQuotation(
  db: Database,
  id: number,
  sent: SentQuotation,
  quoter: Quoter,
): number {
  const sql = 'SELECT optimisticLockVersion FROM priceOrders WHERE id = ?'
  // Only a missing row is refused here: a new quotation has version 0, which ?? lets through.
  const version = db.value<number>(sql, id) ?? refuse('报价单不存在')
  checkLockVersion(version, sent.optimisticLockVersion)
  // Number, template, currency and creation time stay as they were when the quotation was added.
  db.update('priceOrders', id, {
    ...headOf(db, sent),
    optimisticLockVersion: version + 1,
  })
  storeLines(db, id, sent, quoter)
  return id
}
