/*
 * Feeds `deviceListsOf` and `withReported` with small hand-made reports. Since `devices` derives
 * each id from the name, the same name in two reports means the same printer, and duplicates can
 * be set up just by repeating it.
 */
import { expect, test } from 'vitest'
import { deviceListsOf, withReported } from './deviceLists'

const devices = (...names: string[]) => names.map((name) => ({ id: `id ${name}`, name }))

test('each printer is listed once, paired or found, with the one used last on top', () => {
  const { paired, found } = deviceListsOf({
    bonded: devices('柜台', 'P-双模'),
    unbonded: devices('柜台', '仓库', ''),
    ble: [...devices('P-双模', 'P-腰挂', 'P-新', '耳机', ''), { id: '', name: 'P-无地址' }],
    pairedBleIds: ['id P-腰挂'],
    rules: [{ name: 'P-', isShow: true }],
    notes: [{ bluetoothId: 'P-腰挂', remark: '小王', lastConnectTime: 5 }],
  })
  expect(paired.map(({ name, bleType, note }) => [name, bleType, note?.remark])).toEqual([
    ['P-腰挂', 1, '小王'],
    ['柜台', 2, undefined],
    ['P-双模', 2, undefined],
  ])
  // The nameless entry comes from `unbonded`, where its id 'id ' is not empty. The nameless BLE
  // device is dropped, as no rule matches an empty name.
  expect(found.map(({ name }) => name)).toEqual(['P-新', '仓库', ''])
})

test('printers that are reported one by one add up, and a name may follow its device', () => {
  const [counter, belt] = devices('柜台', '腰挂')
  const nameless = { id: 'id 腰挂', name: '' }
  // Five reports leave three entries: `nameless` and `belt` share an id but differ in name, so
  // both stay.
  const reported = [[counter!], [nameless], [counter!], [belt!], [belt!, nameless]]
  expect(reported.reduce(withReported, [])).toEqual([counter, nameless, belt])
})
