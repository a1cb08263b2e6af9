import { ServerConfig } from '../serverConfig'
import { withQuery } from './formBody'
import { sendRequest } from './httpClient'
import { StatusCode, type Envelope, type SaveOutcome } from './replies'
import { RequestError } from './requestError'

/** Follows one thing that is being saved through all attempts, so that it is booked only once. */
export interface SaveTicket {
  /** The key of an attempt whose outcome is not known. */
  pendingKey: string | undefined
  /** The server cannot tell what became of that attempt: may it be sent again all the same? */
  confirmResend(): Promise<boolean>
  /** That attempt turned out to be booked, and its reply stands in for the one just asked for. */
  reportBookedEarlier(): Promise<void>
}

const OUTCOME_PATH = '/admin/inner/save/outcome.ac'

function newSaveKey(): string {
  const bytes = crypto.getRandomValues(new Uint8Array(16))
  return Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('')
}

const isDropped = (error: unknown) => error instanceof RequestError && error.kind === 'dropped'

/** A gateway's 5xx says nothing about the back end behind it; the back end's own has an envelope. */
function leavesOutcomeOpen(error: unknown): boolean {
  if (!(error instanceof RequestError)) return false
  if (error.kind === 'failed') return error.status >= 500 && error.statusCode === undefined
  return error.kind === 'noReply' || error.kind === 'badReply'
}

/**
 * Asks what became of the ticket's open attempt, and closes it if the server knows.
 * Gives nothing when the server does not know save keys; fails when it cannot be reached.
 */
export async function settleTicket(ticket: SaveTicket): Promise<SaveOutcome | undefined> {
  if (!ticket.pendingKey) return { booked: false }
  try {
    const reply = await sendRequest<Envelope<SaveOutcome>>({
      method: 'POST',
      address: withQuery(ServerConfig.currentServer + OUTCOME_PATH, { key: ticket.pendingKey }),
      timeout: ServerConfig.httpTimeout,
    })
    if (reply.statusCode !== StatusCode.success) return undefined
    ticket.pendingKey = undefined
    return reply.object
  } catch (error) {
    if (isDropped(error)) throw error
    if (leavesOutcomeOpen(error)) throw new RequestError('unknownOutcome')
    return undefined
  }
}

export async function saveOnce<Reply>(
  ticket: SaveTicket,
  send: (saveKey: string) => Promise<Reply>,
): Promise<Reply> {
  const earlier = await settleTicket(ticket)
  if (earlier?.booked) {
    await ticket.reportBookedEarlier()
    return earlier.reply as Reply
  }
  if (!earlier && !(await ticket.confirmResend())) throw new RequestError('dropped')

  const saveKey = ticket.pendingKey ?? newSaveKey()
  ticket.pendingKey = saveKey
  try {
    const reply = await send(saveKey)
    ticket.pendingKey = undefined
    return reply
  } catch (error) {
    if (isDropped(error)) throw error
    if (!leavesOutcomeOpen(error)) {
      ticket.pendingKey = undefined
      throw error
    }
  }

  const outcome = await settleTicket(ticket)
  if (outcome?.booked) return outcome.reply as Reply
  throw outcome
    ? new RequestError('noReply', { message: '网络不稳定，这次没有保存成功，请重试' })
    : new RequestError('unknownOutcome', {
        message: '无法确认是否已保存，请先查看记录，再决定是否重新提交',
      })
}
