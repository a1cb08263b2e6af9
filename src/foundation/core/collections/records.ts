type Container = Record<string, unknown>

/** A list or a plain record. Dates, files and exact numbers are values, not containers. */
function isContainer(value: unknown): value is Container {
  if (typeof value !== 'object' || value === null) return false
  const prototype: unknown = Object.getPrototypeOf(value)
  return Array.isArray(value) || prototype === Object.prototype || prototype === null
}

function kindOf(value: unknown): string {
  if (isContainer(value)) return Array.isArray(value) ? 'list' : 'record'
  return value === null ? 'null' : typeof value
}

/** Parsed JSON can hold a member "__proto__", and writing to it would change every record. */
function membersOf(container: Container): [string, unknown][] {
  return Object.entries(container).filter(([name]) => name !== '__proto__')
}

/** An independent copy of lists, records and dates. It also frees a record of its reactivity. */
export function deepCopy<Value>(value: Value): Value
export function deepCopy(value: unknown): unknown {
  if (value instanceof Date) return new Date(value)
  if (Array.isArray(value)) return value.map((item) => deepCopy(item))
  if (!isContainer(value)) return value
  const copy: Container = {}
  for (const name in value) if (name !== '__proto__') copy[name] = deepCopy(value[name])
  return copy
}

/**
 * Merges a copy of `source` deeply INTO `target`. Lists merge place by place, so a longer list
 * of the target keeps its tail. Containers of different kinds leave the target as it is.
 */
export function union<Target extends object, Source extends object>(
  target: Target,
  source: Source | null | undefined,
): Target & Source
export function union(target: unknown, source: unknown): unknown {
  if (isContainer(target) && isContainer(source) && kindOf(target) === kindOf(source)) {
    mergeInto(target, source)
  }
  return target
}

function mergeInto(target: Container, source: Container): void {
  for (const [name, member] of membersOf(source)) {
    const own = target[name]
    if (isContainer(own) && isContainer(member) && kindOf(own) === kindOf(member)) {
      mergeInto(own, member)
    } else {
      target[name] = deepCopy(member)
    }
  }
}

/**
 * A copy of just what the template's shape admits of `source`: members that the template lacks, or
 * has with another kind, are left out. Null and an empty container admit anything, and a list of
 * one item is the pattern for all items. A source of another kind gives the template.
 */
export function intersect<Template extends object>(
  template: Template,
  source: unknown,
): Partial<Template>
export function intersect(template: unknown, source: unknown): unknown {
  return admits(template, source) ? admitted(template, source) : deepCopy(template)
}

const admits = (pattern: unknown, value: unknown) =>
  value !== undefined && (pattern === null || kindOf(pattern) === kindOf(value))

function admitted(pattern: unknown, value: unknown): unknown {
  if (!isContainer(pattern) || !isContainer(value) || isEmpty(pattern)) return deepCopy(value)
  if (Array.isArray(pattern) && Array.isArray(value)) return admittedItems(pattern, value)
  const members = membersOf(pattern).filter(([name, member]) => admits(member, value[name]))
  return Object.fromEntries(members.map(([name, member]) => [name, admitted(member, value[name])]))
}

function admittedItems(patterns: unknown[], items: unknown[]): unknown[] {
  if (patterns.length === 1) {
    const [pattern] = patterns
    return items.filter((item) => admits(pattern, item)).map((item) => admitted(pattern, item))
  }
  return patterns.map((pattern, place) =>
    admits(pattern, items[place]) ? admitted(pattern, items[place]) : undefined,
  )
}

function containersAgree(
  a: Container,
  b: Container,
  agree: (a: unknown, b: unknown) => boolean,
): boolean {
  const names = Object.keys(a)
  if (kindOf(a) !== kindOf(b) || names.length !== Object.keys(b).length) return false
  return names.every((name) => name in b && agree(a[name], b[name]))
}

/** The same members with the same values of the same kinds: 1 and "1" differ. */
export function isDeepEqual(a: unknown, b: unknown): boolean {
  if (isContainer(a) && isContainer(b)) return containersAgree(a, b, isDeepEqual)
  if (a instanceof Date && b instanceof Date) return a.getTime() === b.getTime()
  return a === b
}

