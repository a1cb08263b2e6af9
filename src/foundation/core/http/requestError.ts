import { isRecord } from '../keyValueStore'
import { StatusCode, type Envelope } from './replies'
import { filled, type NoList } from './sent'

type FailureKind =
  /** The back end understood and said no. */
  | 'refused'
  /** The reply's status lies outside 200-299. */
  | 'failed'
  /** Something answered, but not the back end: a proxy's page, half a document. */
  | 'badReply'
  /** No network, or the time ran out. */
  | 'noReply'
  /** The answer to a save was lost, and the back end could not be asked what became of it. */
  | 'unknownOutcome'
  /** Nobody waits for it any more, as after a sign-out. It is never shown. */
  | 'dropped'

const MESSAGES: Record<FailureKind, string> = {
  refused: '操作失败，请重试',
  failed: '服务器暂时无法处理，请稍后重试',
  badReply: '收到的数据异常，请检查网络（是否需要登录 Wi-Fi）后重试',
  noReply: '网络连接失败，请检查网络后重试',
  unknownOutcome: '网络中断，还不能确认是否已成功。恢复网络后请再点一次，会先核对，不会重复提交',
  dropped: '操作已取消',
}

/** The one way in which a request fails. Its message is written for the user. */
export class RequestError extends Error {
  override readonly name = 'RequestError'
  readonly kind: FailureKind
  /** The HTTP status; 0 when no reply came. */
  readonly status: number
  readonly statusCode?: number
  readonly body: unknown
  /** The user has been told. */
  reported: boolean

  constructor(
    kind: FailureKind,
    details: { status?: number; body?: unknown; message?: string } = {},
  ) {
    const { content, statusCode } = isRecord(details.body) ? details.body : ({} as Envelope)
    super((typeof content === 'string' && content) || details.message || MESSAGES[kind])
    this.kind = kind
    this.status = details.status ?? 0
    this.statusCode = typeof statusCode === 'number' ? statusCode : undefined
    this.body = details.body
    this.reported = kind === 'dropped'
  }
}

/** The payload of a reply that says yes. Any other is thrown, with `fallback` if it gives no reason. */
export function accepted<Payload>(
  reply: Envelope<Payload>,
  fallback?: string,
): Payload | null | undefined {
  if (reply.statusCode === StatusCode.success) return reply.object
  throw new RequestError('refused', { status: 200, body: reply, message: fallback })
}

/** The same of what can be done without: a reply that says no, or none at all, gives nothing. */
export const ifAccepted = <Payload>(reply?: Envelope<Payload>) =>
  reply?.statusCode === StatusCode.success ? (reply.object ?? undefined) : undefined

/** For a read that is judged by its `object`: a status code counts only where that lacks. */
export const objectOf = <Payload>(reply: Envelope<Payload>) => reply.object ?? accepted(reply)

/**
 * For a reply that has no envelope as a rule, such as a page of a list. Some come in one all the same:
 * what stands in `object` is then read as if it stood beside it. A null code does not say no.
 */
export function unlessRefused<Reply extends object>(reply: Reply, fallback?: string): Reply {
  const { statusCode, object }: Envelope<unknown> = reply
  if (statusCode != null && statusCode !== StatusCode.success)
    throw new RequestError('refused', { status: 200, body: reply, message: fallback })
  return isRecord(object) ? (filled<object>(object, reply) as Reply) : reply
}

const ENVELOPE = ['statusCode', 'content', 'object']

/**
 * For figures that stand in the reply itself: a `statusCode` beside them says nothing about them, and
 * only a reply that brings none says no by it.
 */
export function figuresOf<Reply extends object>(reply: Reply): Reply {
  const bringsAny = Object.entries(reply).some(
    ([name, value]) => value != null && !ENVELOPE.includes(name),
  )
  return bringsAny ? reply : unlessRefused(reply)
}

/** The rows of a reply that is a bare list, or holds one as its `object`. */
export function listOf<Row>(reply: Row[] | NoList): Row[] {
  if (Array.isArray(reply)) return reply
  const { object }: Envelope<unknown> = unlessRefused(reply)
  return Array.isArray(object) ? object : []
}

export function hasStatusCode(error: unknown, statusCode: number): error is RequestError {
  return error instanceof RequestError && error.statusCode === statusCode
}

/** The back end has said no, so nothing was changed. After any other failure that is not known. */
export const isRefused = (error: unknown): error is RequestError =>
  error instanceof RequestError && error.kind === 'refused'

export const isDropped = (error: unknown) =>
  error instanceof RequestError && error.kind === 'dropped'

/** A request has failed while somebody still waits for it. */
export function isRequestFailure(error: unknown): error is RequestError {
  return error instanceof RequestError && !isDropped(error)
}

/** For a request whose failure changes nothing for the user. It gives nothing in that case. */
export async function unlessFailed<Reply>(request: Promise<Reply>): Promise<Reply | undefined> {
  try {
    return await request
  } catch (error) {
    if (error instanceof RequestError) return undefined
    throw error
  }
}

/** For a record that may be gone, or kept from this user: where the back end says no, it gives nothing. */
export async function ifFound<Reply>(request: Promise<Reply>): Promise<Reply | undefined> {
  try {
    return await request
  } catch (error) {
    if (isRefused(error)) return undefined
    throw error
  }
}

/** For a list that not everybody may see: who may not is offered nothing, and goes on. */
export const unlessForbidden = async <Row>(list: Promise<Row[]>): Promise<Row[]> =>
  (await ifFound(list)) ?? []

/** For `catch`: a failed request is told in the caller's own words. */
export const failingWith =
  (message: string) =>
  (error: unknown): never => {
    throw isRequestFailure(error) ? new RequestError(error.kind, { message }) : error
  }
