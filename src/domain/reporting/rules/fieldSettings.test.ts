/*
 * Lays stored records over offered fields and checks what is shown, what is exported and what
 * would be saved again. The records are chosen so that order, a label of the user's own and an
 * unavailable field each leave a trace in the joined labels.
 */
import { expect, test } from 'vitest'
import {
  applyRecords,
  exportedFields,
  type FieldKind,
  recordsOf,
  shownFields,
  versionedRecordsOf,
} from './fieldSettings'

const COLUMNS: FieldKind = {
  type: 'journal_table',
  fields: [
    { key: 'name', name: '商品', shown: true, exported: true },
    { key: 'time', name: '时间', shown: true },
    { key: 'cost', name: '成本', shown: true, exported: true, available: false },
    { key: 'remark', name: '备注', shown: false },
  ],
}
const { type } = COLUMNS
/**
 * The first record has another type, so "time" counts as a field without a record and goes last.
 * By `showOrder` the others stand remark, cost, name.
 */
const STORED = [
  { type: 'journal_search', fieldKey: 'time', selectedFlag: 0, showOrder: 0 },
  { type, fieldKey: 'name', selectedFlag: 1, showOrder: 2, id: 7, optimisticLockVersion: 0 },
  { type, fieldKey: 'remark', selectedFlag: 1, exportFlag: 1, showOrder: 0, displayName: '说明' },
  { type, fieldKey: 'cost', selectedFlag: 1, exportFlag: 1, showOrder: 1 },
]
const labels = (fields: { label: string }[]) => fields.map(({ label }) => label).join()

// `newFieldsOff` changes nothing while no record is stored: "time" stays shown in the first case
// and is off only in the third.
test.each([
  ['nothing stored', { ...COLUMNS, newFieldsOff: true }, [], '商品,时间', '商品'],
  ['a new field keeps its usual mark', COLUMNS, STORED, '说明,商品,时间', '说明'],
  ['or starts off', { ...COLUMNS, newFieldsOff: true }, STORED, '说明,商品', '说明'],
])('%s', (_, kind, records, shown, exported) => {
  const settings = applyRecords(kind, records)
  expect(labels(shownFields(settings))).toBe(shown)
  expect(labels(exportedFields(settings))).toBe(exported)
})

test('only a versioned save names the stored records', () => {
  const settings = applyRecords(COLUMNS, STORED)
  // Place 2 is "name", whose stored record does have an id.
  expect(recordsOf(type, settings)[2]).not.toHaveProperty('id')
  expect(versionedRecordsOf(type, settings, 0).slice(1)).toMatchObject([
    { fieldKey: 'cost', enableFlag: 0, showOrder: 1 },
    { fieldKey: 'name', id: 7, optimisticLockVersion: 0, cid: 0 },
    { fieldKey: 'time', id: null, optimisticLockVersion: null, showOrder: 3 },
  ])
})
