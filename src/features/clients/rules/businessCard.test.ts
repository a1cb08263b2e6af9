/*
 * Checks which fault of a business card is reported first, what saving changes in it, which stored
 * pictures are to be deleted, and which releases have codes for cards. The card cases start from
 * one valid card and alter only what they are about.
 */
import { expect, it } from 'vitest'
import type { UserCard } from '../card/types'
import { cardAsSaved, findCardFault, hasCardCodes, picturesLeftOut } from './businessCard'

const card: UserCard = {
  userId: 1,
  companyName: '茶'.repeat(30),
  companyLogo: '',
  userName: '林',
  cellphone: '138',
  telephone: '0571-8800-12',
  communicateNo: '',
  provinceId: 33,
  address: '1号',
  profile: '茶',
  subsidiaryList: [
    { id: 1, imgUrl: 'a' },
    { id: 2, imgUrl: 'b' },
  ],
}

it.each<[Partial<UserCard>, string | undefined]>([
  [{}, undefined],
  [{ companyName: '茶'.repeat(31) }, '公司名称不能超过30个字符'],
  [{ companyName: ' ', userName: '' }, '公司名称不能为空'],
  [{ provinceId: '', address: '' }, '省市区不能为空'],
  [{ profile: '' }, '简介不能为空'],
])('a card with %j is refused with %s', (change, fault) => {
  expect(findCardFault({ ...card, ...change })).toBe(fault)
})

it('saves a card with the default logo, and its extension apart', () => {
  expect(cardAsSaved(card, 'logo')).toMatchObject({ companyLogo: 'logo', telephone: '05718800-12' })
})

it('deletes only the stored pictures that were removed', () => {
  // The picture without an id is a new one, although its `imgUrl` equals that of stored picture 1.
  // Pictures are matched by id alone, so 1 still counts as removed.
  const subsidiaryList = [{ id: 2, imgUrl: 'b' }, { imgUrl: 'a' }]
  expect(picturesLeftOut(card, { ...card, subsidiaryList })).toEqual([1])
})

it.each([
  ['vzel.1.8.2', false],
  ['vzel.1.8.3', true],
  ['vnor.1.10', true],
  ['1.8.2.1', true],
  [undefined, false],
])('the release %s has codes for cards: %s', (released, expected) => {
  expect(hasCardCodes(released)).toBe(expected)
})
