import { isEectronicScaleCode, searchEectronicScaleCode } from '@/domain/goods/rules/scaleCodes'
import { uniqueArray } from '@/foundation/core/collections/collections'
import { getGoodsByExactCode, getUnitsOf, type GoodsAsker } from '../goodsDetails'
import type { LineDocument } from '../lineDocument'
import { serialNosOf } from '../rules/lines'
import type { ScanType } from '../rules/scanned'
import { GOODS_TRADE_TYPE, type GoodsUnitRow } from '../rules/types'
import { type CodedGoods, searchByBarcode, searchBySerialNo, searchStopped } from '../search/api'
import { getOfferedSerialNos } from '../serialNoApi'

export interface CodeMatch {
  type: ScanType
  /** The units that the code may mean. */
  units: GoodsUnitRow[]
  /** All units of their SKUs, with the party's prices. */
  rows: GoodsUnitRow[]
  /** The serial number is known, but another warehouse holds it. */
  isElsewhere?: boolean
}

/**
 * The units that a code stands for. Where every row of a SKU tells the SKU's own barcode, only the
 * search knows that of a box. A goods number, or the barcode of a whole item, means the main unit.
 */
function unitsOfCode(code: string, found: readonly CodedGoods[], rows: readonly GoodsUnitRow[]) {
  const isNamed = ({ goodsSn, unitId }: GoodsUnitRow) =>
    found.some((goods) => goods.goodsSn === goodsSn && goods.unitIds.includes(unitId))
  const tests = [
    (row: GoodsUnitRow) => row.barCode === code,
    isNamed,
    (row: GoodsUnitRow) => row.main,
  ]
  return tests.map((test) => rows.filter(test)).find((units) => units.length > 0) ?? []
}

/** The search also matches goods numbers, which a scale's code never means. */
async function byScaleCode(code: string, asker: GoodsAsker): Promise<CodeMatch> {
  const barCode = searchEectronicScaleCode(code)
  const carriesIt = (row: GoodsUnitRow) => row.barCode === barCode
  const found = barCode ? (await getGoodsByExactCode(barCode, asker)).filter(carriesIt) : []
  const goods = uniqueArray(found, 'goodId').map(({ goodId, goodsSn }) => ({ goodId, goodsSn }))
  const rows = await getUnitsOf(goods, asker)
  return { type: 'scale', units: rows.filter(carriesIt), rows }
}

/** The search finds them also by a part of their codes. */
async function byStoppedCode(code: string, asker: GoodsAsker): Promise<CodeMatch> {
  const rows = await getUnitsOf(await searchStopped(code), asker)
  const isMeant = (row: GoodsUnitRow) =>
    row.barCode === code || (row.main === 1 && row.goodsSn === code)
  return { type: 'barcode', units: rows.filter(isMeant), rows }
}

/** Any EAN-13 could be a scale's code, so it is read as one only when no goods carry it. */
export async function lookUpBarcode(code: string, asker: GoodsAsker): Promise<CodeMatch> {
  const found = await searchByBarcode(code, asker)
  if (found.length === 0 && asker.source.takesStopped) {
    const stopped = await byStoppedCode(code, asker)
    if (stopped.units.length > 0) return stopped
  }
  if (found.length === 0 && isEectronicScaleCode(code)) return byScaleCode(code, asker)
  const rows = await getUnitsOf(found, asker)
  return { type: 'barcode', units: unitsOfCode(code, found, rows), rows }
}

export async function lookUpSerialNo(code: string, asker: GoodsAsker): Promise<CodeMatch> {
  const { storehouseId } = asker
  const found = await searchBySerialNo(code, asker)
  const isHere = ({ snStorehouseId = storehouseId }) =>
    !storehouseId || snStorehouseId === storehouseId
  const here = found.filter(isHere)
  const rows = await getUnitsOf(uniqueArray(here, 'goodId'), asker)
  const isElsewhere = found.length > 0 && here.length === 0
  return { type: 'serial', units: rows.filter((row) => row.main), rows, isElsewhere }
}

/**
 * The returned line that a sold serial number belongs on. Sold numbers can be asked for only goods
 * by goods, so its goods must be in the return already.
 */
export async function lookUpSoldSerialNo(code: string, { store, context }: LineDocument) {
  const returned = () =>
    store.lines.filter((line) => line.serialnoEnable && line.type !== GOODS_TRADE_TYPE.WHOLESALE)
  for (const { goodsSn } of uniqueArray(returned(), 'goodsSn')) {
    const sold = await getOfferedSerialNos(goodsSn, context(), 'returned')
    const row = sold.find(({ serialNo }) => serialNo === code)
    const lines = returned().filter((line) => line.goodsSn === goodsSn)
    const line = lines.find((one) => serialNosOf(one).length < one.quantity) ?? lines[0]
    if (row && line) return { line, serial: { serialNo: code, remark: row.remark } }
  }
  return undefined
}
