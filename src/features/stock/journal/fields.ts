/*
 * Defines which fields the journal can be searched by and which columns it can show or export,
 * with their defaults. Each kind carries the type under which its settings are kept, and
 * useJournalFields ties both types to one settings object. Callers then ask that object for either
 * kind by passing the definition.
 */
import { setting } from '@/domain/company/settings'
import type { FieldKind } from '@/domain/reporting/rules/fieldSettings'
import { useFieldSettings } from '@/domain/reporting/useFieldSettings'
import { getUserAccResource } from '@/foundation/core/appContext'
import type { ColumnKey } from './types'

export const SEARCH_FIELDS: FieldKind<'storehouseId' | 'goodsSn' | 'businessItem' | 'handler'> = {
  type: 'app_goodsStoredRecord_searchSelectList',
  fields: [
    { key: 'storehouseId', name: '仓库', shown: true },
    { key: 'goodsSn', name: '商品', shown: true },
    { key: 'businessItem', name: '业务类型', shown: true },
    { key: 'handler', name: '操作人', shown: true },
  ],
}

const COLUMNS_TYPE = 'goodsStoredRecord_tableSelectList'

/** Stored among the columns, but only a switch: quantities are spelled out in their units. */
export const UNIT_CONVERSION = 'unitConversion'

/**
 * Built anew on each call, so the user's access and the company's cost setting are read at that
 * time and not when the module loads.
 */
export function columnFields(): FieldKind<ColumnKey | typeof UNIT_CONVERSION> {
  const available = getUserAccResource('goodsStoredPurchasePrice')
  const hasAverage = setting('goodsCostAlgorithm') === 'mwa'
  // Spread first in the rows below, so a later key wins: businessPrice ends with shown false but
  // keeps exported true.
  const usual = { shown: true, exported: true }
  // Under an algorithm other than "mwa" both cost columns start neither shown nor exported.
  const cost = { shown: hasAverage, exported: hasAverage, available }
  return {
    type: COLUMNS_TYPE,
    fields: [
      { key: 'goodsName', name: '商品名称', ...usual, fixed: true },
      { key: 'number', name: '数量', ...usual, fixed: true },
      { key: 'numberStored', name: '库存数量', ...usual, fixed: true },
      { key: 'businessItemName', name: '业务类型', ...usual },
      { key: 'storehouseName', name: '仓库', ...usual },
      { key: 'createTime', name: '时间', ...usual },
      { key: 'ordersSn', name: '单号', ...usual },
      { key: 'costPrice', name: '成本价', ...cost },
      { key: 'totalCost', name: '成本金额', ...cost },
      { key: 'businessPrice', name: '业务价格', ...usual, shown: false, available },
      { key: 'goodsSn', name: '货号', ...usual, shown: false },
      { key: 'operatorName', name: '操作人', ...usual, shown: false },
      { key: UNIT_CONVERSION, name: '单位换算', shown: false, available: false },
    ],
  }
}

export const useJournalFields = () => useFieldSettings([SEARCH_FIELDS.type, COLUMNS_TYPE])
