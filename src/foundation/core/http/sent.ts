import type { HiddenNumber } from '../text/phoneNumbers'
import type { Envelope } from './replies'

/**
 * A record as it arrives: any member, however deep, may be missing or null, and a phone number is a
 * text that `phoneNumber` reads.
 */
export type Sent<Shape> = unknown extends Shape
  ? Shape
  : Shape extends readonly (infer Item)[]
    ? Sent<Item>[]
    : Shape extends Blob | ArrayBuffer
      ? Shape
      : Shape extends HiddenNumber
        ? never
        : Shape extends object
          ? { [Member in keyof Shape]?: Sent<Shape[Member]> | null }
          : Shape

/** What arrives where a bare list should: a refusal, or a record without a member. */
export type NoList = Omit<Envelope, 'object'>

/** The body of a reply. Its type promises nothing that the cloud may leave out. */
export type Arrived<Body> = Body extends readonly (infer Row)[] ? Sent<Row>[] | NoList : Sent<Body>

/** The members of a `filled` record that the reply did not tell at all, not even as empty. */
const madeUp = new WeakMap<object, string[]>()

const DECIMAL = /^-?(0|[1-9]\d{0,14})(\.\d+)?$/

/** Some clouds send figures as texts, such as "0.00". An id that no number can hold stays one. */
const inFormOf = (blank: unknown, value: unknown) =>
  typeof blank === 'number' && typeof value === 'string' && DECIMAL.test(value)
    ? Number(value)
    : value

/**
 * What was sent, with `blank` standing in for each member that is missing or null. Where that is a number,
 * a figure that came as text becomes one.
 */
export function filled<Shape extends object>(
  blank: Shape,
  sent?: Sent<NoInfer<Shape>> | null,
): Shape
export function filled(
  blank: Record<string, unknown>,
  sent?: Record<string, unknown> | null,
): object {
  const record = { ...blank }
  for (const name in sent) {
    // Written to, "__proto__" would give the record members that it does not have.
    if (sent[name] != null && name !== '__proto__') record[name] = inFormOf(blank[name], sent[name])
  }
  const missing = Object.keys(blank).filter((name) => sent?.[name] === undefined)
  if (missing.length > 0) madeUp.set(record, missing)
  return record
}

/**
 * For a `filled` record that was read again before a save: what this reply lacks has not become blank,
 * but is as it was `known`. It has to be the record itself, as a copy does not tell what was lacking.
 */
export function refilled<Shape extends object>(
  record: Shape,
  known: NoInfer<Partial<Shape>>,
): Shape {
  const missing = madeUp.get(record)
  if (!missing) return record
  const before = Object.entries(known).filter(
    ([name, value]) => value !== undefined && missing.includes(name),
  )
  return { ...record, ...Object.fromEntries(before) }
}

/**
 * Ids are compared everywhere, and the cloud sends one now as a number and now as text. Here each
 * gets one form: a number, unless it holds letters or more digits than a number can keep. A company's
 * is `cid`, a parent's `pid`, and a spec value's `vid`.
 */
const ID_AS_TEXT = /("[cpv]?id|\wId)"\s*:\s*"(0|-?[1-9]\d{0,14})"/g
const IDS_AS_TEXT = /("ids|\wIds)"\s*:\s*\[("(?:0|-?[1-9]\d{0,14})"(?:\s*,\s*)?)+\]/g

export const withIdsInOneForm = (json: string) =>
  json
    .replace(ID_AS_TEXT, '$1":$2')
    .replace(IDS_AS_TEXT, (list) => list.replace(/"(-?\d+)"/g, '$1'))