/** Deep equality in which MEMBERS compare loosely: a member 1 equals a member "1". */
export function isEqual(a: unknown, b: unknown): boolean {
  return isContainer(a) && isContainer(b) ? containersAgree(a, b, membersAreEqual) : a === b
}

function membersAreEqual(a: unknown, b: unknown): boolean {
  if (a == null || b == null) return a == null && b == null
  if (isContainer(a) || isContainer(b)) return isEqual(a, b)
  return typeof a === typeof b ? isDeepEqual(a, b) : Number(a) === Number(b)
}

function ownChanges(
  opened: object,
  edited: object,
  groups: readonly (readonly string[])[],
): [string, unknown][] {
  const before = new Map<string, unknown>(Object.entries(opened))
  const after = new Map<string, unknown>(Object.entries(edited))
  const names = [...new Set([...before.keys(), ...after.keys()])]
  const changed = new Set(
    names.filter((name) => !membersAreEqual(before.get(name), after.get(name))),
  )
  for (const group of groups) {
    if (group.some((name) => changed.has(name))) group.forEach((name) => changed.add(name))
  }
  return [...changed].map((name) => [name, after.get(name)])
}

/**
 * The record as it is stored now, with what this user has changed since she opened it: whatever a
 * colleague has changed meanwhile stays. Members that only make sense together, such as the parts of
 * an address, are named as a group and go together.
 */
export function withOwnChanges<Stored extends object>(
  stored: Stored,
  opened: NoInfer<Partial<Stored>>,
  edited: NoInfer<Partial<Stored>>,
  groups: readonly (readonly (keyof Stored & string)[])[] = [],
): Stored {
  return { ...stored, ...Object.fromEntries(ownChanges(opened, edited, groups)) }
}

/** The cloud may add ids and the like to what it was sent, and fill in what was left out. */
function comesFrom(stored: unknown, sent: unknown): boolean {
  if (!isContainer(stored) || !isContainer(sent))
    return sent == null || sent === '' || membersAreEqual(sent, stored)
  const hasAll = !Array.isArray(stored) || stored.length === Object.keys(sent).length
  return hasAll && membersOf(sent).every(([name, member]) => comesFrom(stored[name], member))
}

/**
 * The record as this user goes on from it: as she opened it, but with what is stored of the changes
 * that she has `sent` from the same form before. If that save's answer was lost, it may have arrived.
 */
export function withFormerSave<Stored extends object>(
  stored: Stored,
  opened: NoInfer<Partial<Stored>>,
  sent: object,
): Partial<Stored> {
  const now = new Map<string, unknown>(Object.entries(stored))
  const arrived = ownChanges(opened, sent, []).filter(([name, own]) => {
    const theirs = now.get(name)
    return membersAreEqual(own, theirs) || (isContainer(own) && comesFrom(theirs, own))
  })
  return { ...opened, ...Object.fromEntries(arrived.map(([name]) => [name, now.get(name)])) }
}

/** Whether that would undo what a colleague has entered in the same place. */
export function undoesOthers<Stored extends object>(
  stored: Stored,
  opened: NoInfer<Partial<Stored>>,
  edited: NoInfer<Partial<Stored>>,
  groups: readonly (readonly (keyof Stored & string)[])[] = [],
): boolean {
  const now = new Map<string, unknown>(Object.entries(stored))
  const before = new Map<string, unknown>(Object.entries(opened))
  return ownChanges(opened, edited, groups).some(([name, own]) => {
    const theirs = now.get(name)
    const isKnown = [before.get(name), own].some((known) => membersAreEqual(known, theirs))
    // A record that has more than hers has what a colleague has added.
    const isOwn = Array.isArray(theirs) && Array.isArray(own) && comesFrom(theirs, own)
    return theirs != null && !isKnown && !isOwn
  })
}

/** Nothing, the empty text, an empty list or a record without members. */
export function isEmpty(value: string | object | null | undefined): boolean {
  return !value || (isContainer(value) && Object.keys(value).length === 0)
}

/** Whether nothing was filled in at any depth. Null, 0 and false count as filled in. */
export function isObjectEmpty(record: object): boolean {
  return Object.values(record).every(
    (member) =>
      member === '' || member === undefined || (isContainer(member) && isObjectEmpty(member)),
  )
}
