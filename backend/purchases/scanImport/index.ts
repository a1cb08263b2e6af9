/*
 * Registers the endpoints for taking over a supplier's order by scanning, together with their
 * tables and seed data. A scan runs in steps: the short link gives the long address, the order
 * named there is read and its goods are sorted into groups, and the import saves the user's
 * decisions as a draft. The smaller endpoints answer questions that come up between these steps,
 * such as whether numbers or barcodes are taken and whether a supplier is bound.
 */
import { type Area, endpoint } from '../../frame/area'
import { IN_LIST } from '../../frame/database'
import { dmsDocument } from '../../frame/published'
import { ok, refuse } from '../../frame/replies'
import { importGoodsByScanCode } from './importGoods'
import { readOrderInfo, skusWithBarCodes } from './readOrder'
import { boundSupplier, SAMPLE_ORDER, seedUpstream, shortPathOf, upstreamSchema } from './upstream'

const EDIT = 'purchaseOrderEdit'

/** Takes a supplier's sale order over by the QR code on it. */
export const scanImportArea: Area = {
  schema: upstreamSchema,
  seed: seedUpstream,
  sampleCodes({ db, origin }) {
    // Nobody has sold to a newly registered shop yet.
    if (!db.value('SELECT 1 FROM upstreamOrders')) return []
    return [{ label: '供应商的单据', code: origin + shortPathOf(db, SAMPLE_ORDER.ordersSn) }]
  },
  endpoints: [
    endpoint(
      '/admin/inner/orders/purchase/getLongUrlByShortUrl.ac',
      EDIT,
      ({ db, input, origin }) => {
        // Takes the digits after id= in the scanned address, so /share/s?id=7 gives 7, whatever
        // host stands before it.
        const id = /[?&]id=(\d+)/.exec(input.text('shortUrl'))?.[1]
        const longUrl = db.value<string>('SELECT longUrl FROM shortLinks WHERE id = ?', id)
        // Links are stored as paths, and the origin of the request makes them absolute. An unknown
        // link is refused.
        return ok({ longUrl: new URL(longUrl ?? refuse('短连接解析失败'), origin).href })
      },
    ),

    endpoint('/admin/import/getScanImportOrderInfo.ac', EDIT, (call) => ok(readOrderInfo(call))),

    endpoint('/admin/inner/goods/selectGoodsByGoodsSns.ac', ({ db, input }) => {
      // The whole list travels as one JSON parameter, which IN_LIST unpacks in the query. Numbers
      // that no goods has are missing from the answer.
      const numbers = JSON.stringify(input.jsonList<string>('text'))
      return ok(db.all(`SELECT goodsSn FROM skus WHERE goodsSn ${IN_LIST}`, numbers))
    }),

    endpoint('/admin/inner/goods/selectGoodsByBarcodes.ac', ({ db, input }) =>
      ok(skusWithBarCodes(db, input.jsonList<string>('text'))),
    ),

    endpoint('/admin/import/isAssociationSourceGoods.ac', EDIT, ({ db, input }) => {
      // Tells whether the goods is linked to a company other than the asking one. Importing would
      // delete such a link.
      const sql = `
        SELECT count(*) > 0 AS isAssociationSourceGoods
        FROM upstreamGoodsLinks JOIN skus ON skus.id = goodsId WHERE goodsSn = ? AND sourceCid != ?`
      return ok(db.get(sql, input.text('goodsSn'), input.requiredNumber('sourceCid')))
    }),

    endpoint('/admin/inner/supplier/isSupplierBind.ac', EDIT, ({ db, input }) =>
      ok({ isPrompt: boundSupplier(db, input.requiredNumber('supplierCid')) ? 0 : 1 }),
    ),

    endpoint('/admin/import/importGoodsByScanCode.ac', EDIT, (call) =>
      ok(importGoodsByScanCode(call)),
    ),

    ...dmsDocument('scanImportGoodsNews', (origin) => {
      const help = {
        title: '怎样扫码导入',
        openType: 3,
        openLink: `${origin}/site/help/scan-import.html`,
      }
      return { purchaseEdit: help, goodsEdit: help }
    }),
  ],
}
