/*
 * Adds two quotations through the same function that serves the endpoint, so their numbers, checks
 * and offer marks come about as for any other. Between them they cover both templates, a linked
 * client and none.
 */
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { CLIENTS } from '../../books/seed/fixed'
import type { Database } from '../../frame/database'
import { addQuotation } from './save'
import { TEMPLATES } from './templates'

/** Quotations that journeys may rely on, by their remarks. */
export const FIXED_QUOTATIONS = {
  /** For `CLIENTS.regular`: 2 boxes of water at 42 and 10 bottles at 1.9. */
  plain: '春节前有效',
  /** For nobody: 1 box of candles at 26. */
  withPictures: '含税运',
}

export function seedQuotations(db: Database): void {
  const { water, candle } = GOODS
  // The key is the one that the template with pictures has a column for, so this quotation has
  // something to show there.
  db.run(`UPDATE spus SET attributes = '{"attribute1":"大豆蜡"}' WHERE id = ?`, candle.spuId)
  const lineOf = (goods: { goodsSn: string }, unitId: number, quantity: number, price: number) => ({
    goodsSn: goods.goodsSn,
    unitId,
    quantity,
    price,
  })
  // Stands for a user who may do everything, as no one is logged in while seeding.
  const owner = { can: () => true }
  addQuotation(
    db,
    {
      clientId: CLIENTS.regular.id,
      clientName: CLIENTS.regular.clientName,
      remark: FIXED_QUOTATIONS.plain,
      requestPriceOrderDts: [
        lineOf(water, water.box.unitId, 2, 42),
        lineOf(water, water.unitId, 10, 1.9),
      ],
    },
    owner,
    { templateId: TEMPLATES.plain.id },
  )
  const withPictures = {
    clientId: '' as const,
    clientName: '',
    remark: FIXED_QUOTATIONS.withPictures,
    requestPriceOrderDts: [lineOf(candle, candle.box.unitId, 1, 26)],
  }
  // No options are given, so it takes the default template, the one with pictures.
  addQuotation(db, withPictures, owner)
}
