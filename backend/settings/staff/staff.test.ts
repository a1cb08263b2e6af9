import { expect, it } from 'vitest'
import type { Envelope } from '@/foundation/core/http/replies'
import { bookDocument, changeHeader, readDocument } from '../../books/documents'
import { SETTLEMENT_ACCOUNTS, STOREHOUSES, STORES } from '../../books/seed/fixed'
import { ACCOUNTS } from '../../session/accounts'
import { grantOnly } from '../../session/rights'
import { testShop } from '../../testShop'

const { owner, salesperson } = ACCOUNTS
const save = (companyUser: object, more = {}) =>
  [
    '/admin/pubuser/userSaveOrUpdate.ac',
    { companyUser: JSON.stringify(companyUser), ...more },
  ] as const

it('holds a member to her store', async () => {
  const { db, asSalesperson: ask } = testShop()
  const scope = { viewOtherComStore: 0, editOtherComStore: 0, viewOtherStorehouse: 0 }
  db.update('staff', salesperson.id, { homeStoreId: STORES.south.id, ...scope })

  expect(await ask('/admin/inner/storehouse/allStorehouseJSON.ac?filterComStore=1')).toMatchObject([
    { id: STOREHOUSES.south.id },
  ])
  const { rows } = await ask<{ rows: { id: number }[] }>(
    '/admin/inner/finance/account/allAccount.ac?filterComStore=1',
  )
  expect(rows.map(({ id }) => id)).toContain(SETTLEMENT_ACCOUNTS.southCash.id)
  expect(rows.map(({ id }) => id)).not.toContain(SETTLEMENT_ACCOUNTS.bank.id)
  expect(await ask('/admin/pubuser/userSelectJSONFilterComStore.ac')).toEqual({
    optionList: [{ val: salesperson.id, text: salesperson.name }],
  })

  const sales = (isOwn: boolean) =>
    db.all<{ ordersSn: string }>(
      `SELECT ordersSn FROM documents WHERE kind = 'sale' AND (storeId = 2) = ?`,
      isOwn,
    )
  expect(await ask('/admin/inner/sale/wholesaleOrdersListJSON.ac')).toMatchObject({
    records: sales(true).length,
  })
  expect(await ask('/admin/inner/sale/wholesaleOrdersGet.ac', sales(false)[0])).toMatchObject({
    content: '没有查看其他门店单据的权限',
  })
  const actor = { id: salesperson.id, scope: { edit: STORES.south.id } }
  expect(() =>
    bookDocument(db, { kind: 'sale', storehouseId: STOREHOUSES.main.id }, actor),
  ).toThrow('其他门店')
  expect(() =>
    changeHeader(db, readDocument(db, sales(false)[0]!.ordersSn), { remark: '改' }, actor),
  ).toThrow('其他门店')
})

it('lets nobody else change the registrant, nor herself lock her out', async () => {
  const { db, asOwner, asSalesperson } = testShop()
  grantOnly(db, salesperson.id, ['userMan'])
  const disabled = save({ id: owner.id, realName: '陈', settingT: false, optimisticLockVersion: 0 })
  const replies = [
    await asSalesperson(...disabled),
    await asSalesperson('/admin/pubuser/resetPass.ac', { userId: owner.id, newPass: 'X' }),
    await asSalesperson('/admin/pubuser/userDelete.ac', { id: owner.id }),
    await asSalesperson('/admin/pubuser/getSmsForValidateOldCellphone.ac', {
      oldCellphone: owner.userName,
    }),
  ]
  expect(replies.map(({ content }) => content)).toEqual(Array(4).fill('注册人的帐号只能由本人修改'))
  expect(await asOwner(...disabled)).toMatchObject({ content: '不能停用自己的帐号' })
})

it('deletes a store and a member only while nothing uses them', async () => {
  const { asOwner } = testShop()
  const strComStoreVO = JSON.stringify({ storeName: '城北店', showOrder: 1 })
  const store = await asOwner<Envelope<{ id: number }>>('/admin/comstore/comStoreSaveOrUpdate.ac', {
    strComStoreVO,
  })
  const storeId = store.object.id
  const member = await asOwner<Envelope<{ user: { id: number } }>>(
    ...save({ realName: '小王', status: 1, settingT: true }, { storeId }),
  )
  const deleteStore = async (id: number) =>
    (await asOwner('/admin/comstore/comStoreDelete.ac', { id })).statusCode
  const deleteMember = async (id: number) =>
    (await asOwner('/admin/pubuser/userDelete.ac', { id })).statusCode

  expect([
    await deleteStore(storeId),
    await deleteStore(STORES.south.id),
    await deleteMember(salesperson.id),
  ]).toEqual([0, 0, 0])
  expect([await deleteMember(member.object.user.id), await deleteStore(storeId)]).toEqual([1, 1])
})
