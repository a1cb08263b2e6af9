/*
 * Describes the filters of the purchase report and turns what is chosen into request parameters.
 * `PURCHASE_FIELDS` lists the inputs that are offered, and `purchaseQuery` later reads the chosen
 * values from the same `PurchaseFilters` object. The two are not linked by code, so a filter that
 * is added to the list has no effect on the request until the query names it as well.
 */
import { getReportAccounts } from '@/domain/accounts/api'
import { accountFilter } from '@/domain/accounts/pickers'
import { shopFilter, staffFilter, storehouseFilter } from '@/domain/company/pickers/filterFields'
import { ORDER_STATE } from '@/domain/documents/types'
import { brandFilter, categoryFilter } from '@/domain/goods/pickers'
import { supplierFilter } from '@/features/suppliers/pickers/suppliers'
import type { FilterField } from '@/foundation/widgets'
import { searchedText } from '../filters/searchedText'
import type { PurchaseFilters } from './types'

const STATES = [
  { value: ORDER_STATE.sold, text: '已采购' },
  { value: ORDER_STATE.draft, text: '草稿' },
  { value: ORDER_STATE.revoked, text: '已撤销' },
]

/**
 * The 0 for "all" is a choice of the form only: `purchaseQuery` turns it into undefined, while 1
 * and 2 go out as they are.
 */
const ITEM_TYPES = [
  { value: 0, text: '全部' },
  { value: 1, text: '采购' },
  { value: 2, text: '采购退货' },
]

export const PURCHASE_FIELDS: FilterField<PurchaseFilters>[] = [
  { kind: 'chips', key: 'state', label: '状态', options: STATES },
  searchedText('searchKey'),
  { kind: 'chips', key: 'itemType', label: '业务类型', options: ITEM_TYPES },
  supplierFilter('supplier'),
  staffFilter('handler', '采购员', { ofCompany: true }),
  storehouseFilter('storehouse', { withStopped: true, ofCompany: true }),
  shopFilter('store', { ofCompany: true }),
  categoryFilter('category'),
  brandFilter('brand'),
  accountFilter(getReportAccounts),
  { kind: 'text', key: 'ordersSn', label: '单据编号' },
  { kind: 'text', key: 'specs', label: '规格型号' },
  { kind: 'text', key: 'goodsRemark', label: '商品备注' },
  { kind: 'text', key: 'remark', label: '单据备注' },
  { kind: 'text', key: 'orderGoodsRemark', label: '明细备注' },
]

/**
 * Choices are reduced to their ids, and one that is not made gives undefined. `handler` and
 * `store` keep their id in `val`, `category` gives `ids`, the other choices have `id`.
 */
export const purchaseQuery = (filters: PurchaseFilters) => ({
  orderStatus: filters.state,
  itemType: filters.itemType || undefined,
  supplierId: filters.supplier?.id,
  handlerId: filters.handler?.val,
  storeHouseId: filters.storehouse?.id,
  storeId: filters.store?.val,
  categoryId: filters.category?.ids,
  blandId: filters.brand?.id,
  accountId: filters.account?.id,
  searchKey: filters.searchKey,
  ordersSn: filters.ordersSn,
  specs: filters.specs,
  goodsRemark: filters.goodsRemark,
  remark: filters.remark,
  orderGoodsRemark: filters.orderGoodsRemark,
})
