import { ServerConfig } from '../serverConfig'
import { type FormFields, getArrayParam, getFormParam, withQuery } from './formBody'
import { sendRequest, type HttpRequest } from './httpClient'
import { lruCache, readThroughCache } from './replyCache'
import { isRequestFailure, type RequestError } from './requestError'
import { logError, logSuccess } from './requestLog'
import { saveOnce, type SaveTicket } from './saveOnce'
import type { Arrived } from './sent'

export interface RequestOptions extends Pick<
  HttpRequest,
  'headers' | 'responseType' | 'timeout' | 'withoutSession'
> {
  /** Query parameters. */
  params?: object
  /** The user is not told of a failure: the caller deals with it. */
  ignoreError?: boolean
  /** Makes the request a save that is booked once, whatever happens to its answer. */
  ticket?: SaveTicket
  /** For a save that also tells how things stand: what of it the user has entered. */
  entered?: object
}

type FailureListener = (error: RequestError, options: RequestOptions) => void
const failureListeners: FailureListener[] = []

/** Hears of every failed request before its caller does. */
export function onRequestFailure(listener: FailureListener): void {
  failureListeners.push(listener)
}

async function perform<Reply>(
  request: HttpRequest,
  options: RequestOptions = {},
): Promise<Arrived<Reply>> {
  const {
    params,
    headers,
    responseType,
    timeout = request.timeout,
    withoutSession,
    ticket,
    entered,
  } = options
  const address = withQuery(request.address, params)
  const send = (saveKey?: string) =>
    sendRequest<Arrived<Reply>>({
      ...request,
      address: withQuery(address, { saveKey }),
      headers: { ...request.headers, ...headers },
      responseType,
      timeout,
      withoutSession,
    })

  const contents = () => `${address} ${entered ? JSON.stringify(entered) : request.body}`
  const startedAt = Date.now()
  try {
    const reply = await (ticket ? saveOnce(ticket, send, contents()) : send())
    logSuccess(address, Date.now() - startedAt, reply)
    return reply
  } catch (error) {
    if (isRequestFailure(error)) {
      logError(address, Date.now() - startedAt, error)
      for (const listener of failureListeners) listener(error, options)
    }
    throw error
  }
}

function postText<Reply>(address: string, type: string, body?: string, options?: RequestOptions) {
  const headers = { 'Content-Type': `${type}; charset=UTF-8` }
  const timeout = ServerConfig.httpTimeout
  return perform<Reply>({ method: 'POST', address, body, headers, timeout }, options)
}

const FORM = 'application/x-www-form-urlencoded'
const onCurrentServer = (path: string) => ServerConfig.currentServer + path

function fullPathHttpPost<Reply>(
  address: string,
  body?: object | string,
  options?: RequestOptions,
) {
  if (body instanceof FormData) return perform<Reply>({ method: 'POST', address, body }, options)
  const text = typeof body === 'object' ? JSON.stringify(body) : body
  return postText<Reply>(address, 'application/json', text, options)
}

function fullPathPostEncode<Reply>(
  address: string,
  form: FormFields = {},
  options?: RequestOptions,
) {
  return postText<Reply>(address, FORM, getFormParam(form), options)
}

function fullPathHttpGet<Reply>(address: string, options?: RequestOptions) {
  return perform<Reply>({ method: 'GET', address, timeout: ServerConfig.httpTimeout }, options)
}

function cachedGet<Reply>(address: string, options?: RequestOptions) {
  return readThroughCache(withQuery(address, options?.params), () =>
    fullPathHttpGet<Reply>(address, options),
  )
}

/**
 * The one door to the back end. Each operation gives the reply's body or throws a `RequestError`.
 * A reply that says no is still a reply here: `accepted` turns it into a failure.
 */
export const diraServices = {
  post: <Reply>(path: string, body?: object | string, options?: RequestOptions) =>
    fullPathHttpPost<Reply>(onCurrentServer(path), body, options),
  postEncode: <Reply>(path: string, form?: FormFields, options?: RequestOptions) =>
    fullPathPostEncode<Reply>(onCurrentServer(path), form, options),
  postArrParamEncode: <Reply>(path: string, form: FormFields, options?: RequestOptions) =>
    postText<Reply>(onCurrentServer(path), FORM, getArrayParam(form), options),
  get: <Reply>(path: string, options?: RequestOptions) =>
    fullPathHttpGet<Reply>(onCurrentServer(path), options),
  delete: <Reply>(path: string, body: object, options?: RequestOptions) =>
    perform<Reply>(
      {
        method: 'DELETE',
        address: onCurrentServer(path),
        body: JSON.stringify(body),
        headers: { 'Content-Type': 'application/json; charset=UTF-8' },
        timeout: ServerConfig.httpTimeout,
      },
      options,
    ),
  fullPathHttpPost,
  fullPathPostEncode,
  fullPathHttpGet,
  fullPathHttpPut: <Reply>(address: string, options?: RequestOptions) =>
    perform<Reply>({ method: 'PUT', address, timeout: ServerConfig.httpTimeout }, options),
  /** For a reply that arrives piece by piece: `for await (const text of await …)`. */
  fullPathEventStream: async (address: string, body: object) =>
    (await import('./eventStream')).openEventStream(address, body),

  /** For the lists that many screens share. Whoever changes such a list removes its path. */
  httpCacheGet: {
    get: <Reply>(path: string, options?: RequestOptions) =>
      cachedGet<Reply>(onCurrentServer(path), options),
    fullPathGet: cachedGet,
    getByServer: <Reply>(server: string, path: string, options?: RequestOptions) =>
      cachedGet<Reply>(server + path, options),
    remove: (path: string) => lruCache.remove(onCurrentServer(path)),
    lruCache,
  },
}
