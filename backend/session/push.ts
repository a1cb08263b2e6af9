import { randomUUID } from 'node:crypto'
import { FEED_PATH } from '@/foundation/browserPlugins/messaging/types'
import type { PushNotification } from '@/foundation/plugins/types'
import { endpoint, type Area } from '../frame/area'
import type { Database } from '../frame/database'
import { ok } from '../frame/replies'

interface Subscriber {
  db: Database
  userId: number
}

interface Browser extends Subscriber {
  write(text: string): void
}

const TICKET_LIFE_MS = 60_000

/** Each opens one stream, once. */
const tickets = new Map<string, Subscriber>()
const browsers = new Set<Browser>()

/** The browsers that are signed in to this shop now, or only those of one member. */
export function browsersOf(db: Database, userId?: number): Browser[] {
  const isSignedIn = (id: number) => db.get('SELECT 1 FROM session WHERE userId = ?', id)
  return [...browsers].filter(
    (one) => one.db === db && one.userId === (userId ?? one.userId) && isSignedIn(one.userId),
  )
}

/** Answers how many browsers it has reached. Nothing is kept for those that come later. */
export function feed(db: Database, kind: 'push' | 'chat', data: object, userId?: number): number {
  const reached = browsersOf(db, userId)
  for (const browser of reached) browser.write(`event: ${kind}\ndata: ${JSON.stringify(data)}\n\n`)
  return reached.length
}

interface Push {
  title?: string
  alert?: string
  /** The state that a tap opens, with its parameters. */
  path?: string
  param?: string | object
  voiceBroadcast?: 'true'
  /** For a push that the app handles without a notice. */
  event?: string
  parameter?: object
}

/** Sends a push as Android gets it: to one member, or to everybody in the shop. */
export function sendPush(db: Database, { title, alert, ...extras }: Push, userId?: number): number {
  const notification: PushNotification = { messageId: randomUUID(), title, alert, extras }
  return feed(db, 'push', notification, userId)
}

function openStream(subscriber: Subscriber, connection: AbortSignal): Response {
  const stream = new ReadableStream<Uint8Array>({
    start(controller) {
      const browser = {
        ...subscriber,
        write: (text: string) => controller.enqueue(Buffer.from(text)),
      }
      browsers.add(browser)
      // A stream that the browser gives up before it flows is never cancelled.
      connection.addEventListener('abort', () => browsers.delete(browser))
      browser.write(': open\n\n')
    },
  })
  const headers = { 'Content-Type': 'text/event-stream', 'Cache-Control': 'no-store' }
  return new Response(stream, { headers })
}

/** The push service, and the cloud's side of it. */
export const pushArea: Area = {
  endpoints: [
    endpoint('/device/registerDevice.ac', () => ok()),
    endpoint('/admin/pubuser/getJpushUserTags.ac', ({ db }) =>
      ok({ tags: [`zel_cid_${db.value<number>('SELECT id FROM company')}`] }),
    ),
    endpoint(`${FEED_PATH}/subscribe`, ({ db, user, origin }) => {
      const ticket = randomUUID()
      tickets.set(ticket, { db, userId: user.id })
      setTimeout(() => tickets.delete(ticket), TICKET_LIFE_MS).unref()
      return ok(`${origin}${FEED_PATH}/stream?ticket=${ticket}`)
    }),
  ],
  mount(app) {
    app.get(`${FEED_PATH}/stream`, ({ req }) => {
      const ticket = req.query('ticket') ?? ''
      const subscriber = tickets.get(ticket)
      tickets.delete(ticket)
      // This status tells the browser not to try the address again.
      return subscriber
        ? openStream(subscriber, req.raw.signal)
        : new Response(null, { status: 204 })
    })
  },
}
