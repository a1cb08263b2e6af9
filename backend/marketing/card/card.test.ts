/*
 * Tests the member card through the endpoints and, where that is shorter, by calling the code
 * directly on the database. Each test asks for its own shop, so it can save cards and book sales
 * without regard to the others. They cover the version check on saving, the count of usable
 * coupons, the numbering of cards and the rights that changes need.
 */
import { expect, it } from 'vitest'
import type { MemberCardInfo } from '@/features/clients/memberCard/types'
import type { Envelope } from '@/foundation/core/http/replies'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { CLIENTS } from '../../books/seed/fixed'
import { bookSale, seedLine } from '../../sales/seed/bookSale'
import { ACCOUNTS } from '../../session/accounts'
import { grantOnly } from '../../session/rights'
import { testShop } from '../../testShop'
import { claimCard } from './cardNumbers'

const CARD = '/admin/inner/member/card'
/**
 * Version 0 suits a shop without a card. Saving raises it by one, which is why the first test
 * reads back 1.
 */
const card = {
  cardPic: 'https://pictures.test/face.png',
  shopLog: '//pictures.test/logo.png',
  shopName: '国华',
  cardName: '会员卡',
  useTip: '请出示',
  status: 1,
  optimisticLockVersion: 0,
}

it('names no card before one is saved, and takes no change of an older version', async () => {
  const { asOwner } = testShop()
  const read = () =>
    asOwner<Envelope<{ memberCardVOReturn?: MemberCardInfo['card'] }>>(
      `${CARD}/getMemberCardInfo.ac`,
    )
  expect((await read()).object).not.toHaveProperty('memberCardVOReturn')
  await asOwner(`${CARD}/saveMemberCardInfo.ac`, card)
  expect((await read()).object.memberCardVOReturn).toMatchObject({
    ...card,
    optimisticLockVersion: 1,
  })
  // This sends version 0 again while 1 is stored, so it must be refused. The refusal arrives as
  // the content of an answer, not as an exception.
  const stale = await asOwner(`${CARD}/saveMemberCardInfo.ac`, { ...card, cardName: '旧' })
  expect(stale.content).toBe('数据已被其他账号修改')
})

it('counts the coupons that a client can still use', async () => {
  const { db, asOwner } = testShop()
  const { id: clientId } = CLIENTS.member
  const couponCount = async () => {
    const path = `/admin/inner/client/getActivityAssistantInfo.ac?clientId=${clientId}`
    return (await asOwner<Envelope<{ couponCount: number }>>(path)).object.couponCount
  }
  expect(await couponCount()).toBe(3)
  // The sale carries promotion 1, so that coupon no longer counts as usable: 3 less 1 leaves 2.
  bookSale(db, { clientId, promotionId: 1, lines: [seedLine(GOODS.chips, 10)] }, ACCOUNTS.owner)
  expect(await couponCount()).toBe(2)
})

it('hands out only an open card, and each client one number', () => {
  const { db } = testShop()
  const { member, plain, debtor } = CLIENTS
  // No card is saved in this shop yet, and that alone must stop the claim. The row inserted next
  // opens it.
  expect(() => claimCard(db, plain.id)).toThrow('会员卡未开启')
  db.insert('memberCard', { ...card, optimisticLockVersion: 1 })
  expect(claimCard(db, member.id)).toBe(member.serialCardNumber)
  // The plain client asks twice and must get her first number again. The numbers start at ...03
  // because the highest one in the seeded shop ends in 02.
  const numbers = [plain, debtor, plain].map(({ id }) => claimCard(db, id))
  expect(numbers).toEqual(['880000000003', '880000000004', '880000000003'])
})

// Some of these bodies are empty or incomplete; the right has to be refused all the same, before
// the content matters.
it.each([
  [`${CARD}/saveMemberCardInfo.ac`, card],
  [`${CARD}/updateWxMemberCardStatus.ac?status=1`, {}],
  ['/admin/inner/client/member/card/config/saveMemberCardChargeConfig.ac', []],
  ['/admin/inner/client/member/card/changeClientMemberCard.ac', { clientId: 1 }],
  ['/admin/inner/notice/saveEmployeeNotice.ac', { noticeType: 2 }],
])('%s needs its right', async (path, body) => {
  const { db, asSalesperson } = testShop()
  // Viewing alone is granted, to show that it does not permit any of these changes.
  grantOnly(db, ACCOUNTS.salesperson.id, ['marketingManagementView'])
  expect((await asSalesperson(path, body)).content).toContain('权限不足')
})
