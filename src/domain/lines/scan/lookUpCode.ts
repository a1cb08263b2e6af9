import { isEectronicScaleCode, searchEectronicScaleCode } from '@/domain/goods/rules/scaleCodes'
import { getGoodsByExactCode, type GoodsContext } from '../goodsDetails'
import type { ScanType } from '../rules/scanned'
import type { GoodsUnitRow } from '../rules/types'
import { searchByBarcode, searchBySerialNo } from '../searchApi'

export interface CodeMatch {
  type: ScanType
  /** The units that the code may mean. */
  units: GoodsUnitRow[]
  /** All units of their SKUs. */
  rows: GoodsUnitRow[]
}

async function byBarcode(code: string, context: GoodsContext, page = 1): Promise<CodeMatch> {
  const { optionList, goodsExactList, totalPage } = await searchByBarcode(code, context, page)
  const rest = page < totalPage ? await byBarcode(code, context, page + 1) : { units: [], rows: [] }
  return {
    type: 'barcode',
    units: [...optionList, ...rest.units],
    rows: [...goodsExactList, ...rest.rows],
  }
}

async function multilineSelectGoodsSearchEectronicCode(
  code: string,
  context: GoodsContext,
): Promise<CodeMatch> {
  const barCode = searchEectronicScaleCode(code)
  const rows = barCode ? await getGoodsByExactCode(barCode, context) : []
  return { type: 'scale', units: rows.filter((row) => row.barCode === barCode), rows }
}

/** Any EAN-13 could be a scale's code, so it is read as one only when no goods carry it. */
export async function saleMultilineGetGoodsByBarCode(
  code: string,
  context: GoodsContext,
): Promise<CodeMatch> {
  const match = await byBarcode(code, context)
  return match.units.length === 0 && isEectronicScaleCode(code)
    ? multilineSelectGoodsSearchEectronicCode(code, context)
    : match
}

/** Finds no units, but rows, for a serial number that another warehouse holds. */
export async function saleMultilineGetGoodsBySerialNumber(
  code: string,
  context: GoodsContext,
): Promise<CodeMatch> {
  const { optionList, goodsExactList } = await searchBySerialNo(code, context)
  const { storehouseId } = context
  const units = optionList.filter((unit) => !storehouseId || unit.snStorehouseId === storehouseId)
  return { type: 'serial', units, rows: goodsExactList }
}
