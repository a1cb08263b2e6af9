/*
 * Turns what the server sends about a store document into the header and lines that the screens
 * work on, and turns such lines back into what is saved. Reading builds a tree, in which matching
 * goods and accessories hang under the line that owns them; sending flattens the tree again. The
 * `ref` a line gets when it is read goes back unchanged when it is sent, so both directions rest
 * on it. The door decides which numbers and quantities are read and in which words a status is
 * told.
 */
import { ORDER_STATE, type OrderState } from '@/domain/documents/types'
import { AppContext } from '@/foundation/core/appContext'
import { groupBy } from '@/foundation/core/collections/collections'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { parseBig } from '@/foundation/core/numbers/exact'
import { phoneNumber } from '@/foundation/core/text/phoneNumbers'
import { type Door, OUT } from '../doors'
import {
  SOURCE_TYPE,
  type LineRef,
  STORE_STATUS,
  type StoreHeader,
  type StoreLine,
  type StoreOrder,
  type StoreRequest,
  type WireStoreDocument,
  type WireStoreLine,
} from '../types'

/** An order that does not say what it was made for is taken for a sale's. */
export const isOfSale = ({ orderType }: { orderType?: number }) =>
  (orderType ?? SOURCE_TYPE.sale) === SOURCE_TYPE.sale

/** The client of a sale that does not tell her name. Only without an id is she nobody. */
export const unnamedClient = ({ oppositeId }: { oppositeId?: number }) =>
  oppositeId ? '—' : AppContext.noClientName

/**
 * The other storehouse outranks a name, and the arrow follows the goods: out of this storehouse
 * through OUT, into it otherwise. `||` lets an empty client name fall through to the supplier's.
 * With no name at all, only a sale through OUT is headed as an unnamed client.
 */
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

/**
 * An id is enough by itself. Without one, an addition is named by its owner's id and its goods,
 * another line by goods, unit and rate, so that the same goods in two units stay two lines.
 */
function refOf(line: Sent<WireStoreLine>, owner?: LineRef): LineRef {
  if (line.id) return { id: line.id }
  const goodsSn = line.goodsSn ?? ''
  if (owner) return { ordersDtId: owner.id, goodsSn }
  return { goodsSn, unitId: line.unitId ?? undefined, rate: line.rate ?? undefined }
}

export function toStoreLines(door: Door, document: Sent<WireStoreDocument>): StoreLine[] {
  const serialNos = groupBy(
    document.goodsSerialnoList,
    ({ ordersDtId, goodsSn }) => ordersDtId || goodsSn,
  )
  /** Those that name no line stand at the first one of their goods. */
  function takeSerialNos({ id, goodsSn }: Sent<WireStoreLine>) {
    const own = serialNos.get(id || goodsSn) ?? []
    // Once taken, the group is gone; otherwise a second line of the same goods would get the same
    // serial numbers again.
    serialNos.delete(id || goodsSn)
    return own.map(({ serialNo, remark }) => ({ serialNo: serialNo ?? '', remark: remark ?? '' }))
  }

  // Calls itself for the additions, one level of `owner` at a time. `serialNos` is filled before
  // `additions`, so a line takes its serial numbers ahead of what hangs under it.
  function toLine(line: Sent<WireStoreLine>, role?: StoreLine['role'], owner?: LineRef): StoreLine {
    // The count in the line's unit wins; if it is 0, missing or unreadable, the plain count stands
    // in, and after that 0.
    const figure = (name: Door['quantities'][keyof Door['quantities']]) =>
      Number(line[`${name}UnitNumber`]) || Number(line[`${name}Number`]) || 0
    // The key joins the values of the ref: goods A in unit 3 at rate 12 get `A,3,12`.
    const ref = refOf(line, owner)
    return {
      ref,
      key: Object.values(ref).join(),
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
      serialNos: takeSerialNos(line),
      storageLocations: String(line.storageLocations ?? '')
        .split(',')
        .filter(Boolean),
      additions: [
        ...(line.matchingGoodsList ?? []).map((item) => toLine(item, '配套', ref)),
        ...(line.accessoryList ?? []).map((item) => toLine(item, '配件', ref)),
      ],
    }
  }
  return (document.orderGoods ?? []).map((line) => toLine(line))
}

/** Each line, followed by its matching goods and accessories. */
export const withAdditions = (lines: readonly StoreLine[]) =>
  lines.flatMap((line) => [line, ...line.additions])

/**
 * A negative quantity moves too. Additions are judged by their own quantity, so an accessory can
 * move while its owner stays behind.
 */
export const movingOf = (lines: readonly StoreLine[]) =>
  withAdditions(lines).filter(({ quantity }) => quantity !== 0)

/** Those with a quantity, as they are stored out or in. */
export function toSentLines(
  lines: readonly StoreLine[],
): Pick<StoreRequest, 'orderGoods' | 'goodsSerialnoList'> {
  const moving = movingOf(lines)
  // A serial number goes under its line's id, or under the owner's for an addition without one.
  // With neither, `ordersDtId` is undefined and the goods alone name the line.
  return {
    orderGoods: moving.map(({ ref, quantity, dtRemark }) => ({
      ...ref,
      unitQuantity: quantity,
      dtRemark,
    })),
    goodsSerialnoList: moving.flatMap(({ ref, goodsSn, serialNos }) =>
      serialNos.map(({ serialNo, remark = '' }) => ({
        ordersDtId: ref.id ?? ref.ordersDtId,
        goodsSn,
        serialNo,
        remark,
      })),
    ),
  }
}

export const stateOf = ({ status }: StoreOrder): OrderState =>
  status === STORE_STATUS.revoked ? ORDER_STATE.revoked : ORDER_STATE.sold

/**
 * Any status other than revoked, done or partly done reads as waiting.
 */
export function statusTag({ word }: Door, status: number) {
  if (status === STORE_STATUS.revoked) return { text: '已撤销', tone: 'neutral' as const }
  if (status === STORE_STATUS.done) return { text: `已${word}`, tone: 'good' as const }
  const text = status === STORE_STATUS.partly ? `部分${word}` : `待${word}`
  return { text, tone: 'warning' as const }
}
