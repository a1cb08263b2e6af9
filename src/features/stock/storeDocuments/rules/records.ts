import { ORDER_STATE, type OrderState } from '@/domain/documents/types'
import { AppContext } from '@/foundation/core/appContext'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { parseBig } from '@/foundation/core/numbers/exact'
import { phoneNumber } from '@/foundation/core/text/phoneNumbers'
import { type Door, OUT } from '../doors'
import {
  SOURCE_TYPE,
  STORE_STATUS,
  type StoreHeader,
  type StoreLine,
  type StoreOrder,
  type WireStoreDocument,
  type WireStoreLine,
} from '../types'

/** An order that does not say what it was made for is taken for a sale's. */
export const isOfSale = ({ orderType }: { orderType?: number }) =>
  (orderType ?? SOURCE_TYPE.sale) === SOURCE_TYPE.sale

/** The client of a sale that does not tell her name. Only without an id is she nobody. */
export const unnamedClient = ({ oppositeId }: { oppositeId?: number }) =>
  oppositeId ? '—' : AppContext.noClientName

function titleOf(door: Door, header: Partial<StoreHeader>): string {
  const { clientName, supplierName, otherStorehouseName: other, storehouseName = '' } = header
  if (other) return door === OUT ? `${storehouseName} → ${other}` : `${other} → ${storehouseName}`
  if (clientName || supplierName) return clientName || supplierName || ''
  if (door !== OUT || !isOfSale(header)) return storehouseName
  return unnamedClient(header)
}

export function toStoreOrder(door: Door, sent: Sent<StoreHeader>): StoreOrder {
  const header = filled<Partial<StoreHeader>>({}, sent)
  return {
    ...header,
    cellphone: phoneNumber(sent.cellphone),
    orderSn: header.orderSn ?? '',
    pendingSn: header[door.numbers.pending] ?? '',
    doneSn: header[door.numbers.done] ?? '',
    status: Number(header.status ?? STORE_STATUS.pending),
    title: titleOf(door, header),
  }
}

export function toStoreLines(door: Door, document: Sent<WireStoreDocument>): StoreLine[] {
  function toLine(line: Sent<WireStoreLine>, role?: StoreLine['role']): StoreLine {
    const figure = (name: Door['quantities'][keyof Door['quantities']]) =>
      Number(line[`${name}UnitNumber`]) || Number(line[`${name}Number`]) || 0
    const id = line.id ?? 0
    return {
      id,
      role,
      goodsId: line.goodsId ?? 0,
      goodsSn: line.goodsSn ?? '',
      name: line.goodName || line.name || '',
      barCode: line.barCode ?? '',
      specs: line.specs ?? '',
      imgUrl: line.imgUrl || line.goodsImgUrl || '',
      unit: line.unit ?? '',
      unitId: line.unitId ?? 0,
      rate: Number(line.rate) || 1,
      mainUnitName: line.mainUnitName ?? '',
      stock: parseBig(line.number)?.toNumber(),
      pending: figure(door.quantities.pending),
      quantity: figure(door.quantities.done),
      truePrice: line.truePrice ?? undefined,
      remark: line.remark ?? '',
      dtRemark: line.dtRemark ?? '',
      serialnoEnable: !!Number(line.serialnoEnable),
      serialNos: (document.goodsSerialnoList ?? [])
        .filter(({ ordersDtId }) => ordersDtId === id)
        .map(({ serialNo, remark }) => ({ serialNo: serialNo ?? '', remark: remark ?? '' })),
      storageLocations: String(line.storageLocations ?? '')
        .split(',')
        .filter(Boolean),
      additions: [
        ...(line.matchingGoodsList ?? []).map((item) => toLine(item, '配套')),
        ...(line.accessoryList ?? []).map((item) => toLine(item, '配件')),
      ],
    }
  }
  return (document.orderGoods ?? []).map((line) => toLine(line))
}

/** Each line, followed by its matching goods and accessories. */
export const withAdditions = (lines: readonly StoreLine[]) =>
  lines.flatMap((line) => [line, ...line.additions])

export const stateOf = ({ status }: StoreOrder): OrderState =>
  status === STORE_STATUS.revoked ? ORDER_STATE.revoked : ORDER_STATE.sold

export function statusTag({ word }: Door, status: number) {
  if (status === STORE_STATUS.revoked) return { text: '已撤销', tone: 'neutral' as const }
  if (status === STORE_STATUS.done) return { text: `已${word}`, tone: 'good' as const }
  const text = status === STORE_STATUS.partly ? `部分${word}` : `待${word}`
  return { text, tone: 'warning' as const }
}
