/*
 * Gives out a shared sale or return in two forms: a mini program code that opens it, and a page
 * built from its lines. Both read the document by its number through readAsked, which is told to
 * accept these two kinds.
 */
import { findGoods, readUnits } from '../../books/catalogue/read'
import { readAsked } from '../../books/documents'
import { moneyWriter, sharePage } from '../../documents/sharedPages'
import { endpoint, requireRight } from '../../frame/area'
import { wallClock } from '../../frame/days'
import { ok } from '../../frame/replies'
import { miniProgramCode, releasedVersion } from '../../session/miniProgram'

/** What WeChat's side does for a shared order. */
export const shareRequests = [
  endpoint('/push/wxa/order/zel/createWxaQrcodeBase64.ac', async (call) => {
    const { uuid, ordersSn } = call.input.json<{ uuid: string; ordersSn: string }>({
      uuid: 'text',
      ordersSn: 'text',
    })
    const order = readAsked(call, ordersSn, 'sale', 'saleReturn')
    // URLSearchParams escapes both values, so neither can add a parameter of its own to the path.
    const query = new URLSearchParams({ uuid, ordersSn: order.ordersSn })
    const path = `pages/start/index?goPage=offlineDetail&${query}`
    // Without a released version on record, miniProgramCode is told that the shop has no mini
    // program of its own.
    const isOwn = releasedVersion(call.db) !== undefined
    return Response.json(ok({ base64: await miniProgramCode(path, isOwn) }))
  }),
]

export const shareOrderEndpoint = endpoint('/admin/share/getDocumentationUrl.ac', (call) => {
  const { db, input, user } = call
  // The electronic ticket of a return asks with the type of a sale, so only the number counts.
  const order = readAsked(call, input.text('sn'), 'sale', 'saleReturn')
  const isReturn = order.kind === 'saleReturn'
  // Which right is needed depends on the kind, so the order has to be read before this check.
  requireRight(user, isReturn ? 'wholesaleRejectOrderView' : 'wholesaleOrderView')
  const ids = order.lines.map(({ goodsId }) => goodsId)
  const unitsOf = readUnits(db, ids)
  const money = moneyWriter(db)
  // Cells match the columns by position. A unit without a unitId counts as 0 when it is compared
  // with the line's, and goods or units that are not found leave an empty text. The sum drops its
  // sign, so -30 is shown as 30 under the label for a return.
  const page = {
    title: isReturn ? '销售退货单' : '销售单',
    description: `${order.ordersSn}，${wallClock(order.businessTime).format('YYYY-MM-DD')}`,
    columns: ['商品', '数量', '单价', '金额'],
    rows: order.lines.map(({ goodsId, unitId, unitQuantity, truePrice, trueAmount }) => [
      findGoods(db, goodsId)?.name ?? '',
      `${unitQuantity}${unitsOf(goodsId).find((unit) => (unit.unitId ?? 0) === unitId)?.unitName ?? ''}`,
      money(truePrice),
      money(trueAmount),
    ]),
    sums: { [isReturn ? '应退' : '应收']: money(Math.abs(order.needAmount)) },
  }
  return sharePage(call, page, order.ordersSn)
})
