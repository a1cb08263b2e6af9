import { accepted, diraServices, type Envelope, type SaveTicket } from '@/foundation/core/http'
import type { AttachedPicture } from '@/foundation/services/attachments/types'
import { getRecordReader } from './api'
import type { MoneyReference, PartyKind } from './partyKind'
import { changingBalances } from './staleMarks'
import type { MoneyCorrection, MoneyRequest, StoredMoney, WireRecord } from './types'

async function saveMoney(path: string, request: MoneyRequest, ticket: SaveTicket) {
  accepted(await changingBalances(diraServices.post<Envelope<unknown>>(path, request, { ticket })))
}

export const bookMoney = (kind: PartyKind, request: MoneyRequest, ticket: SaveTicket) =>
  saveMoney(kind.paths.book, request, ticket)

export const correctMoney = (kind: PartyKind, correction: MoneyCorrection, ticket: SaveTicket) =>
  saveMoney(kind.paths.correct, correction, ticket)

async function getWithOrders(kind: PartyKind, reference: MoneyReference): Promise<StoredMoney> {
  const settling = await kind.openOrders?.settledBy(reference)
  if (settling) return settling
  const reply = await diraServices.post<Envelope<WireRecord>>(kind.paths.record, reference)
  // Whatever the back end gives as the reason, the user is told the same.
  return { record: accepted({ ...reply, content: undefined }, '获取数据出错！'), orders: [] }
}

export async function getStoredMoney(kind: PartyKind, reference: MoneyReference) {
  const { businessSn, oppositeSideId } = reference
  const [{ record, orders }, pictures, toRecord] = await Promise.all([
    getWithOrders(kind, { oppositeSideId, businessSn }),
    diraServices.post<{ rows?: AttachedPicture[] | null }>(kind.paths.pictures, undefined, {
      params: { businessSn },
    }),
    getRecordReader(),
  ])
  return {
    record: toRecord({
      ...record,
      businessSn,
      oppositeSideId: record.oppositeSideId ?? oppositeSideId,
    }),
    orders,
    pictures: pictures.rows ?? [],
  }
}
