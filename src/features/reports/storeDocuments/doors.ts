/*
 * Describes store-outs and store-ins as two constants of nearly the same shape, so that shared
 * report code can take either one and read its words, paths, screens and column keys from it. `as
 * const` keeps the literal values in the types, which `Door` joins into one union. A key that
 * shared code reads has to be present in both.
 */
import { clientFilter } from '@/features/clients/pickers/clientFilter'
import { supplierFilter } from '@/features/suppliers/pickers/suppliers'
import { lbCurrency } from '@/foundation/core/numbers/money'
import type { PassageRow } from './types'

/** All that differs between goods that leave the warehouses and goods that come into them. */
export const OUT = {
  word: '出库',
  party: '客户',
  partyField: clientFilter('client'),
  list: '/admin/inner/report/outStore/getOutStore',
  states: {
    detail: 'eventmenu.outStoreReportDetail',
    goods: 'eventmenu.outStoreReportByGoods',
    opposite: 'eventmenu.outStoreReportByClient',
    editor: 'eventmenu.storeOutOrderEdit',
    document: 'eventmenu.storeOutOrderDetail',
  },
  condition: 'outStoreQueryCondition',
  done: 'outNumber',
  pending: 'woutNumber',
  sums: { done: 'outNumCount', pending: 'woutNumCount' },
  /** It comes only where the company shows prices on store-outs. */
  amount: { key: 'truePriceAmount', text: '出库金额', kind: 'amount', optional: true },
  business: ['销售单', '采购退货单'],
  // Turns a row into the filter for its client. A row without a client id gives undefined, and a
  // missing name becomes an empty text.
  ofParty: ({ clientId, oppositeName }: PassageRow) =>
    clientId ? { client: { val: clientId, text: oppositeName ?? '' } } : undefined,
} as const

export const IN = {
  word: '入库',
  party: '供应商',
  partyField: supplierFilter('supplier'),
  list: '/admin/inner/report/inStore/getInStore',
  states: {
    detail: 'eventmenu.inStoreReportDetail',
    goods: 'eventmenu.inStoreReportByGoods',
    opposite: 'eventmenu.inStoreReportBySupplier',
    editor: 'eventmenu.storeInOrderEdit',
    document: 'eventmenu.storeInOrderDetail',
  },
  condition: 'inStoreQueryCondition',
  done: 'inNumber',
  pending: 'winNumber',
  sums: { done: 'inNumCount', pending: 'winNumCount' },
  amount: {
    ...({ key: 'inAmount', text: '入库金额', kind: 'amount' } as const),
    // Without a count the cell stays empty; with one, a missing amount is shown as 0 in currency
    // form.
    show: ({ inNumCount, inAmount }: Record<string, unknown>) =>
      inNumCount === undefined ? '' : lbCurrency(Number(inAmount ?? 0)),
  },
  business: ['销售退货单', '采购单'],
  ofParty: ({ supplierId, oppositeName }: PassageRow) =>
    supplierId
      ? { supplier: { id: supplierId, text: oppositeName ?? '', discount: 100 } }
      : undefined,
} as const

export type Door = typeof OUT | typeof IN
