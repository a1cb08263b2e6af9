/*
 * Checks the rules of a freight template. The first fault found is the one reported: the name,
 * then the figures and provinces rule by rule, then the free amounts. Only the rule at position 0
 * may go without provinces.
 */
import { expect, it } from 'vitest'
import { cappedNumber, findTempletFault, takenProvinces, type RuleDraft } from './freight'

const rule = (change: Partial<RuleDraft> = {}): RuleDraft => ({
  initNumber: 1,
  initFee: 0,
  continuedNumber: 1,
  continuedFee: 0,
  freeAmountEnable: 0,
  deliveryFeeTempletItemAreaList: [],
  ...change,
})
const zhejiang = { provinceId: 330000, areaName: '浙江省', areaType: 1 }

it.each([
  [' ', [rule()], '请输入运费类型名称！'],
  ['快递', [rule()], undefined],
  ['快递', [rule({ initNumber: 0 })], '请输入首件的数量！'],
  ['快递', [rule({ initFee: undefined })], '请输入首件的运费！'],
  ['快递', [rule({ continuedNumber: null })], '请输入续件的数量！'],
  ['快递', [rule({ continuedFee: null })], '请输入续件的运费！'],
  ['快递', [rule(), rule()], '请选择指定地区！'],
  ['快递', [rule(), rule({ deliveryFeeTempletItemAreaList: [zhejiang] })], undefined],
])('the template "%s" with %o: %s', (name, rules, fault) => {
  expect(findTempletFault(name, rules)).toBe(fault)
})

it('free delivery from an amount needs the amount, unless the stored rules did not tell theirs', () => {
  const free = rule({ freeAmountEnable: 1 })
  // The stored rule here has free delivery off, so the amount is demanded. With the incomplete
  // rule itself as the stored one, the demand is waived for the whole template.
  expect(findTempletFault('快递', [free], [rule()])).toBe('请输入满额包邮的金额！')
  expect(findTempletFault('快递', [free], [free])).toBeUndefined()
  expect(findTempletFault('快递', [{ ...free, freeAmount: 99 }])).toBeUndefined()
})

it('cuts a quantity and never rounds it', () => {
  // 1e12 is lowered to the cap before it is cut.
  expect([1.2399, 1e12, null, undefined].map(cappedNumber)).toEqual([
    1.239,
    999_999_999.999,
    null,
    undefined,
  ])
})

it('a province is free again once its rule has gone', () => {
  const own = rule({ deliveryFeeTempletItemAreaList: [zhejiang] })
  // The exception is found by identity, so the same object must stand in the list and in the
  // second argument.
  const other = rule()
  expect(takenProvinces([rule(), own, other], other)).toEqual([330000])
  expect(takenProvinces([rule(), other], other)).toEqual([])
})
