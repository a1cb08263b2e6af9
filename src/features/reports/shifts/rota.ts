import { diraServices, RequestError, type SaveTicket } from '@/foundation/core/http'
import { isRecord } from '@/foundation/core/keyValueStore'
import { ServerConfig } from '@/foundation/core/serverConfig'

interface RotaReply<Data> {
  statusCode?: number
  content?: string | null
  data?: Data | null
}

interface SentPage<Row> {
  records?: Row[] | null
  current?: number | null
  pages?: number | null
}

const INVALID = 400

/** Invalid input comes with a message for each field. They are shown one after the other. */
function refusalOf({ statusCode, content, data }: RotaReply<unknown>): string | undefined {
  if (statusCode !== INVALID || !isRecord(data)) return content ?? undefined
  return Object.values(data).join('')
}

/** The service for shifts answers in a form of its own. A reply that says no is thrown. */
export async function askRota<Data>(
  path: string,
  body: object | undefined,
  { params, ticket }: { params?: object; ticket?: SaveTicket } = {},
): Promise<{ data?: Data; content?: string }> {
  const address = `${ServerConfig.cloudServer}/rota-zel/${path}`
  const reply = await diraServices.fullPathHttpPost<RotaReply<Data>>(address, body, {
    params,
    ticket,
  })
  return acceptedByRota(reply)
}

export function acceptedByRota<Data>(reply: RotaReply<Data>) {
  if (reply.statusCode === 1) {
    return { data: reply.data ?? undefined, content: reply.content ?? undefined }
  }
  const body = { statusCode: reply.statusCode, content: refusalOf(reply) }
  throw new RequestError('refused', { status: 200, body })
}

/** A page as the lists want it. */
export const rotaPage = <Row, Read>(page: SentPage<Row> | undefined, read: (row: Row) => Read) => ({
  rows: (page?.records ?? []).map(read),
  total: page?.pages ?? 0,
})

export type { SentPage }
