/*
 * Builds the remark text for a parcel from the goods lines of its document. The delivery type
 * picks one of two stored settings, each line is turned into a name, number, specs, quantity and
 * price, and composeRemark words these by the setting. It only reads, so calling it again after
 * the document changes gives the new text.
 */
import { DeliveryServiceType } from '@/domain/documents/delivery/types'
import { REMARK_TYPE } from '@/features/delivery/expressTypes'
import { composeRemark, LONGEST_REMARK, remarkConfigOf } from '@/features/delivery/rules/remarks'
import { findGoods, readUnits } from '../../books/catalogue/read'
import { readDocument } from '../../books/documents'
import { DIRECTION } from '../../books/types'
import type { Database } from '../../frame/database'

/** What is in a document's parcel, as the remark setting of its kind words it. Empty without one. */
export function goodsRemark(db: Database, documentId: number, deliveryType: number): string {
  const isWaybill = deliveryType === DeliveryServiceType.cainiao
  const type = isWaybill ? REMARK_TYPE.waybillSetting : REMARK_TYPE.normalSetting
  // Read before the document, so that without a setting no document or goods are loaded.
  const config = db.value<string>('SELECT config FROM expressRemarks WHERE type = ?', type)
  if (!config) return ''

  // Lines that come in are left out, since the parcel holds only what goes out.
  const lines = readDocument(db, documentId).lines.filter((line) => line.direction !== DIRECTION.in)
  const goodsIds = lines.map(({ goodsId }) => goodsId)
  const unitsOf = readUnits(db, goodsIds)
  const items = lines.map((line) => {
    const goods = findGoods(db, line.goodsId)
    // The unit's name is looked up by the line's own unitId; failing that the goods' base unit is
    // used, and then nothing. A quantity of 3 gives "3箱" with a unit named 箱, or plain "3".
    const unit = unitsOf(line.goodsId).find(({ unitId }) => unitId === line.unitId)
    return {
      goodsName: goods?.name,
      goodsSn: goods?.goodsSn,
      specs: goods?.specs,
      quantity: `${line.unitQuantity}${unit?.unitName ?? goods?.unit ?? ''}`,
      price: line.truePrice.toFixed(2),
    }
  })
  // Cut to the longest remark allowed, so a document with many lines loses the tail of its text.
  return composeRemark(remarkConfigOf(config), items).slice(0, LONGEST_REMARK)
}
