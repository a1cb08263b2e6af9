import { Hono, type Context } from 'hono'
import { HTTPException } from 'hono/http-exception'
import { areas } from './areas'
import {
  openEndpoint,
  type Endpoint,
  type ServerCall,
  shopNamed,
  type ShopName,
  type Shops,
} from './frame/area'
import { isRefusedByTables, type Database } from './frame/database'
import { Input } from './frame/input'
import { mountOutside } from './frame/outside'
import { Refusal, refuse } from './frame/replies'
import { bookOnce } from './frame/saveKeys'
import { shopOfSession, shopOfSignIn } from './session/directory'
import { hasSession, userOfSession } from './session/sessions'
import { SIGN_IN_PATH } from './session/signIn'
import { foundShop } from './shops'

/** The app derives its sibling services from "/zel" by replacing it or cutting it out. */
const CONTEXT_PATHS = ['/zel', '/zmc', '/zes', '/cloud', '']
const EXPERIENCE_PREFIX = '/ex'

/** A web page can point its own name at this machine, and would then be of the same origin. */
const OWN_HOST = /^(127\.0\.0\.1|\[::1\]|(.+\.)?localhost)$/

/** Some paths end in a record's id. Their endpoint names it ":id", and reads it as a field. */
const ENDS_IN_ID = /\/(\d+)\.ac$/

/** One server holds many companies. Who signs in, and from then on her session, tells them apart. */
function shopOf(shops: Shops, input: Input, { req }: Context): ShopName {
  return req.path.endsWith(SIGN_IN_PATH)
    ? shopOfSignIn(shops, input.text('userName'), input.text('password'))
    : shopOfSession(shops, req.header('ZELSessionSID') ?? '')
}

function catchUp(db: Database): void {
  db.transaction(() => areas.forEach((area) => area.catchUp?.(db)))
}

async function answer(context: Context, endpoint: Endpoint, shops: Shops, isExperience: boolean) {
  const { req } = context
  const startedAt = performance.now()
  const { origin, searchParams } = new URL(req.url)
  const [, id] = ENDS_IN_ID.exec(req.path) ?? []
  if (id) searchParams.set('id', id)
  const input = new Input(searchParams, req.header('content-type') ?? '', await req.text())
  const shop = isExperience ? 'experience' : shopOf(shops, input, context)
  const db = shopNamed(shops, shop)
  catchUp(db)
  const session = req.header('ZELSessionSID') ?? ''
  const call: ServerCall = {
    db,
    input,
    origin,
    shop,
    shops,
    session,
    headers: new Headers(),
    found: (founding) => foundShop(shops, founding),
  }
  const signedIn = () => userOfSession(db, session)

  const saveKey = searchParams.get('saveKey')
  const handle = () => endpoint.answer(call, signedIn)
  db.grown.clear()
  const answered = db.inSession(session, () =>
    db.transaction(() => (saveKey ? bookOnce(db, saveKey, signedIn().id, handle) : handle())),
  )
  // The journeys read it, to find out which requests would do something twice if they were repeated.
  const grown = `tables;desc="${[...db.grown].join(' ')}"`
  const reply = await answered
  if (reply instanceof Response) return reply

  call.headers.set('Cache-Control', 'no-store')
  call.headers.set(
    'Server-Timing',
    `app;dur=${(performance.now() - startedAt).toFixed(1)}, ${grown}`,
  )
  return Response.json(reply, { headers: call.headers })
}

function answerFailure(error: Error): Response {
  if (error instanceof Refusal) {
    const { statusCode, message: content, object, status } = error
    return Response.json({ statusCode, content, object }, { status })
  }
  if (error instanceof HTTPException) return error.getResponse()
  console.error(error)
  if (isRefusedByTables(error)) {
    return Response.json({ statusCode: 0, content: '请求内容有误' }, { status: 400 })
  }
  return Response.json({ statusCode: 0, content: '服务器出错了，请稍后重试' }, { status: 500 })
}

/** No part of the cloud: only what replaces the camera in a browser asks for it. */
const sampleCodes = openEndpoint('/sampleCodes', (call) =>
  areas.flatMap((area) => area.sampleCodes?.(call) ?? []),
)

/** The company's cloud as far as the app uses it. */
export function createStandIn(shops: Shops): Hono {
  const app = new Hono().onError(answerFailure)
  app.use(({ req }, next) =>
    OWN_HOST.test(new URL(req.url).hostname)
      ? next()
      : refuse('只接受本机地址的请求', { status: 403 }),
  )

  const endpoints = new Map<string, Endpoint>()
  for (const endpoint of [sampleCodes, ...areas.flatMap((area) => area.endpoints ?? [])]) {
    if (endpoints.has(endpoint.path)) throw new Error(`Two areas answer ${endpoint.path}`)
    endpoints.set(endpoint.path, endpoint)
  }

  app.on(['GET', 'POST', 'PUT', 'DELETE'], '*', (context, next) => {
    const hasPrefix = context.req.path.startsWith(`${EXPERIENCE_PREFIX}/`)
    const path = context.req.path.slice(hasPrefix ? EXPERIENCE_PREFIX.length : 0)
    const contextPath = CONTEXT_PATHS.find((start) => path.startsWith(`${start}/`)) ?? ''
    const endpoint = endpoints.get(path.slice(contextPath.length).replace(ENDS_IN_ID, '/:id.ac'))
    if (!endpoint) return next()
    // One cloud server stands behind both back ends, and tells their users apart by the session.
    const session = context.req.header('ZELSessionSID')
    const isExperience =
      hasPrefix || (contextPath === '/cloud' && hasSession(shops.experience, session))
    return answer(context, endpoint, shops, isExperience)
  })

  for (const area of areas) area.mount?.(app, shops)
  mountOutside(
    app,
    shops,
    areas.flatMap((area) => area.outside ?? []),
    catchUp,
  )
  return app
}
