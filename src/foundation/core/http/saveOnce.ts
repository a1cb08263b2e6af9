import { isRecord } from '../keyValueStore'
import { ServerConfig } from '../serverConfig'
import { withQuery } from './formBody'
import { sendRequest, UNAUTHORIZED } from './httpClient'
import { StatusCode, type Envelope, type SaveOutcome } from './replies'
import { isDropped, RequestError } from './requestError'

export interface SaveKeys {
  /** The key of an attempt whose outcome is not known, or not yet known to the user. */
  pendingKey: string | undefined
  /**
   * For a record that is kept on the device as it grows: the key that it was given at its start.
   * Every attempt goes under it, so no copy of the record can be booked a second time. When it is
   * closed, `keyAfter` gives the next.
   */
  ownKey?: string
}

/** Follows one thing that is being saved through all attempts, so that it is booked only once. */
export interface SaveTicket extends SaveKeys {
  /** What the open attempt has sent, and the time that it has told, if this page knows them. */
  contents?: string
  moment?: number
  /** The attempt has its key. Settles once the device keeps it, and tells whether it may leave. */
  confirmSend?(): Promise<boolean>
  /** The server cannot tell what became of that attempt: may it be sent again all the same? */
  confirmResend(): Promise<boolean>
  /** That attempt turned out to be booked, and its reply stands in for the one just asked for. */
  reportBookedEarlier(): Promise<void>
  /**
   * It was booked, but with other contents than those that are sent now: shall these go out too?
   * Without this, the earlier reply stands in for them as well.
   */
  confirmChanged?(): Promise<boolean>
}

const OUTCOME_PATH = '/admin/inner/save/outcome.ac'
const REQUEST_TIMEOUT = 408

export function newSaveKey(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16))
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
}

/**
 * An older snapshot of a record, or a second tab, may still hold a key that was closed. It comes to
 * the same next key as all other copies, and so to what was booked under that.
 */
function keyAfter(ownKey: string): string {
  const [first = '', number = '1'] = ownKey.split('-')
  return `${first}-${Number(number) + 1}`
}

/** Gateways answer in JSON too, and some call the HTTP status `statusCode`. None has a `content`. */
function isBackEndsOwn(body: unknown): boolean {
  if (!isRecord(body)) return false
  const { statusCode, resultCode, content } = body
  if (typeof statusCode !== 'number') return typeof resultCode === 'number'
  return statusCode < 200 || statusCode >= 600 || typeof content === 'string'
}

function isOutOfReach({ kind, status, body }: RequestError): boolean {
  return (
    kind !== 'failed' || ((status >= 500 || status === REQUEST_TIMEOUT) && !isBackEndsOwn(body))
  )
}

/** A server gives up a key that it reports as not booked, unless it is told to keep it open. */
async function askOutcome(key: string, keepOpen: boolean): Promise<SaveOutcome | undefined> {
  const query = { key, keepOpen: keepOpen || undefined }
  const reply = await sendRequest<Envelope<SaveOutcome | undefined>>({
    method: 'POST',
    address: withQuery(ServerConfig.currentServer + OUTCOME_PATH, query),
    timeout: ServerConfig.httpTimeout,
  })
  return (reply.statusCode === StatusCode.success && reply.object) || undefined
}

/**
 * Asks whether the ticket's record has been booked. An attempt that was not is closed for good, so
 * the user may be told so and can start over. One that was stays open until the caller has told her
 * and clears `pendingKey`, or a reload would lose it. Gives nothing when the server cannot tell;
 * fails when an attempt is open and it cannot be reached.
 */
export async function settleTicket(ticket: SaveKeys): Promise<SaveOutcome | undefined> {
  const { pendingKey, ownKey } = ticket
  const key = pendingKey ?? ownKey
  if (!key) return { booked: false }
  try {
    const outcome = await askOutcome(key, !pendingKey)
    if (!outcome || outcome.booked) return outcome
    if (ownKey && (pendingKey || outcome.closed)) ticket.ownKey = keyAfter(ownKey)
    ticket.pendingKey = undefined
    return outcome
  } catch (error) {
    if (!(error instanceof RequestError) || isDropped(error)) throw error
    if (pendingKey && isOutOfReach(error)) throw new RequestError('unknownOutcome')
    // It is asked again once she has signed in anew.
    if (pendingKey && error.status === UNAUTHORIZED) throw error
    return undefined
  }
}

/**
 * The time at which a save says that it is made. While its outcome is open it says the same again, so
 * that only what the user has changed tells it from the first.
 */
export const momentOf = (ticket: SaveTicket): number =>
  (ticket.moment = (ticket.pendingKey && ticket.moment) || Date.now())

/** A record that was read again since tells by these that it was saved. */
const withoutVersions = (sent: string) =>
  sent.replace(/(optimisticLockVersion|[uU]pdateTime)(%\w\w|\W)*\d+/g, '')

async function openAttempt(ticket: SaveTicket): Promise<string> {
  if (ticket.pendingKey) {
    if (await ticket.confirmResend()) return ticket.pendingKey
  } else {
    const saveKey = (ticket.pendingKey = ticket.ownKey ?? newSaveKey())
    if ((await ticket.confirmSend?.()) ?? true) return saveKey
    ticket.pendingKey = undefined
  }
  throw new RequestError('dropped')
}

export async function saveOnce<Reply>(
  ticket: SaveTicket,
  send: (saveKey: string) => Promise<Reply>,
  sent = '',
): Promise<Reply> {
  const contents = withoutVersions(sent)
  function closeWith(reply: unknown) {
    ticket.pendingKey = undefined
    return reply as Reply
  }

  const earlier = ticket.pendingKey ? await settleTicket(ticket) : undefined
  if (earlier?.booked) {
    if (!ticket.confirmChanged || ticket.contents === contents) {
      await ticket.reportBookedEarlier()
      return closeWith(earlier.reply)
    }
    if (!(await ticket.confirmChanged())) throw new RequestError('dropped')
    ticket.pendingKey = undefined
  }

  const saveKey = await openAttempt(ticket)
  ticket.contents = contents
  try {
    const reply = await send(saveKey)
    if (isBackEndsOwn(reply)) return closeWith(reply)
  } catch (error) {
    if (!(error instanceof RequestError) || isDropped(error)) throw error
    if (isBackEndsOwn(error.body)) {
      ticket.pendingKey = undefined
      throw error
    }
  }

  const outcome = await settleTicket(ticket)
  if (outcome?.booked) return closeWith(outcome.reply)
  throw outcome
    ? new RequestError('noReply', { message: '网络不稳定，这次没有成功，请重试' })
    : new RequestError('unknownOutcome', {
        message: '无法确认是否已成功，请先查看记录，再决定是否重新提交',
      })
}
