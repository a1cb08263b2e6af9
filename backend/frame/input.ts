import { refuse } from './replies'
import { checkShape, refuseMember, type Shape } from './shapes'

const unreadable = () => refuse('请求内容无法识别', { status: 400 })

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return unreadable()
  }
}

/** What a request brought. Its fields are read alike from the query, a form or a JSON record. */
export class Input {
  readonly #fields: URLSearchParams
  readonly #json: unknown

  constructor(query: URLSearchParams, contentType: string, body: string) {
    const isForm = contentType.includes('urlencoded')
    this.#fields = new URLSearchParams([...query, ...new URLSearchParams(isForm ? body : '')])
    this.#json = isForm || body === '' ? undefined : parseJson(body)
  }

  /** All values of a field: a JSON list, or a repeated `name` or `name[]`. */
  list(name: string): string[] {
    const inJson: unknown = Object(this.#json)[name]
    const values = [inJson, this.#fields.getAll(name), this.#fields.getAll(`${name}[]`)].flat()
    const given = values.filter((value) => value != null && value !== '')
    checkShape(given, ['value'], name)
    return given.map(String)
  }

  /** Whether the field came at all, if only empty. */
  has(name: string): boolean {
    return this.#fields.has(name) || name in Object(this.#json)
  }

  /** The field's text; empty when it is absent. */
  text(name: string): string {
    return this.list(name)[0] ?? ''
  }

  number(name: string): number | undefined {
    const text = this.text(name)
    if (text === '') return undefined
    return Number.isFinite(Number(text)) ? Number(text) : refuseMember(name)
  }

  requiredNumber(name: string): number {
    return this.number(name) ?? refuse(`缺少参数 ${name}`)
  }

  flag(name: string): boolean {
    return ['1', 'true'].includes(this.text(name))
  }

  #checked(shape: unknown, field?: string): unknown {
    const sent = field ? parseJson(this.text(field)) : this.#json
    checkShape(sent ?? refuse('请求内容为空', { status: 400 }), shape, field)
    return sent
  }

  /** The JSON body, or the JSON text in a field, refused when a member is not of its shape. */
  json<Sent>(shape: Shape<Sent>, field?: string): Sent {
    return this.#checked(shape, field) as Sent
  }

  /** The JSON body, also refused when it lacks one of these members. */
  jsonWith<Sent>(shape: Shape<Sent>, ...members: (keyof Sent)[]): Sent {
    const sent = this.json<Sent>(shape)
    return members.every((member) => sent[member] != null) ? sent : unreadable()
  }

  /** As `json`, for a list of that shape's items. */
  jsonList<Item>(shape: Shape<Item>, field?: string): Item[] {
    return this.#checked([shape], field) as Item[]
  }
}
