/*
 * Sets up the list of assembly orders on top of the shared document list, giving it tabs, filter
 * fields and a way to load. The chosen filters pass through `query`, which puts them into the
 * server's terms, and `load` fetches a page with them. `listed` then turns each row into the
 * title, facts and figure that the shared list shows.
 */
import { staffFilter, storehouseFilter } from '@/domain/company/pickers/filterFields'
import { type DocumentFilters, periodFilter } from '@/domain/documents/list/listFilters'
import { type ListedDocument, useDocumentList } from '@/domain/documents/list/useDocumentList'
import { statusOfState } from '@/domain/documents/rules/savedDocuments'
import { LIST_STATE, ORDER_STATE } from '@/domain/documents/types'
import { oneGoodsFilter } from '@/domain/goods/pickers'
import type { NamedGoods } from '@/domain/goods/types/list'
import { joinFacts } from '@/foundation/core/text/texts'
import { DATE_MINUTE, dateFormat } from '@/foundation/core/time/dates'
import { TYPE_TEXTS } from '../../rules/assembly'
import { getAssemblyPage } from '../api'
import { ASSEMBLY } from '../screens'
import { ASSEMBLY_TYPE, type AssemblyRow, type AssemblyType } from '../types'

/**
 * Both stay absent until the user picks a value.
 */
interface AssemblyFilters extends DocumentFilters {
  ordersType?: AssemblyType
  kit?: NamedGoods
}

/**
 * Line breaks and runs of blanks in a remark become single spaces, so it fits among the facts. A
 * type that has no texts leaves only the quantity: 2 of the unit "套" gives " 2套".
 */
const listed = (row: AssemblyRow): ListedDocument => ({
  ordersSn: row.ordersSn,
  state: row.status,
  title: row.goodsName,
  status: statusOfState(row.status),
  facts: [
    joinFacts(dateFormat(row.businessTime, DATE_MINUTE), row.depotName, row.handlerName),
    joinFacts(row.ordersSn, row.remark.replace(/\s+/g, ' ')),
  ],
  figure: `${TYPE_TEXTS[row.ordersType]?.action ?? ''} ${row.quantity}${row.unit}`,
})

export const useAssemblyList = () =>
  useDocumentList<ListedDocument, AssemblyFilters>({
    kind: ASSEMBLY,
    tabs: [
      { value: LIST_STATE.all, text: '全部' },
      { value: ORDER_STATE.sold, text: ASSEMBLY.texts.booked },
      { value: ORDER_STATE.draft, text: '草稿' },
      { value: ORDER_STATE.revoked, text: '已撤销' },
    ],
    defaults: () => ({}),
    fields: [
      periodFilter(),
      {
        kind: 'chips',
        key: 'ordersType',
        label: '单据类型',
        options: Object.values(ASSEMBLY_TYPE).map((value) => ({
          value,
          text: TYPE_TEXTS[value].name,
        })),
      },
      storehouseFilter('storehouse'),
      staffFilter('handler', '经手人', { ofCompany: true }),
      oneGoodsFilter('kit', { label: '组合件' }),
    ],
    // Of the chosen kit only the goods number is sent; without a kit it is undefined.
    query: ({ ordersType, kit }) => ({ ordersType, assembleGoodsSn: kit?.goodsSn }),
    // The shared list calls it `state` and the server `status`, so it is taken out and renamed,
    // while the other fields pass unchanged.
    async load({ state, ...query }: { state?: number }) {
      const page = await getAssemblyPage({ ...query, status: state })
      return { ...page, rows: page.rows.map(listed) }
    },
  })
