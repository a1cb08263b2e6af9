/*
 * Covers copying, merging and comparing of plain records. The middle tests play through a record
 * that two people edit: `opened` is what she started from, `stored` what the cloud holds now, and
 * the edited copy what she wants to save. A former save of her own shifts the starting point, so
 * that it does not count as a colleague's change.
 */
import { expect, test } from 'vitest'
import { isReactive, reactive } from 'vue'
import {
  deepCopy,
  intersect,
  isDeepEqual,
  isEmpty,
  isEqual,
  isObjectEmpty,
  undoesOthers,
  union,
  withFormerSave,
  withOwnChanges,
} from './records'

test('a copy shares nothing with its source', () => {
  const source = reactive({ lines: [{ price: 1, remark: null }], time: new Date(5) })
  const copy = deepCopy(source)
  expect(copy).toEqual(source)
  // The copy must be plain even at depth, where a reactive source hands out proxies.
  expect(isReactive(copy.lines[0])).toBe(false)
  expect(copy.time).not.toBe(source.time)
})

test('a merge keeps what only the target has and copies what it takes', () => {
  const source = { list: [9], nested: { b: 2 }, fresh: { c: 3 } }
  // Lists merge place by place: 9 replaces 1, and 2 stays because the source has no second item.
  const merged = union({ list: [1, 2], nested: { a: 1 } }, source)
  expect(merged).toEqual({ list: [9, 2], nested: { a: 1, b: 2 }, fresh: { c: 3 } })
  expect(merged.fresh).not.toBe(source.fresh)
  expect(union([1], { 0: 2 })).toEqual([1])
})

test('a merged reply cannot reach the prototype of all records', () => {
  // JSON.parse makes `__proto__` an ordinary member, which an object literal would not, so the
  // merge really meets that name.
  union({}, JSON.parse('{"__proto__":{"polluted":true}}'))
  expect({}).not.toHaveProperty('polluted')
})

test('two people who change one record keep what both have entered, but no half of an address', () => {
  const opened = {
    name: '王',
    phone: '1',
    city: 3,
    street: '东街',
    tags: [1] as number[] | undefined,
  }
  const stored = { ...opened, phone: '2', city: 4, street: '西街', score: 7 }
  // Members that belong together travel together: a new street also brings her own city 3,
  // although she left the city alone and the cloud has 4.
  const places = [['city', 'street']] as const
  const save = (own: Partial<typeof opened>) =>
    withOwnChanges(stored, opened, { ...opened, ...own }, places)
  // Clearing the tags is a change like any other, so undefined has to win over the stored list.
  expect(save({ name: '黄', tags: undefined })).toEqual({ ...stored, name: '黄', tags: undefined })
  expect(save({ street: '南街' })).toEqual({ ...stored, city: 3, street: '南街' })

  // Only a member that both have changed, to different values, counts: phone "2" agrees with the
  // colleague, "3" does not.
  const undoes = (own: Partial<typeof opened>) =>
    undoesOthers(stored, opened, { ...opened, ...own }, places)
  expect(
    [{ name: '黄' }, { phone: '2' }, { phone: '3' }, { street: '南街' }].map((own) => undoes(own)),
  ).toEqual([...[false, false, true, true]])
})

// The columns are the stored phone, the typed one, the one kept and whether she must be asked. Her
// former save turned "1" into "2". In the last row she is back at "1", which is no change from
// what she opened, so the colleague's "4" stays.
test.each([
  ['arrived', '2', '3', '3', false],
  ['arrived, and she changed her mind', '2', '1', '1', false],
  ['was refused, and she changed her mind', '1', '1', '1', false],
  ['was undone by a colleague', '4', '2', '2', true],
  ['was undone by a colleague, and she changed her mind', '4', '1', '4', false],
])('her own former save %s', (_, phone, typed, kept, isAsked) => {
  const opened = { name: '王', phone: '1' }
  const stored = { name: '黄', phone }
  const edited = { ...opened, phone: typed }
  const known = withFormerSave(stored, opened, { ...opened, phone: '2' })
  expect(withOwnChanges(stored, known, edited)).toEqual({ name: '黄', phone: kept })
  expect(undoesOthers(stored, known, edited)).toBe(isAsked)
})

test('who changes a list that a colleague has changed undoes it, but not her own former one', () => {
  const opened = { rules: [{ fee: 5 }] }
  const own = { rules: [{ fee: 6 }] }
  // Without `sent` the former save equals the opened record, so just the stored rules decide.
  const undoes = (rules: object[], sent: object = {}) =>
    undoesOthers({ rules }, withFormerSave({ rules }, opened, { ...opened, ...sent }), own)
  expect([[{ fee: 5 }], [{ fee: '6' }], [{ fee: 7 }], []].map((rules) => undoes(rules))).toEqual([
    ...[false, false, true, true],
  ])
  // The cloud has given it an id.
  expect(undoes([{ id: 3, fee: 6 } as object])).toBe(false)
  const sent = { rules: [{ fee: 7 }] }
  expect(undoes([{ id: 3, fee: 7 } as object], sent)).toBe(false)
  // The second rule is not from her former save, so the list as a whole counts as changed by a
  // colleague.
  expect(undoes([{ id: 3, fee: 7 } as object, { id: 4, fee: 1 }], sent)).toBe(true)
})

// Loose comparison lets 1 match "1" only inside a record, not as bare values, and null does not
// match 0 either way.
test.each([
  [{ a: [1, { b: null }] }, { a: [1, { b: null }] }, true, true],
  [{ a: 1 }, { a: '1' }, true, false],
  [1, '1', false, false],
  [{ a: null }, { a: 0 }, false, false],
  [{ a: { b: 1 }, c: 1 }, { a: { b: 1 }, c: 2 }, false, false],
  [{ a: 1 }, { a: 1, b: 2 }, false, false],
])('%j against %j', (a, b, loosely, strictly) => {
  expect([isEqual(a, b), isDeepEqual(a, b)]).toEqual([loosely, strictly])
})

// The template gives names and kinds of value: null accepts anything, a list of one item describes
// every item, and a longer list goes by place. A source of the wrong kind leaves the template's
// own value.
test.each<[object, unknown, unknown]>([
  [{ a: 0, b: '', c: 0 }, { a: 1, b: 2, d: 4 }, { a: 1 }],
  [
    { a: null, b: {} },
    { a: [1], b: { c: 3 } },
    { a: [1], b: { c: 3 } },
  ],
  [[''], ['a', 1, 'b'], ['a', 'b']],
  [[{ id: 0 }], [{ id: 1, name: 'a' }, null], [{ id: 1 }]],
  [
    [0, 0],
    ['a', 2, 3],
    [undefined, 2],
  ],
  [{ a: 0 }, [1], { a: 0 }],
])('the template %j takes of %j only %j', (template, source, taken) => {
  // The strict matcher is needed, since toEqual would overlook a member that is present but
  // undefined.
  expect(intersect(template, source)).toStrictEqual(taken)
})

test('a blank, a list with an item and a date are not empty', () => {
  // A date has no members of its own, so merely counting keys would call it empty.
  expect([null, '', [], {}, ' ', [0], new Date()].filter(isEmpty)).toEqual([null, '', [], {}])
})

test('a form is empty until something is filled in', () => {
  expect(isObjectEmpty({ a: '', b: { c: undefined }, d: [] })).toBe(true)
  // Null counts as filled in here, unlike undefined, the empty text and the empty list.
  expect(isObjectEmpty({ a: null })).toBe(false)
})
