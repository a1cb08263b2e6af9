/*
 * Sets up the tables of quotations and the endpoints that list, read, save, delete and export
 * them, all gathered in one area object. Listing, reading and saving are handed to the modules
 * beside it, while the short statements for deletion and export time stand here. The schema text
 * puts the templates' table before the quotations that refer to it.
 */
import type { SentQuotation } from '@/features/sales/quotations/types'
import { followsMainUnit } from '../../books/catalogue/schema'
import { type Area, endpoint } from '../../frame/area'
import { ok, refuse } from '../../frame/replies'
import { listQuotations, readQuotation } from './read'
import { addQuotation, changeQuotation } from './save'
import { seedQuotations } from './seed'
import { furnishTemplates, readTemplate, templatesSchema } from './templates'

/**
 * A quotation outlives its client: clientId turns null and the copied clientName stays. Its lines
 * go with the quotation or with their goods. unitId has no reference, because a line without a
 * unit is stored with 0.
 */
const schema = `
  ${templatesSchema}
  CREATE TABLE priceOrders (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    priceOrderSn TEXT NOT NULL UNIQUE,
    clientId INTEGER REFERENCES clients ON DELETE SET NULL,
    clientName TEXT NOT NULL,
    remark TEXT NOT NULL,
    currencySymbol TEXT NOT NULL,
    templateId INTEGER NOT NULL REFERENCES priceOrderTemplates,
    createTime INTEGER NOT NULL,
    finallyExportTime INTEGER,
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0
  );
  CREATE TABLE priceOrderLines (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    priceOrderId INTEGER NOT NULL REFERENCES priceOrders ON DELETE CASCADE,
    goodsId INTEGER NOT NULL REFERENCES skus ON DELETE CASCADE,
    unitId INTEGER NOT NULL,
    quantity REAL NOT NULL,
    price REAL NOT NULL,
    isOffered INTEGER NOT NULL
  );
  CREATE INDEX priceOrderLinesByOrder ON priceOrderLines (priceOrderId);
  CREATE INDEX priceOrderLinesByGoods ON priceOrderLines (goodsId);
  ${followsMainUnit('priceOrderLines')}
`

export const quotationArea: Area = {
  schema,
  resets: [{ businessRecord: ['priceOrders'] }],
  furnish: furnishTemplates,
  seed: seedQuotations,
  endpoints: [
    endpoint('/admin/inner/priceorder/queryList.ac', listQuotations),
    endpoint('/admin/inner/priceorder/queryById/:id.ac', readQuotation),
    endpoint('/admin/inner/priceorder/saveOrUpdate.ac', ({ db, input, user }) => {
      // clientId and unitId are read as 'value' because either may be an empty string in place of
      // a number.
      const sent = input.jsonWith<SentQuotation>(
        {
          id: 'number',
          optimisticLockVersion: 'number',
          clientId: 'value',
          clientName: 'text',
          remark: 'text',
          requestPriceOrderDts: [
            { id: 'number', goodsSn: 'text', quantity: 'number', price: 'number', unitId: 'value' },
          ],
        },
        'requestPriceOrderDts',
      )
      // A missing id or 0 adds a quotation, any other changes the one that has it. Both ways reply
      // with the id.
      return ok(sent.id ? changeQuotation(db, sent.id, sent, user) : addQuotation(db, sent, user))
    }),
    endpoint('/admin/inner/priceorder/deleteByPriceOrderSns.ac', ({ db, input }) => {
      // The lines need no statement of their own, as ON DELETE CASCADE takes them along. A number
      // that matches no row deletes nothing and the reply is still ok.
      for (const priceOrderSn of input.jsonList<string>('text'))
        db.run('DELETE FROM priceOrders WHERE priceOrderSn = ?', priceOrderSn)
      return ok()
    }),
    endpoint('/admin/inner/priceordertemplate/queryById.ac', ({ db, input }) =>
      ok(readTemplate(db, input.requiredNumber('id')) ?? refuse('导出模板不存在')),
    ),
    endpoint('/admin/inner/priceorder/updateFinallyExportInfo.ac', ({ db, input }) => {
      // The lock version is left as it is, so an export does not make a form that is open
      // elsewhere out of date.
      const sql = 'UPDATE priceOrders SET finallyExportTime = ? WHERE priceOrderSn = ?'
      db.run(sql, Date.now(), input.text('priceOrderSn'))
      return ok()
    }),
  ],
}
