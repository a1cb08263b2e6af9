import { onSessionEnd } from '../appContext'
import { domainConfig, type ServerBases } from '../domains'
import { ServerConfig } from '../serverConfig'
import { parseJson } from '../text/texts'
import { sleep } from '../time/clock'
import { RequestError } from './requestError'
import { withIdsInOneForm } from './sent'

export interface HttpRequest {
  method: 'GET' | 'POST' | 'PUT' | 'DELETE'
  address: string
  body?: string | FormData
  headers?: Record<string, string>
  /** JSON, unless told otherwise. */
  responseType?: 'arraybuffer' | 'blob' | 'text'
  /** Milliseconds. */
  timeout?: number
  /** For a service of our own that is to learn nothing of the user. */
  withoutSession?: boolean
}

/** The names under which we send the session, with the names under which a reply may bring it. */
const SESSION_HEADERS = {
  ZELSessionSID: ['zelsessionsid'],
  zelALogin: ['zelalogin'],
  'tz-cid': ['tz_cid', 'tz-cid'],
  'tz-sys': ['tz_sys', 'tz-sys'],
  'tz-uid': ['tz_uid', 'tz-uid'],
  zelLoginId: ['zelloginid'],
  loginDeviceInfo: ['logindeviceinfo'],
}

function originOf(address: string): string | undefined {
  try {
    const { protocol, origin } = new URL(address)
    return /^https?:$/.test(protocol) ? origin : undefined
  } catch {
    return undefined
  }
}

/** Whether the address lies on one of our own servers, the only ones that may see the session. */
export function isOwnServer(address: string): boolean {
  const origin = originOf(address)
  const servers = [
    ...(Object.keys(domainConfig) as (keyof ServerBases)[]),
    'currentServer',
  ] as const
  return origin !== undefined && servers.some((key) => originOf(ServerConfig[key]) === origin)
}

export function headersFor({
  address,
  headers,
  withoutSession,
}: HttpRequest): Record<string, string> {
  const page = location.href
  return {
    'tz-referer': 'appVQJson',
    'tz-appversion': ServerConfig.innerAppVersion,
    ...headers,
    ...(address.includes('.ac') && { 'tz-origin': page.slice(Math.max(0, page.indexOf('www'))) }),
    ...(!withoutSession && isOwnServer(address) && ServerConfig.headerConfig),
  }
}

function keepSessionHeaders(headers: Headers): void {
  for (const [keptAs, names] of Object.entries(SESSION_HEADERS)) {
    const value = names.map((name) => headers.get(name)).find((found) => found !== null)
    if (value !== undefined) ServerConfig.headerConfig[keptAs] = value
  }
}

/** `null` is the cloud's word for "nothing to tell": a record without a member. */
const readJson = (text: string) => {
  const body = parseJson(withIdsInOneForm(text))
  return body === null ? {} : body
}

async function readBody(response: Response, type: HttpRequest['responseType']): Promise<unknown> {
  if (!response.ok || !type) return readJson(await response.text())
  if (type === 'text') return response.text()
  return type === 'blob' ? response.blob() : response.arrayBuffer()
}

/** The reply with its whole body, or nothing when the connection failed or the time ran out. */
function exchange(request: HttpRequest) {
  const { method, address, body, responseType, timeout } = request
  const connection = new AbortController()
  return new Promise<{ response: Response; body: unknown } | undefined>((resolve) => {
    const giveUp = () => {
      resolve(undefined)
      connection.abort()
    }
    const timer = timeout ? setTimeout(giveUp, timeout) : undefined
    const headers = headersFor(request)
    fetch(address, { method, body, headers, credentials: 'omit', signal: connection.signal })
      .then(async (response) => resolve({ response, body: await readBody(response, responseType) }))
      .catch(giveUp)
      .then(() => clearTimeout(timer))
  })
}

let sessionNumber = 0
onSessionEnd(() => sessionNumber++)

/** Answers a check that throws once the session of this moment has ended. */
export function watchSession(): () => void {
  const askedIn = sessionNumber
  return () => {
    if (askedIn !== sessionNumber) throw new RequestError('dropped')
  }
}

/** A pause in work that then asks again. The work ends with its session, and never goes on in the next. */
export async function pauseInSession(ms: number): Promise<void> {
  const checkSession = watchSession()
  await sleep(ms)
  checkSession()
}

export const UNAUTHORIZED = 401

let hearOfEnd: ((error: RequestError) => void) | undefined

/** Hears of each reply by which the back end has ended the session, whoever asked. */
export function onSessionRefused(listener: (error: RequestError) => void): void {
  hearOfEnd = listener
}

/** Only the company's back end knows. A service beside it may refuse a user for reasons of its own. */
const refusesSession = (address: string, { status }: Response) =>
  status === UNAUTHORIZED && address.startsWith(`${ServerConfig.currentServer}/`)

/** Sends one request with the session and gives its decoded body. It neither logs nor tells. */
export async function sendRequest<Body>(request: HttpRequest): Promise<Body> {
  const checkSession = watchSession()
  const reply = await exchange(request)
  checkSession()
  if (!reply) throw new RequestError('noReply')

  const { response, body } = reply
  if (!response.ok) {
    const error = new RequestError('failed', { status: response.status, body })
    if (refusesSession(request.address, response)) hearOfEnd?.(error)
    throw error
  }
  if (body === undefined) throw new RequestError('badReply', { status: response.status })
  if (isOwnServer(request.address)) keepSessionHeaders(response.headers)
  return body as Body
}
