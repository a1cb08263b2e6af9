import { refuse } from './replies'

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
    return values.filter((value) => value != null && value !== '').map(String)
  }

  /** The field's text; empty when it is absent. */
  text(name: string): string {
    return this.list(name)[0] ?? ''
  }

  number(name: string): number | undefined {
    const text = this.text(name)
    if (text === '') return undefined
    return Number.isFinite(Number(text)) ? Number(text) : refuse(`参数 ${name} 不正确`)
  }

  requiredNumber(name: string): number {
    return this.number(name) ?? refuse(`缺少参数 ${name}`)
  }

  flag(name: string): boolean {
    return ['1', 'true'].includes(this.text(name))
  }

  /** The JSON body, or the JSON text in a field, taken to be the record that the app sends. */
  json<Sent>(field?: string): Sent {
    const sent = field ? parseJson(this.text(field)) : this.#json
    return (sent ?? refuse('请求内容为空', { status: 400 })) as Sent
  }

  /** The JSON body, refused when it lacks one of these members. */
  jsonWith<Sent>(...members: (keyof Sent)[]): Sent {
    const sent = this.json<Sent>()
    return members.every((member) => sent[member] != null) ? sent : unreadable()
  }

  /** As `json`, for a list. */
  jsonList<Item>(field?: string): Item[] {
    const sent = this.json<Item[]>(field)
    return Array.isArray(sent) && sent.every((item) => item !== null) ? sent : unreadable()
  }
}
