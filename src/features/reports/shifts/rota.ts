import { diraServices, RequestError, type SaveTicket } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import { isRecord } from '@/foundation/core/keyValueStore'
import { ServerConfig } from '@/foundation/core/serverConfig'

export interface RotaReply<Data> {
  statusCode: number
  content: string
  data: Data
}

export interface RotaPage<Row> {
  records: Row[]
  current: number
  pages: number
}

const INVALID = 400

/** Invalid input comes with a message for each field. They are shown one after the other. */
function refusalOf({ statusCode, content, data }: Sent<RotaReply<unknown>>): string | undefined {
  if (statusCode !== INVALID || !isRecord(data)) return content ?? undefined
  return Object.values(data).join('')
}

/** The service for shifts answers in a form of its own. */
export const sendToRota = <Data>(
  path: string,
  body: object | undefined,
  options: { params?: object; ticket?: SaveTicket } = {},
) =>
  diraServices.fullPathHttpPost<RotaReply<Data>>(
    `${ServerConfig.cloudServer}/rota-zel/${path}`,
    body,
    options,
  )

/** A reply that says no is thrown. */
export const askRota = async <Data>(...request: Parameters<typeof sendToRota>) =>
  acceptedByRota(await sendToRota<Data>(...request))

export function acceptedByRota<Data>(reply: {
  statusCode?: number | null
  content?: string | null
  data?: Data
}) {
  if (reply.statusCode === 1) {
    return { data: reply.data ?? undefined, content: reply.content ?? undefined }
  }
  const body = { statusCode: reply.statusCode, content: refusalOf(reply) }
  throw new RequestError('refused', { status: 200, body })
}

/** A page as the lists want it. */
export const rotaPage = <Row, Read>(
  page: { records?: Row[] | null; pages?: number | null } | null | undefined,
  read: (row: Row) => Read,
) => ({ rows: (page?.records ?? []).map(read), total: page?.pages ?? 0 })
