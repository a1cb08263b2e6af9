/*
 * Feeds one small set of rows with awkward ids to the list helpers, most of them in a single table
 * of calls and results. The ids show which helpers compare as text, which strictly, and what a
 * missing key does.
 */
import { expect, test } from 'vitest'
import {
  arrayDiff,
  arraysHaveSameItems,
  chunkArray,
  combineArrays,
  compareArraysAndGetDifferences,
  filterGoodsValidPrimitive,
  getObject,
  getObjectByObject,
  getObjectList,
  getPropertyObj,
  getUniqueDataForArray,
  groupBy,
  groupByKey,
  idStringToObjectArray,
  objectArrayToIdString,
  pickPropsFromArrObj,
  removeByKey,
  uniqueArray,
} from './collections'

const one = { id: 1, name: 'a' }
/**
 * 0 is a real id but falsy: getUniqueDataForArray treats it as no key, so this row comes twice
 * there.
 */
const zero = { id: 0, name: 'b' }
/**
 * Equal to `one` for getObject and groupByKey, which compare text, but different for uniqueArray,
 * getObjectByObject and arraysHaveSameItems.
 */
const oneAsText = { id: '1', name: 'c' }
/**
 * A null id reads as the empty text, so looking for undefined finds this row. The empty id string
 * must therefore return early, or its single empty part would match here.
 */
const keyless = { id: null, name: 'd' }
const rows = [one, zero, oneAsText, keyless]

test.each<[() => unknown, unknown]>([
  [() => getObject(rows, 'id', '0'), zero],
  [() => getObject(rows, 'id', undefined), keyless],
  [() => getObjectByObject(rows, { id: '1' }), oneAsText],
  [() => idStringToObjectArray(rows, '0,9,1', 'id'), [zero, one]],
  [() => idStringToObjectArray(rows, '', 'id'), []],
  [() => pickPropsFromArrObj([one], ['name']), [{ name: 'a' }]],
  [() => uniqueArray([...rows, ...rows], 'id'), [...rows, keyless]],
  [() => groupByKey(rows, 'id'), [one, oneAsText, zero, keyless]],
  [() => getUniqueDataForArray([one, zero], rows, 'id'), [one, zero, zero, oneAsText, keyless]],
  [() => compareArraysAndGetDifferences([one, zero], [keyless, { ...one }]), [zero, keyless]],
  [() => arraysHaveSameItems(rows.slice(0, 1), [oneAsText], ['id']), false],
  [() => arraysHaveSameItems([one], [{ ...one, name: 'z' }], ['id']), true],
  [() => combineArrays(['a', 'b'], ['1', '2']).join(' '), 'a,1 a,2 b,1 b,2'],
  [() => combineArrays(), [[]]],
  [() => combineArrays([1], []), []],
  [() => getObjectList(rows, 'id', '1'), [one, oneAsText]],
  [() => objectArrayToIdString([one, zero], 'id'), '1,0'],
  [() => getPropertyObj(keyless, ['id']), { id: null }],
  [() => [...groupBy([3, 2, 1], (number) => number % 2)].join(' '), '1,3,1 0,2'],
  [() => arrayDiff([3, 1, 2, 3], [1]), [3, 2, 3]],
  [
    () => filterGoodsValidPrimitive([{ quantity: '0.5' }, { quantity: 0 }, {}]),
    [{ quantity: '0.5' }],
  ],
  [() => chunkArray([1, 2, 3], 2), [[1, 2], [3]]],
])('%s', (work, expected) => {
  expect(work()).toEqual(expected)
})

test('removing takes out the first match, and nothing when there is none', () => {
  // Removal changes the list itself, and `rows` serves the other tests too.
  const list = [...rows]
  // Without a check for a match, indexOf would give -1 and splice would take the last row.
  removeByKey(list, 'id', 9)
  removeByKey(list, 'id', 1)
  expect(list).toEqual([zero, oneAsText, keyless])
})
