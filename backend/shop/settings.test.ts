/*
 * Runs the shop's settings through their endpoints: where payments lead, which client a member is
 * linked to, who is among the visits, and how banners are kept. The payment cases share one shop
 * and build on each other, while each later test makes its own. After a refusal, the tests also
 * read the stored state, to see that nothing has changed.
 */
import type { VisitReply } from '@/features/shop/settingsTypes'
import { describe, expect, it } from 'vitest'
import { balanceAccountId } from '../books/documents'
import { CLIENTS, SETTLEMENT_ACCOUNTS, STOREHOUSES } from '../books/seed/fixed'
import { MEMBERS } from '../clients/members'
import { testShop } from '../testShop'
import { payConfigOf, paymentDefaultsOf } from './payments'

const SHOP = '/admin/shop/wechat/wechatShop'

describe('payments', () => {
  // Made while the cases are being collected, not in a hook, because the table of it.each below
  // already needs db for balanceAccountId.
  const { db, asOwner } = testShop()
  const place = { storehouseId: STOREHOUSES.south.id, accountId: SETTLEMENT_ACCOUNTS.southCash.id }

  it('lead an order to its store’s place, or else to the shop’s', async () => {
    const reply = await asOwner(`${SHOP}/saveWechatShopPayConfig.ac`, {
      codSwitch: 1,
      codDefaultStorehouseId: STOREHOUSES.main.id,
      codDefaultAccountId: null,
      lstStorePayConfig: [{ storeId: 2, payType: 1, ...place }],
    })
    expect(reply.statusCode).toBe(1)
    expect(paymentDefaultsOf(db, 'cod', 2)).toEqual(place)
    // Store 1 has no entry of its own, so both halves come from the shop: its main warehouse, and
    // no account.
    const shopWide = { storehouseId: STOREHOUSES.main.id, accountId: null }
    expect(paymentDefaultsOf(db, 'cod', 1)).toEqual(shopWide)
  })

  // Relies on the place that the case before has saved; run alone, it would have nothing that
  // holds the two back.
  it('keep the warehouse and the account that they lead to', async () => {
    const deletions = [
      `/admin/inner/storehouse/storehouseDelete.ac?id=${place.storehouseId}`,
      `/admin/inner/finance/account/accountDelete.ac?id=${place.accountId}`,
    ]
    const replies = await Promise.all(deletions.map((path) => asOwner(path)))
    // Promise.all keeps the order of its input, so 1409 answers for the warehouse and 1410 for the
    // account.
    expect(replies.map(({ statusCode }) => statusCode)).toEqual([1409, 1410])
  })

  it.each([
    ["a buyer's balance", 'balanceDefaultAccountId', SETTLEMENT_ACCOUNTS.cash.id],
    ["a buyer's money", 'wxpayDefaultAccountId', balanceAccountId(db)],
  ])('do not lead %s astray', async (_, key, accountId) => {
    const reply = await asOwner(`${SHOP}/saveWechatShopPayConfig.ac`, { [key]: accountId })
    expect(reply.content).toContain('余额支付')
    // The account is checked after the document has been stored, so this also demands that a
    // refusal undoes that write.
    expect(payConfigOf(db)).toMatchObject({ [key]: null })
  })
})

it('links a member to one client, and a client to one member', async () => {
  const { db, asOwner, asSalesperson } = testShop()
  const move = (as: typeof asOwner, client: { id: number }) =>
    as(
      `/admin/shop/wechat/memberclient/changeBindMemberClient.ac?memberId=${MEMBERS.wang.id}&clientId=${client.id}`,
    )
  const clientOfMember = () =>
    db.value('SELECT clientId FROM shopMembers WHERE id = ?', MEMBERS.wang.id)

  expect((await move(asOwner, CLIENTS.vip)).content).toBe('该客户已绑定会员,无法绑定')
  // Neither the client who is already taken nor the salesperson's attempt may move the link, which
  // is why the member's first client is still expected next.
  expect((await move(asSalesperson, CLIENTS.plain)).statusCode).not.toBe(1)
  expect(clientOfMember()).toBe(CLIENTS.member.id)
  expect((await move(asOwner, CLIENTS.plain)).statusCode).toBe(1)
  expect(clientOfMember()).toBe(CLIENTS.plain.id)
})

it('lists guests too for whoever may not see phone numbers', async () => {
  const { asSalesperson } = testShop()
  const path = '/admin/shop/wechat/memberlog/memberMallLogListJSON.ac'
  // Beginning at 0 takes in the whole seed. By default the list starts today and would miss the
  // guest of 51 hours ago, one of the two expected.
  const { object } = await asSalesperson<{ object: VisitReply }>(path, { createTimeBegin: 0 })
  const visits = Object.values(object.timeSlsMap ?? {}).flat()
  expect(visits.filter(({ memberId }) => !memberId)).toHaveLength(2)
})

it('keeps banners in their order, with ids of their own and whatever the server’s port', async () => {
  const { asOwner } = testShop()
  const read = async () => {
    type Banner = { id: number; imageUrl: string; showOrder: number }
    const reply = await asOwner<{ object: Banner[] }>(`${SHOP}/getWechatShopMainImageInfo.ac`)
    return reply.object
  }
  const before = await read()
  const added = { showOrder: 1, imageUrl: '//localhost:1234/img/store/goodsAlbum/x' }
  // Makes room at position 1. The new banner is sent last, so it can come first afterwards only by
  // its showOrder.
  const later = before.map((banner) => ({ ...banner, showOrder: banner.showOrder + 1 }))
  await asOwner(`${SHOP}/saveWechatShopMainImageInfo.ac`, [...later, added])
  const after = await read()
  expect(after[0]?.imageUrl).toBe('//localhost/img/store/goodsAlbum/x')
  // The new banner was sent without an id. A set drops duplicates, so its size is right only if
  // that banner got an id no other has.
  expect(new Set(after.map(({ id }) => id)).size).toBe(before.length + 1)
})
