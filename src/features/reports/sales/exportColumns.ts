import type { Column, ReportView } from '@/domain/reporting/report'
import {
  applyRecords,
  exportedFields,
  type FieldKind,
  type FieldSetting,
  versionedRecordsOf,
} from '@/domain/reporting/rules/fieldSettings'
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import {
  type CustomField,
  getCustomFields,
  saveCustomFields,
} from '@/foundation/core/commonDataInterface/customFields'
import { getGoodsAttributes } from '@/domain/goods/api/goods'
import { unlessFailed } from '@/foundation/core/http'
import { defineWindow, reportFailure, whileHere } from '@/foundation/platform'

const openColumns = defineWindow(() => import('./ExportColumnsWindow.vue'))

/** By dimension: under which name the user's settings are stored. */
const STORED_AS: Partial<Record<string, string>> = {
  detail: 'saleRetailList',
  goods: 'groupByGoodsList',
  order: 'groupByOrderList',
  client: 'groupByClientList',
  saler: 'groupBySalerList',
  salerStore: 'groupBySalerComStoreList',
  store: 'groupByStorehouseComStoreList',
}

/** A view's stored columns count only beside its stored search fields. */
export function storedColumns(name: string, records: readonly CustomField[]): CustomField[] {
  const ofType = (part: string) => records.filter(({ type }) => type === `${name}_${part}`)
  return ofType('searchSelectList').length > 0 ? ofType('tableSelectList') : []
}

/** Without records, which could not be read, the columns are the usual ones. */
async function readSettings() {
  const maySeeAttributes = getUserAccResource('goodsAttributeView')
  const [records, attributes = []] = await Promise.all([
    getCustomFields({}).catch(reportFailure),
    maySeeAttributes ? unlessFailed(getGoodsAttributes()) : undefined,
  ])
  return { records, attributes }
}

/**
 * Offers a view's columns, with the company's goods attributes where its rows are about goods, and keeps
 * what the user ticks.
 */
export async function chooseExportedColumns<Row extends object, Filters>({
  key: dimension,
  columns,
}: ReportView<Row, Filters>): Promise<readonly Column<Row>[] | undefined> {
  const { records, attributes } = await whileHere(readSettings())
  const name = STORED_AS[dimension] ?? dimension
  const isAboutGoods = columns.some(({ key }) => key === 'goodsName')
  const offered = [
    ...columns,
    ...(isAboutGoods ? attributes : []).map(({ columnName, name: text, state }): Column<Row> => ({
      // The rows carry each attribute under its column's name.
      key: columnName as keyof Row & string,
      text,
      shown: false,
      available: () => state === 1,
    })),
  ]
  const kind: FieldKind = {
    type: `${name}_tableSelectList`,
    fields: offered.map(({ key, text, shown = true, available }) => ({
      key,
      name: text,
      shown,
      exported: shown,
      available: available?.(),
    })),
  }
  const fields = await openColumns({
    fields: applyRecords(kind, storedColumns(name, records ?? [])),
    save,
  })
  return (
    fields && exportedFields(fields).flatMap(({ key }) => offered.filter((one) => one.key === key))
  )

  async function save(fields: FieldSetting[]) {
    // What was not read would be lost under the usual columns.
    if (!records) return
    const cid = AppContext.mainUserInfo?.cid ?? 0
    const search = {
      type: `${name}_searchSelectList`,
      fields: [{ key: 'searchKey', name: '搜索', shown: true }],
    }
    await saveCustomFields([
      ...versionedRecordsOf(kind.type, fields, cid),
      ...versionedRecordsOf(search.type, applyRecords(search, records), cid),
    ])
  }
}
