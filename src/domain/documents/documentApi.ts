import {
  accepted,
  diraServices,
  type Envelope,
  pageOf,
  type SaveTicket,
  StatusCode,
  unlessRefused,
  withoutEmptyFields,
} from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import type { DocumentKind } from './kinds'

export interface DocumentPage<Row> {
  rows: Row[]
  /** The number of pages. */
  total: number
  /** The number of documents on all pages, where the list tells it. */
  records?: number
}

/** A condition that is not chosen is left out. The rows are as they arrive. */
export async function getDocumentPage<Row>(
  kind: DocumentKind,
  query: object,
): Promise<DocumentPage<Sent<Row>>> {
  const reply = await diraServices.postEncode<Envelope & DocumentPage<Row>>(
    kind.paths.list,
    withoutEmptyFields(query),
  )
  return pageOf(reply.rows ? reply : unlessRefused(reply))
}

export function revokePathOf({ prefix, paths }: DocumentKind): string {
  if (!paths.revoke) throw new Error(`${prefix} has no way to be revoked`)
  return paths.revoke
}

/** Gives the time of the revoke. `more` goes into the address beside the number. */
export async function revokeDocument(
  kind: DocumentKind,
  ordersSn: string,
  ticket: SaveTicket,
  more?: object,
): Promise<number | undefined> {
  const reply = await diraServices.post<Envelope<{ updateTime: number }>>(
    revokePathOf(kind),
    undefined,
    { params: { [kind.numberKey]: ordersSn, ...more }, ticket },
  )
  return accepted(reply)?.updateTime ?? undefined
}

/** Stores all goods of a document in or out. Gives what went wrong beside that, if anything. */
export async function storeAtOnce(path: string, params: object, ticket: SaveTicket) {
  const reply = await diraServices.post<Envelope>(path, undefined, { params, ticket })
  if (reply.statusCode === StatusCode.savedWithoutNotice) return reply.content ?? undefined
  accepted(reply)
  return undefined
}
