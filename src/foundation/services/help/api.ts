import { diraServices, unlessRefused, StatusCode, type Envelope } from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'

export interface Tutorial {
  id?: number
  title: string
  url: string
}

const toTutorials = (sent?: Sent<Tutorial>[] | null) =>
  (sent ?? []).map((tutorial) => filled<Tutorial>({ title: '', url: '' }, tutorial))

const PAGE_SIZE = 10

const ask = <Payload>(action: string, params: object) =>
  diraServices.fullPathHttpPost<Envelope<Payload | null>>(
    `${ServerConfig.mmsServer}/m/help/zel/${action}.ac`,
    undefined,
    { params, ignoreError: true },
  )

/** Those that concern a screen; nothing when the help server could not tell. */
export async function getTutorialsOf(relevantPages: string): Promise<Tutorial[] | undefined> {
  const reply = await ask<Tutorial[]>('getHelpByRelevantPages', { relevantPages }).catch(
    () => undefined,
  )
  const isAnswered = reply?.statusCode === StatusCode.success && Array.isArray(reply.object)
  return isAnswered ? toTutorials(reply.object) : undefined
}

export async function getAllTutorials(page: number) {
  const reply = await ask<{ result?: { items?: Tutorial[] | null; total?: number | null } | null }>(
    'getHelpList',
    { pageStart: (page - 1) * PAGE_SIZE, pageSize: PAGE_SIZE },
  )
  const { items, total } = unlessRefused(reply).object?.result ?? {}
  return { rows: toTutorials(items), total: Math.ceil((total ?? 0) / PAGE_SIZE) }
}
