/*
 * Reads, creates and updates the shop's customer service record on the cloud server, with the same
 * quiet option on each request.
 */
import { diraServices, type Envelope } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import type { ImUserRecord } from '../settingsTypes'

const QUIET = { ignoreError: true }
const pathOf = (action: string) => `${ServerConfig.cloudServer}/ths/openimv2/zel/tim/${action}.ac`

async function getTimList() {
  const reply = await diraServices.fullPathPostEncode<Envelope<ImUserRecord[]>>(
    pathOf('getTimList'),
    {},
    QUIET,
  )
  // Only the first record counts. An empty or absent list gives `undefined`, on which `getImUser`
  // creates a record and reads once more.
  return reply.object?.[0]
}

/** A shop without a record gets one. It is tried once. */
export async function getImUser(): Promise<ImUserRecord | undefined> {
  const known = await getTimList()
  if (known) return known
  await diraServices.fullPathHttpPost(pathOf('createTimUser'), {}, QUIET)
  return getTimList()
}

export const updateTimUser = (record: ImUserRecord) =>
  diraServices.fullPathHttpPost<Envelope<ImUserRecord>>(pathOf('updateTimUser'), record, QUIET)
