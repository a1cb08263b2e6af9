import { device } from '@/foundation/core/device'
import {
  diraServices,
  unlessFailed,
  sendRequest,
  StatusCode,
  withQuery,
  type Envelope,
} from '@/foundation/core/http'
import type { Arrived } from '@/foundation/core/http/sent'
import { isRecord } from '@/foundation/core/keyValueStore'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { SLOTS, type ActivitySite, type SentActivitySite, type SlotName } from './types'

/** These tills read home's slides through the reply cache. */
const cachesSlides = () =>
  /t1host|T2/.test(device.description) || ServerConfig.androidChannel === 'dOdi-Channel'

/** Nobody waits for a slot, and nobody is told when it fails. */
function ask<Payload>(path: string, query: object, isCached = false) {
  const address = withQuery(`${ServerConfig.cloudServer}/push/zel/${path}`, query)
  const reply = isCached
    ? diraServices.httpCacheGet.fullPathGet<Envelope<Payload>>(address, { ignoreError: true })
    : sendRequest<Arrived<Envelope<Payload>>>({ method: 'POST', address })
  return unlessFailed(reply)
}

/** A picture comes over the scheme of the cloud that names it. */
export function withScheme(address?: string | null): string {
  if (!address?.startsWith('//')) return address ?? ''
  return (ServerConfig.cloudServer.startsWith('http:') ? 'http:' : 'https:') + address
}

/** The items that the user has not read yet; nothing when the slot could not be asked. */
export async function getOptActivitySite(site: SlotName): Promise<ActivitySite[] | undefined> {
  const reply = await ask<SentActivitySite[] | null>(
    'optActivitySite/getOptActivitySite.ac',
    {
      site: SLOTS[site],
    },
    site === 'mainBanner' && cachesSlides(),
  )
  if (reply?.statusCode !== StatusCode.success) return undefined
  const items = Array.isArray(reply.object) ? reply.object.filter((item) => isRecord(item)) : []
  return items.map((item: SentActivitySite) => ({
    ...item,
    site,
    picture: withScheme(item.phoneUrl),
  }))
}

/** The cloud then stops serving the item to this user. */
export async function updateOptActivitySiteRead(site: SlotName, id?: number | null): Promise<void> {
  if (!id) return
  const query = { site: SLOTS[site], optActivitySiteId: id }
  await ask('optActivitySiteRead/updateOptActivitySiteRead.ac', query)
}
