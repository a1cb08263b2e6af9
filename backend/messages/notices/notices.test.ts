/*
 * Drives the notice endpoints through a test shop and judges delivery by the messages that fans
 * end up with. The cases cover notices sent at once, planned ones, automatic ones and the check
 * for stopped goods. The planned and automatic cases need a list request to make the service catch
 * up, since no other call sends anything there.
 */
import { expect, it } from 'vitest'
import type { Notice, NoticeRow, StoppedGoods } from '@/features/messages/notices/types'
import type { Envelope, RowsPage } from '@/foundation/core/http'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { CLIENTS, DAY } from '../../books/seed/fixed'
import { FANS } from '../../clients/fans'
import { testShop } from '../../testShop'
import { KIND } from './schema'

const PATH = '/push/wechat/zel/componentPushEventRecord'

/**
 * The default notice is complete except for its audience, so a test has to add clientRange or
 * fansRange before a one-off notice is accepted.
 */
function noticedShop() {
  const { db, asOwner, asSalesperson } = testShop()
  const openidOf = (id: number) =>
    db.value<string>('SELECT openid FROM fans WHERE id = ?', id) ?? ''
  const notice = (change: Partial<Notice>): Notice => ({
    businessType: KIND.goods,
    pushFlag: 1,
    pushName: '新品',
    nowSend: 1,
    delayTime: 0,
    pushTime: Date.now(),
    goodsSnList: ['1'],
    ...change,
  })
  return {
    db,
    asOwner,
    openidOf,
    save: (change: Partial<Notice>) => asOwner(`${PATH}/saveOrUpdatePushEvent.ac`, notice(change)),
    saveAsSalesperson: (change: Partial<Notice>) =>
      asSalesperson(`${PATH}/saveOrUpdatePushEvent.ac`, notice(change)),
    list: async (query: object) =>
      (await asOwner<Envelope<RowsPage<NoticeRow>>>(`${PATH}/getPushEventList.ac`, query)).object
        .rows,
    // Messages written by the fan herself are left out. A fan told twice would appear twice, which
    // is what the exact comparisons rely on.
    told: () =>
      db
        .all<{ fanId: number }>('SELECT fanId FROM fanMessages WHERE NOT isHers ORDER BY id')
        .map(({ fanId }) => fanId),
  }
}

it('tells each fan once, and nobody when nobody is chosen', async () => {
  const { save, told, openidOf, saveAsSalesperson } = noticedShop()
  const { linked, free } = FANS
  // Three ways to reach nobody: no range at all, a client range with an empty list, and both
  // ranges with empty lists.
  const nobody: Partial<Notice>[] = [
    {},
    { clientRange: 3, clientRangeIdList: [] },
    { clientRange: 2, clientRangeIdList: [], fansRange: 2, fansRangeIdList: [] },
  ]
  for (const change of nobody) expect((await save(change)).content).toBe('请选择通知对象')
  // This audience would be accepted from the owner, so the refusal comes from the missing right
  // and not from an empty choice.
  expect((await saveAsSalesperson({ fansRange: 1 })).statusCode).toBe(0)
  expect(told()).toEqual([])

  const both = [linked.id, free.id].map(openidOf)
  // The linked fan is chosen twice, through her client and through her openid, yet must be told
  // once. The plain client adds nobody to the expected list.
  const client = { clientRange: 3, clientRangeIdList: [linked.clientId, CLIENTS.plain.id] }
  expect((await save({ ...client, fansRange: 2, fansRangeIdList: both })).statusCode).toBe(1)
  expect(told()).toEqual([linked.id, free.id])
})

it('sends a planned notice once when its time has come, and keeps it from then on', async () => {
  const { db, asOwner, save, list, told } = noticedShop()
  // clientRange 1 reaches fans through their clients, so the free fan is not counted and
  // recipientCount is 1.
  const planned = { nowSend: 0 as const, pushTime: Date.now() + DAY, clientRange: 1 }
  await save(planned)
  const [row] = await list({ pushState: 2 })
  expect(row).toMatchObject({ pushName: '新品', recipientCount: 1 })
  // Saving with an id must change the same row. A second row would make the next comparison fail,
  // as it expects one element.
  await save({ ...planned, id: row?.id, pushName: '改名' })
  expect(await list({ pushState: 2 })).toMatchObject([{ id: row?.id, pushName: '改名' }])
  expect(told()).toEqual([])

  // Time 0 is long past, so the notice is due. The next list request has to send before it reads,
  // or the notice would still show as planned.
  db.run('UPDATE notices SET pushTime = 0')
  expect(await list({ pushState: 2 })).toEqual([])
  expect(await list({ pushState: 3 })).toHaveLength(1)
  // Two list requests have run since the notice fell due, and still there is one message.
  expect(told()).toEqual([FANS.linked.id])
  const deletion = await asOwner(`${PATH}/deletePushEvent.ac`, { id: row?.id })
  expect(deletion.content).toBe('该通知已发送')
})

it('tells a client of her payment by itself, once that is switched on', async () => {
  const { db, save, list, told } = noticedShop()
  // Writes the event row directly, in place of booking a document and letting the database trigger
  // note it.
  const event = () =>
    db.insert('noticeEvents', {
      businessType: KIND.balance,
      clientId: FANS.linked.clientId,
      ordersSn: 'SK1',
      createTime: Date.now(),
    })
  event()
  // This event comes before the notice is switched on. It must not be made up for later, so the
  // final list holds one row and not two.
  expect(await list({ businessType: KIND.balance })).toEqual([])
  // No audience is given: an automatic kind is stored as a standing notice before the audience
  // check is reached.
  await save({ businessType: KIND.balance, nowSend: 0 })
  event()
  expect(await list({ businessType: KIND.balance })).toMatchObject([{ ordersSn: 'SK1' }])
  expect(told()).toEqual([FANS.linked.id])
})

it('names the goods that can no longer be advertised', async () => {
  const { db, asOwner } = noticedShop()
  const { chips, tissue, water } = GOODS
  const ids = [chips, tissue, water].map(({ id }) => id)
  // All three start in the shop. Tissue then leaves the shop and gets 1, water goes out of use
  // while still in the shop and gets 2, and chips passes both tests and is left out.
  db.run('UPDATE skus SET wechatShopOnsaleStatus = 1 WHERE spuId IN (1, 2, 3)')
  db.run('UPDATE skus SET wechatShopOnsaleStatus = 0 WHERE spuId = ?', tissue.id)
  db.run('UPDATE skus SET isOnSale = 0 WHERE spuId = ?', water.id)
  const { object } = await asOwner<Envelope<StoppedGoods[]>>(
    '/admin/inner/goods/getGoodsOffSale.ac',
    { goodsSns: ids.map(String) },
  )
  expect(object.map(({ spuId, goodsIsOnSale }) => [spuId, goodsIsOnSale])).toEqual([
    [tissue.id, 1],
    [water.id, 2],
  ])
})
