/*
 * Checks how a stored shortcut list is matched to a menu, and which default shortcuts a company
 * gets from its certificate, its industry type and its creation time. The rules are called
 * directly with small literal inputs, and only keys are compared, so order counts for the stored
 * lists but not for the defaults.
 */
import { expect, test } from 'vitest'
import { certificateDefaults, industryDefaults, storedShortcuts } from './shortcuts'

/**
 * GOODS and TWIN share hash value 1, so '1,1,1' shows that a repeat takes the next entry and a
 * third finds none.
 */
const HASHES = { GOODS: '1', TWIN: '1', CLIENTS: '30', SHIFTS: '82', TRAINS: '83', HELP: '100' }
const menu = Object.entries(HASHES).map(([key, hashValue]) => ({ key, hashValue }))

test.each([
  ['', false, false, []],
  ['30,999,1', false, false, ['CLIENTS', 'GOODS']],
  ['100,30', false, false, ['HELP', 'CLIENTS']],
  ['CLIENTS,GONE,GOODS', false, false, ['CLIENTS', 'GOODS']],
  ['1,1,1,30,30', false, false, ['GOODS', 'TWIN', 'CLIENTS']],
  ['82,83', false, true, []],
  ['82,83', true, false, ['SHIFTS']],
  ['82,83', true, true, ['SHIFTS', 'TRAINS']],
])(
  '"%s" with shifts %s and runs %s',
  (list, shiftAndTrainAccounting, trainAccountingMenu, keys) => {
    const shifts = { shiftAndTrainAccounting, trainAccountingMenu }
    expect(storedShortcuts(list, menu, shifts).map(({ key }) => key)).toEqual(keys)
  },
)

/**
 * Without a zone the string means local midnight, as does the limit in the rules, so the test
 * holds in every time zone.
 */
const threshold = new Date('2023-08-12T00:00:00').getTime()

test.each([
  [{ industry: '百货', industryAttribute: '批发兼零售' }, 'CLIENTMACC', 'GOODMGMT'],
  [{ industry: '百货', industryAttribute: '零售' }, 'SALEREPORT', 'CLIENTMACC'],
  [{ industry: '', industryAttribute: '批发' }, 'WHOLESALEORDER', 'SALEREPORT'],
  [undefined, 'WHOLESALEORDER', 'SALEREPORT'],
])('the certificate %j brings %s but not %s', (certificate, brought, left) => {
  expect(certificateDefaults(certificate, 0)).toContain(brought)
  expect(certificateDefaults(certificate, 0)).not.toContain(left)
})

test('only older companies are led to the official account', () => {
  const wholesale = { industry: '百货', industryAttribute: '批发' }
  expect(industryDefaults(undefined, threshold)).toContain('WECHATPLATFORM')
  expect(industryDefaults(undefined, threshold + 1000)).not.toContain('WECHATPLATFORM')
  expect(certificateDefaults(wholesale, threshold + 1000)).not.toContain('WECHATPLATFORM')
})
