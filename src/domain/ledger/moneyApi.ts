import {
  accepted,
  diraServices,
  type Envelope,
  RequestError,
  type SaveTicket,
  unlessFailed,
  unlessRefused,
} from '@/foundation/core/http'
import { type AttachedRow, toAttachedPicture } from '@/foundation/services/attachments/rows'
import { getRecordReader } from './api'
import type { MoneyReference, PartyKind } from './partyKind'
import { changingBalances } from './staleMarks'
import type { MoneyCorrection, MoneyRequest, StoredMoney, WireRecord } from './types'

async function saveMoney(path: string, request: MoneyRequest, ticket: SaveTicket) {
  accepted(await diraServices.post<Envelope<unknown>>(path, request, { ticket }))
}

export const bookMoney = (kind: PartyKind, request: MoneyRequest, ticket: SaveTicket) =>
  changingBalances(saveMoney(kind.paths.book, request, ticket))

/** The money may now be another party's: `reference` names her before anybody reads it again. */
export function correctMoney(
  kind: PartyKind,
  reference: MoneyReference,
  correction: MoneyCorrection,
  ticket: SaveTicket,
) {
  async function save() {
    await saveMoney(kind.paths.correct, correction, ticket)
    reference.oppositeSideId = correction.oppositeSideId
  }
  return changingBalances(save())
}

const NOT_READ = '获取数据出错！'

/** A stored payment as it was sent, with the orders that it settles. */
export async function getWithOrders(
  kind: PartyKind,
  reference: MoneyReference,
): Promise<StoredMoney> {
  const settling = await kind.openOrders?.settledBy(reference)
  if (settling) return settling
  const reply = await diraServices.post<Envelope<WireRecord>>(kind.paths.record, reference)
  // Whatever the back end gives as the reason, the user is told the same.
  const record = accepted({ ...reply, content: undefined }, NOT_READ)
  if (!record) throw new RequestError('badReply', { message: NOT_READ })
  return { record, orders: [] }
}

export async function getStoredMoney(kind: PartyKind, reference: MoneyReference) {
  const { businessSn, oppositeSideId } = reference
  const [{ record, orders }, pictures, toRecord] = await Promise.all([
    getWithOrders(kind, { oppositeSideId, businessSn }),
    unlessFailed(
      diraServices
        .post<{ rows: AttachedRow[] }>(kind.paths.pictures, undefined, { params: { businessSn } })
        .then(unlessRefused),
    ),
    getRecordReader(),
  ])
  return {
    record: {
      ...toRecord(record),
      businessSn,
      oppositeSideId: record.oppositeSideId ?? oppositeSideId,
    },
    orders,
    /** Missing when they could not be read. */
    pictures: pictures?.rows?.map(toAttachedPicture),
  }
}
