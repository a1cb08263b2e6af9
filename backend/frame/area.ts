import type { Hono } from 'hono'
import type { html } from 'hono/html'
import type { Right } from '@/foundation/core/constants/rights'
import type { Database } from './database'
import type { Input } from './input'
import { refuse } from './replies'

/** The one store to which a member is held in each respect. Where none is named, she has them all. */
export interface Scope {
  view?: number
  edit?: number
  stock?: number
}

export interface User {
  id: number
  userName: string
  name: string
  scope: Scope
  can(right: Right): boolean
}

export interface OpenCall {
  db: Database
  input: Input
  /** The stand-in's own address, for links to its pictures and documents. */
  origin: string
  shop: ShopName
  /** The headers of the reply. */
  headers: Headers
}

/** For what reaches past one company. */
export interface ServerCall extends OpenCall {
  shops: Shops
  /** The `ZELSessionSID` that came with the request; empty when none did. */
  session: string
  /** Opens a company without samples, in a database of its own. */
  found(founding: Founding): void
}

export interface Call extends OpenCall {
  user: User
}

/** A record to send as JSON, or a file. A handler's work up to its first `await` is one transaction. */
type Reply = object | Response | Promise<Response>

export interface Endpoint {
  path: string
  answer(call: ServerCall, signedIn: () => User): Reply
}

/** Of several, one is enough. */
export function requireRight(user: User, ...rights: Right[]): void {
  if (!rights.some((right) => user.can(right))) refuse('权限不足，请联系贵公司负责人授权')
}

type Handler = (call: Call) => Reply

/** An action for signed-in users, by GET or POST; with rights, only for those who hold one of them. */
export function endpoint(
  path: string,
  ...rest: [Handler] | [rights: Right | Right[], Handler]
): Endpoint {
  const [rights, handle] = rest.length === 2 ? rest : [undefined, rest[0]]
  return {
    path,
    answer(call, signedIn) {
      const user = signedIn()
      if (rights) requireRight(user, ...[rights].flat())
      return handle({ ...call, user })
    },
  }
}

/** An action that needs no session. */
export function openEndpoint(path: string, handle: (call: OpenCall) => Reply): Endpoint {
  return { path, answer: handle }
}

/** An action from before sign-in, when the company is not known yet. */
export function serverEndpoint(path: string, handle: (call: ServerCall) => Reply): Endpoint {
  return { path, answer: handle }
}

/** Larger numbers of records than the small shop has, for measuring. */
export interface ShopSize {
  goods?: number
  orders?: number
  ledgerEntries?: number
}

/** What is known of a company on its first day. */
export interface Founding {
  company: { id: number; comName: string; createTime: number }
  owner: { id: number; userName: string; name: string; passwordHash?: string }
  certificate: { industryAttributeId: number; industryId: number; customizeIndustry?: string }
}

export interface SeedOptions extends ShopSize {
  shop: SampleShop
}

export type SampleShop = 'web' | 'experience' | 'retail' | 'warehouse'

export interface Shops {
  web: Database
  /** On the demonstration account's server. */
  experience: Database
  /** A second company on the server of `web`. It sells at a till. */
  retail: Database
  /** A third one. Its goods move by store-out and store-in documents, which rule out batches. */
  warehouse: Database
  /** Those that have registered, on the server of `web` too. */
  [registered: `company${number}`]: Database
}

export type ShopName = keyof Shops

export const shopNamed = (shops: Shops, shop: ShopName) => shops[shop] ?? refuse('公司不存在')

export const shopsIn = (shops: Shops) =>
  (Object.keys(shops) as ShopName[]).map((shop) => ({ shop, db: shopNamed(shops, shop) }))

/** Something to scan, for whoever tries the app in a browser and has no label at hand. */
export interface SampleCode {
  label: string
  code: string
}

/** Made by the `html` tag of `hono/html`, which escapes every value that is put into it. */
type Markup = ReturnType<typeof html>

export interface SectionView {
  db: Database
  origin: string
  /** A form that posts these fields to one of the section's actions. */
  form(action: string, button: string, fields?: Markup): Markup
}

/** Somebody whom the shop deals with, played by hand. */
export interface OutsideSection {
  /** Its anchor, and part of its forms' addresses. A later room adds to a section by its id. */
  id: string
  title: string
  render(view: SectionView): Markup
  /** Each is one transaction, and gives the sentence that tells what happened. It may `refuse`. */
  actions?: Record<string, (call: Omit<OpenCall, 'headers'> & { shops: Shops }) => string>
}

/** What a system reset can clear. The others need the first, as documents name them. */
export type ResetPart = 'businessRecord' | 'goods' | 'client' | 'supplier'

/** One area of the business. All its paths answer on the main and the cloud server of both shops. */
export interface Area {
  schema?: string
  /** The company settings with which a new shop starts. */
  settings?: Record<string, unknown>
  /** What every shop needs to work, also one that has just been registered: no samples. */
  furnish?(db: Database, founding: Founding): void
  /** The samples of a sample shop. It runs once, after the seeds of the areas listed before this one. */
  seed?(db: Database, options: SeedOptions): void
  endpoints?: Endpoint[]
  /** Does what has fallen due since the last request. It runs before each, so it must find out fast. */
  catchUp?(db: Database): void
  /** The tables that each choice of a system reset empties, in this order. Cascades need no name. */
  resets?: Partial<Record<ResetPart, string[]>>[]
  /** What the browser's code panel offers to tap. It is asked without a session. */
  sampleCodes?(call: OpenCall): SampleCode[]
  /** Its sections of the page on which those outside the shop are played. */
  outside?: OutsideSection[]
  /** For what is no action of a shop: documents, pictures, uploads. */
  mount?(app: Hono, shops: Shops): void
}

/** One for each room, in their order. Filled by `areas.ts`, for rooms that ask those above them. */
export const rooms: Area[] = []

/** One room's area from its parts. Their seeds run in this order. */
export function joinAreas(...parts: Area[]): Area {
  return {
    // What a room above the frame has added to `Area` comes from one part at most.
    ...Object.assign({}, ...parts),
    schema: parts.map((part) => part.schema ?? '').join('\n'),
    settings: Object.assign({}, ...parts.map((part) => part.settings)),
    furnish: (db, founding) => parts.forEach((part) => part.furnish?.(db, founding)),
    seed: (db, options) => parts.forEach((part) => part.seed?.(db, options)),
    endpoints: parts.flatMap((part) => part.endpoints ?? []),
    catchUp: (db) => parts.forEach((part) => part.catchUp?.(db)),
    resets: parts.flatMap((part) => part.resets ?? []),
    sampleCodes: (call) => parts.flatMap((part) => part.sampleCodes?.(call) ?? []),
    outside: parts.flatMap((part) => part.outside ?? []),
    mount: (app, shops) => parts.forEach((part) => part.mount?.(app, shops)),
  }
}
