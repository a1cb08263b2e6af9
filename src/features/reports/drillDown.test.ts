import { expect, it } from 'vitest'
import { presetPeriod } from '@/foundation/widgets'
import { paramsOf } from './details/goToPages'
import { saleReportCondition } from './revenue/saleReportCondition'
import { REVENUE_ORDER_TYPE } from './revenue/types'

const query = { beginTime: 1, endTime: 2, storeId: 0 }
const row = { id: 7, name: '运费' }
const period = { beginTime: 1, endTime: 2, fromPage: 'businessDetails' }
const flow = { ...period, createTimeBegin: 1, createTimeEnd: 2 }

it.each([
  ['saleReportDetail', { ...period, storeId: 0 }],
  ['transferReportDetail', { ...period, storeId: 0 }],
  ['accountTotal', flow],
  ['account', { ...flow, accountId: 7, accountName: '运费' }],
  ['accountItem', { ...flow, businessItem: 7, businessItemName: '运费' }],
] as const)('the area %s opens its screen on the period just left', (area, params) => {
  expect(paramsOf(area, query, row)).toEqual(params)
})

it('a kind of sales opens the sale report on its period, named or chosen', () => {
  const { sale, saleReturn } = REVENUE_ORDER_TYPE
  expect(saleReportCondition(sale, presetPeriod('last7Days'))).toMatchObject({
    timePeriod: 'thisWeek',
    businessTypeObj: { val: 1 },
  })
  const chosen = saleReportCondition(saleReturn, { begin: 1, end: 2 })
  expect(chosen).toMatchObject({ beginTime: 1, endTime: 2, businessTypeObj: { val: 2 } })
  expect(chosen).not.toHaveProperty('timePeriod')
})
