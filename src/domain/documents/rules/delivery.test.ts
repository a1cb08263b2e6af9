/*
 * Checks when a delivery is refused, what a save sends, how a stored address is merged and which
 * fields count as the user's decision. Most cases spread a few changes over one complete waybill,
 * so that the result follows from those changes. The waybill's area ids are looked up in a small
 * tree, so the two have to be kept in step.
 */
import { describe, expect, it } from 'vitest'
import type { Area } from '@/foundation/core/places/areas'
import type { Delivery } from '../delivery/types'
import {
  decidedFields,
  getSaleOrderDeliveryParams,
  processAddress,
  whyIncomplete,
  withCompany,
} from './delivery'

/**
 * Ids become strings here while the waybill holds numbers, so the cases also rely on a look-up
 * that matches 44 with "44".
 */
const area = (id: number, areaName: string, ...children: Area[]) => ({
  id: String(id),
  areaName,
  children,
})
/**
 * The branches end at different depths: 4403 has a county, 4419 and 3301 have none, and 71 has not
 * even a city. A level is demanded only where the one above has children.
 */
const AREAS = [
  area(44, '广东省', area(4403, '深圳市', area(440305, '南山区')), area(4419, '东莞市')),
  area(33, '浙江省', area(3301, '杭州市')),
  area(71, '台湾省'),
]
const company = { id: 3, name: '中通', deliveryType: 5, netPoints: [{ id: 8, name: '一部' }] }
const WAYBILL: Delivery = {
  deliveryType: 5,
  deliveryId: 3,
  deliveryCompany: company,
  contact: '李梅',
  contactNumber: '138',
  toPoint: '科技园路1号',
  recipientProvincesId: 44,
  recipientCityId: 4403,
  recipientCountyId: 440305,
}
const SALE = { needsCompany: true, limitsNumber: true }

describe('whyIncomplete', () => {
  // The order of the checks shows where two things are missing: without company and contact, the
  // company is named. City 1 is not in the tree, yet passes, because a county is asked for only
  // below a city that is found. 32 letters just fit a waybill number, while 17 Chinese characters
  // exceed 32 bytes.
  it.each<[Partial<Delivery>, string | undefined]>([
    [{}, undefined],
    [{ deliveryCompany: undefined, contact: '' }, '需要选择物流公司'],
    [{ contact: '', contactNumber: '' }, '收件人不能为空'],
    [{ contactNumber: '' }, '联系电话不能为空'],
    [{ recipientProvincesId: '' }, '地区不能为空'],
    [{ recipientProvincesId: 99 }, '地区省份不能为空'],
    [{ recipientCityId: null }, '地区城市不能为空'],
    [{ recipientCountyId: '', toPoint: '' }, '地区区县不能为空'],
    [{ recipientCityId: 4419, recipientCountyId: '' }, undefined],
    [{ recipientCityId: 1, recipientCountyId: '' }, undefined],
    [{ recipientProvincesId: 71, recipientCityId: '', recipientCountyId: '' }, undefined],
    [{ toPoint: '' }, '请完善地址信息'],
    [{ deliveryType: 4, contact: '', deliverySn: 'A'.repeat(32) }, undefined],
    [{ deliveryType: 4, deliverySn: '号'.repeat(17) }, '物流单号过长！'],
    [{ deliveryType: 4, deliveryCompany: undefined }, '需要选择物流公司'],
    [{ deliveryType: 3, deliveryCompany: undefined, contact: '' }, undefined],
  ])('for a sale with %j: %s', (changes, problem) => {
    expect(whyIncomplete(AREAS, { ...WAYBILL, ...changes }, SALE)).toBe(problem)
  })

  it('follows its host', () => {
    // Without a policy neither the company nor the length of the number is checked for type 4.
    expect(whyIncomplete(AREAS, { deliveryType: 4, deliverySn: '号'.repeat(17) })).toBeUndefined()
    const texts = { contact: '需要填写收件人' }
    expect(whyIncomplete(AREAS, { ...WAYBILL, contact: '' }, { texts })).toBe(texts.contact)
  })
})

describe('what a save sends', () => {
  const sent = (changes: Partial<Delivery>) =>
    getSaleOrderDeliveryParams(AREAS, { ...WAYBILL, id: 7, fixedPoint: '后门', ...changes })

  it('is only the fields of a kind without a company', () => {
    // toEqual ignores members that are undefined, so the clientId that is sent along without a
    // value does not show.
    expect(sent({ deliveryType: 1 })).toEqual({ deliveryType: 1, id: 7 })
    expect(sent({ deliveryType: 2 })).toEqual({
      deliveryType: 2,
      id: 7,
      contact: '李梅',
      contactNumber: '138',
      fixedPoint: '后门',
    })
  })

  // The old note, 后门, stays where no area can be spelled: a province that has cities but none
  // chosen, or a province that is not found. Province 71 has no cities and is enough by itself.
  it.each<[Partial<Delivery>, string]>([
    [{}, '送到广东省深圳市南山区,科技园路1号,收件人：李梅,联系电话：138'],
    [{ contact: '', toPoint: '' }, '送到广东省深圳市南山区,联系电话：138'],
    [{ recipientCityId: '' }, '后门'],
    [
      { recipientProvincesId: 71, recipientCityId: '', recipientCountyId: '', contact: '' },
      '送到台湾省,科技园路1号,联系电话：138',
    ],
    [{ recipientProvincesId: 99 }, '后门'],
  ])('spells the address of %j', (changes, fixedPoint) => {
    expect(sent(changes)).toMatchObject({ deliveryCompany: company, fixedPoint })
  })
})

// With 44 alone on file, city and county stay, since the province is the same; 33 differs, so both
// are emptied. 440305 is not below 4419 and is dropped. With no area on file, the old one is
// cleared only if a street was there and differs from 新街.
it.each([
  [[44], [44, 4403, 440305]],
  [[33], [33, '', '']],
  [
    [44, 4419, 440305],
    [44, 4419, ''],
  ],
  [[], ['', '', '']],
  [[], [44, 4403, 440305], ''],
  [[], [44, 4403, 440305], '新街'],
])('a stored address in %j leaves the area %j', (areaIds, left, toPoint = '科技园路1号') => {
  const delivery = { ...WAYBILL, toPoint }
  const { filled } = processAddress(AREAS, delivery, { areaIds, street: '新街', name: '张丽' })
  const { recipientProvincesId, recipientCityId, recipientCountyId } = filled
  expect([recipientProvincesId, recipientCityId, recipientCountyId]).toEqual(left)
  // The contact already entered wins over the name on file, 张丽.
  expect(filled).toMatchObject({ toPoint: '新街', contact: '李梅' })
})

it('takes neither a look-up nor a save for a change by the user', () => {
  const loaded = { deliveryType: 4, deliveryId: 3, deliveryNetId: 8, deliveryNetPhone: '' }
  // withCompany finds net point 8 among the company's own, so its id and phone stay as loaded.
  const later = { ...loaded, ...withCompany(loaded, company), id: 7, optimisticLockVersion: 2 }
  expect(decidedFields(later)).toEqual(decidedFields(loaded))
  expect(decidedFields({ ...later, deliverySn: '1' })).not.toEqual(decidedFields(loaded))
})
