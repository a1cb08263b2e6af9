function encodeForm(params: FormFields, withPositions: boolean): string {
  const form = new URLSearchParams()
  const isNested = (value: unknown): value is object =>
    typeof value === 'object' && value !== null && !(value instanceof Date)

  function add(name: string, value: unknown) {
    if (Array.isArray(value)) {
      value.forEach((element, position) =>
        add(`${name}[${withPositions && isNested(element) ? position : ''}]`, element),
      )
    } else if (isNested(value)) {
      for (const [key, member] of Object.entries(value)) add(`${name}[${key}]`, member)
    } else if (value !== undefined) {
      form.append(name, value instanceof Date ? value.toISOString() : String(value ?? ''))
    }
  }

  for (const [name, value] of Object.entries(params)) add(name, value)
  return form.toString()
}

/**
 * What a form can carry. Whoever has no value decides: an optional field is left out, and one that is
 * to go empty is an empty text.
 */
export type FormFields = { readonly [name: string]: FormValue }
type FormValue = string | number | boolean | Date | readonly FormValue[] | FormFields

/** The fields that have a value, an empty text among them. */
export const givenFields = (form: object): FormFields =>
  Object.fromEntries(Object.entries(form).filter(([, value]) => value != null))

/** Without the empty texts too; 0 stays. */
export const withoutEmptyFields = (form: object): FormFields =>
  Object.fromEntries(Object.entries(form).filter(([, value]) => value != null && value !== ''))

/** A form body in which the records of a list carry their position: `rows[0][id]=7`. */
export const getFormParam = (params: FormFields) => encodeForm(params, true)

/** A form body in which they do not: `rows[][id]=7`. */
export const getArrayParam = (params: FormFields) => encodeForm(params, false)

/** Appends query parameters to an address. Absent values are left out; a list repeats its name. */
export function withQuery(address: string, params: object = {}): string {
  const query = new URLSearchParams()
  for (const [name, value] of Object.entries(params)) {
    for (const element of Array.isArray(value) ? value : [value]) {
      if (element != null) query.append(name, String(element))
    }
  }
  const text = query.toString()
  return text ? `${address}${address.includes('?') ? '&' : '?'}${text}` : address
}
