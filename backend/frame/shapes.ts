import { refuse } from './replies'

export type Plain = 'text' | 'number' | 'value'

/**
 * The types of the members that a handler reads, nested ones too: `{ remark: 'text', lines: [{ id:
 * 'number' }] }`. A `value` is a text, number or boolean, for what the app sends in several ways.
 */
export type Shape<Sent> = [NonNullable<Sent>] extends [readonly (infer Item)[]]
  ? [Shape<Item>]
  : [NonNullable<Sent>] extends [string | number | boolean | Date]
    ? Plain
    : { [Member in keyof NonNullable<Sent>]?: Shape<NonNullable<Sent>[Member]> }

export class Needed {
  constructor(readonly shape: unknown) {}
}

/** Marks a member without which its handler cannot work. */
export const needed = <Inner>(shape: Inner) => new Needed(shape) as Inner

const NUMBER = /^(-?(\d+(\.\d*)?|\.\d+))?$/

const FITS: Record<Plain, (sent: unknown) => boolean> = {
  text: (sent) => typeof sent === 'string',
  // The cloud also takes a number as it was typed, and an emptied field.
  number: (sent) => (typeof sent === 'string' ? NUMBER.test(sent) : Number.isFinite(sent)),
  value: (sent) => typeof sent !== 'object',
}

export const refuseMember = (name: string) => refuse(`参数 ${name} 不正确`, { status: 400 })

/**
 * Refuses the first member of another type. A member may be missing or null unless it is `needed`;
 * a list's item may not.
 */
export function checkShape(sent: unknown, shape: unknown, name = 'body'): void {
  if (shape instanceof Needed) {
    checkShape(sent ?? refuseMember(name), shape.shape, name)
  } else if (typeof shape === 'string') {
    if (!FITS[shape as Plain](sent)) refuseMember(name)
  } else if (Array.isArray(shape)) {
    if (!Array.isArray(sent)) return refuseMember(name)
    for (const item of sent) checkShape(item, shape[0], name)
  } else {
    if (typeof sent !== 'object' || sent === null || Array.isArray(sent)) return refuseMember(name)
    for (const [member, inner] of Object.entries(shape as object)) {
      const value = (sent as Record<string, unknown>)[member]
      if (value != null || inner instanceof Needed) checkShape(value, inner, member)
    }
  }
}
