import { skuNameOf } from '@/domain/lines/rules/specTree'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { groupBy } from '@/foundation/core/collections/collections'
import { OrderType } from '@/foundation/core/constants/orderType'
import { product, toNumber } from '@/foundation/core/numbers/exact'
import type { UnitRate } from '@/foundation/core/numbers/units'

interface LineFacts {
  goodsSn: string
  goodName: string
  specs: string
  barCode: string
  batchSn: string
  remark: string
  /** 1 for goods that are sold, also in exchange; any other for goods that come back. */
  type: number
  isGift: number
  unit: string
  mainUnitName: string
  unitQuantity: number
  /** In main units. */
  quantity: number
  /** Missing, like the next two, where who prints it is not told. */
  price?: number
  discount: number
  truePrice?: number
  trueAmount?: number
}

/** The value of a custom attribute stands in the line under its column's name. */
export type PrintedLineReply = Sent<
  LineFacts & {
    id: number
    rate: number
    serialnoEnable: number
    skuProperty: string
    goodsUnitList: (UnitRate & { salePrice?: number })[]
  }
>

export interface PrintableLine extends LineFacts {
  units: UnitRate[]
  mainUnitPrice?: number
  attributes: Record<string, unknown>
  serialNos: string[]
}

export interface SerialNo {
  goodsSn?: string
  /** The line that it is bound to. */
  ordersDtId?: number
  serialNo: string
}

/** Without the list of its goods' units, a line knows its own unit only. */
function toLine(
  line: PrintedLineReply,
  serialNos: SerialNo[],
  documentType: number,
): PrintableLine {
  const rate = line.rate || 1
  const unit = line.unit ?? ''
  const ownUnit = rate === 1 ? [] : [{ unitName: unit, rate }]
  const mainUnit = line.goodsUnitList?.find(({ main }) => Number(main) === 1)
  return {
    goodsSn: line.goodsSn ?? '',
    goodName: skuNameOf({
      name: line.goodName ?? '',
      skuProperty: line.skuProperty || undefined,
    }),
    specs: line.specs ?? '',
    barCode: line.barCode ?? '',
    batchSn: line.batchSn ?? '',
    remark: line.remark ?? '',
    type:
      Number(line.type ?? documentType) === OrderType.saleOrder
        ? OrderType.saleOrder
        : OrderType.saleReturnOrder,
    isGift: line.isGift ?? 0,
    unit,
    mainUnitName: line.mainUnitName || mainUnit?.unitName || (rate === 1 ? unit : ''),
    unitQuantity: toNumber(line.unitQuantity),
    quantity: toNumber(line.quantity ?? product(line.unitQuantity, rate)),
    price: line.price ?? undefined,
    discount: line.discount ?? 100,
    truePrice: line.truePrice ?? undefined,
    trueAmount: line.trueAmount ?? undefined,
    units: line.goodsUnitList?.map((sent) => filled<UnitRate>({}, sent)) ?? ownUnit,
    mainUnitPrice: mainUnit?.salePrice ?? undefined,
    attributes: { ...line },
    serialNos: serialNos.map(({ serialNo }) => serialNo),
  }
}

/**
 * A serial number stands under its line, or under its goods' last one where no line is known. A line
 * that does not tell its way goes that of the document.
 */
export function toLines(
  rows: PrintedLineReply[],
  serialNos: SerialNo[],
  documentType: number,
): PrintableLine[] {
  const lines = new Map(rows.map((row) => [row.id, row]))
  const lastLines = new Map(rows.map((row) => [row.goodsSn, row]))
  const byLine = groupBy(
    serialNos,
    ({ ordersDtId, goodsSn }) => (ordersDtId && lines.get(ordersDtId)) || lastLines.get(goodsSn),
  )
  return rows.map((row) => toLine(row, byLine.get(row) ?? [], documentType))
}
