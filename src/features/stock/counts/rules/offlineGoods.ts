import { groupBy } from '@/foundation/core/collections/collections'
import type { Sent } from '@/foundation/core/http/sent'
import { parseJson, trim } from '@/foundation/core/text/texts'
import type { CountedGoods, WireOfflineRow } from '../types'
import { toCountedGoods } from './counted'

export type OfflineRow = Sent<WireOfflineRow>

/** What a barcode stands for: one unit of a SKU. */
export interface OfflineRecord {
  barCode: string
  unitId: number
  isOnSale: boolean
  goods: CountedGoods
}

/** A page may end within a SKU, so the rows of its last SKU wait for the next page. */
export function splitOffLastSku(rows: readonly OfflineRow[]) {
  const last = rows.at(-1)?.goodsSn
  return {
    whole: rows.filter((row) => row.goodsSn !== last),
    waiting: rows.filter((row) => row.goodsSn === last),
  }
}

function nameWithSpecs({ name, skuProperty }: OfflineRow): string {
  const specs = typeof skuProperty === 'string' ? parseJson(skuProperty) : skuProperty
  const values = Array.isArray(specs) ? specs.map((spec) => spec?.vname).filter(Boolean) : []
  return values.length > 0 ? `${name ?? ''} ${values.join('/')}` : (name ?? '')
}

/** One record for each barcode of these SKUs. A unit's own code comes before the SKU's. */
export function toOfflineRecords(rows: readonly OfflineRow[], stockOf: number): OfflineRecord[] {
  return [...groupBy(rows, (row) => row.goodsSn).values()].flatMap((own) => {
    const main = own.find((row) => Number(row.main) === 1) ?? (own[0] as OfflineRow)
    const unitList = own.map(({ unitId, unit, unitName, rate, main }) => ({
      unitId,
      unit: unitName ?? unit,
      rate,
      main,
    }))
    const goods = toCountedGoods({ ...main, name: nameWithSpecs(main), unitList }, stockOf, 0)
    const units = new Map([[trim(main.barCode), main]])
    for (const row of [...own].reverse()) units.set(trim(row.unitBarCode), row)
    units.delete('')
    return [...units].map(([barCode, unit]) => ({
      barCode,
      unitId: Number(unit.unitId) || 0,
      isOnSale: Number(main.isOnSale) === 1,
      goods,
    }))
  })
}
