/*
 * Lays out the package label of a sale or store-out document, in the form of a print so that
 * buildCommands can call it like the others. It reads the document, takes the label template in
 * use for the order type, and places a single label filled with the document's values.
 */
import { placeLabel } from '@/domain/printing/labels/rules/geometry'
import { toLabelContent } from '@/domain/printing/labels/rules/labelSettings'
import { printTime } from '@/domain/printing/layout/receipt'
import { OrderType } from '@/foundation/core/constants/orderType'
import { sumBy } from '@/foundation/core/numbers/exact'
import { findClient } from '../../books/clients'
import { findDocument, readAsked } from '../../books/documents'
import { requireRight } from '../../frame/area'
import { refuse } from '../../frame/replies'
import type { Print } from '../prints'
import { labelTemplateInUse } from './templates'

const layOut: Print['layOut'] = (context, call, { orderType, orderSn }) => {
  const { db, user } = call
  const order = readAsked(call, orderSn, 'sale', 'storeOut')
  // The right depends on the kind of document, so it can be checked only after reading it.
  requireRight(user, order.kind === 'sale' ? 'wholesaleOrderPrint' : 'storeOutOrderView')
  const template =
    labelTemplateInUse(db, Number(orderType)) ?? refuse('请先在“打印设置”中选择贴包单模板')

  // A document without a client borrows the one of its source document. If that yields none
  // either, the client's fields stay empty on the label.
  const client = findClient(
    db,
    order.clientId ?? findDocument(db, order.sourceId ?? 0)?.clientId ?? undefined,
  )
  // The table name becomes part of the SQL text, so pass only literals. A null id equals no row
  // and gives no name.
  const nameIn = (table: string, id: number | null) =>
    db.value<string>(`SELECT name FROM ${table} WHERE id = ?`, id)
  // The phone number keeps its first three characters and has up to four after them replaced by
  // four stars: 12345678901 becomes 123****8901.
  const values: Record<string, string | undefined> = {
    ordersSn: order.ordersSn,
    remark: order.remark,
    comName: context.companyName,
    clientName: client?.clientName,
    clientEncryptCellphone: client?.cellphone.replace(/^(.{3}).{1,4}/, '$1****'),
    clientAddress: client?.address,
    businessTime: printTime(context, order.businessTime, 'yyyy-MM-dd'),
    totalQuantity: sumBy(order.lines, ({ unitQuantity }) => unitQuantity).toFixed(),
    depotName: nameIn('storehouses', order.storehouseId),
    handlerName: nameIn('staff', order.handlerId),
  }
  const content = toLabelContent(template.jsonContent)
  return { labels: [placeLabel('package', content, (param) => String(values[param] ?? ''))] }
}

/**
 * Each order type gets a print of its own, so each can have its own template setting, while both
 * share the layout.
 */
export const packageLabelPrints = [
  OrderType.packeLabelOrder,
  OrderType.packeLabelWoutOrWinStoreOrder,
].map((orderType): Print => ({
  orderType,
  name: '贴包单',
  isServerBuilt: true,
  fields: {},
  layOut,
}))
