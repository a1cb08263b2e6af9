/*
 * Tests the staff endpoints and the limits they set, each time in a shop of its own from
 * `testShop`. Requests are made as the owner or the salesperson, and the tests look at the replies
 * and at the database. Several first narrow a member's scope or rights directly in the tables and
 * then show what she is refused. The others cover deletion, a new colleague's settings and saves
 * that send only some fields.
 */
import { expect, it } from 'vitest'
import type { Envelope } from '@/foundation/core/http/replies'
import { ALL_RIGHTS } from '@/foundation/core/constants/rights'
import { GOODS } from '../../books/catalogue/seed/fixedGoods'
import { bookDocument, changeHeader, readDocument } from '../../books/documents'
import { SETTLEMENT_ACCOUNTS, STOREHOUSES, STORES } from '../../books/seed/fixed'
import { ACCOUNTS } from '../../session/accounts'
import { DEFAULT_ROLES, grantOnly, rightsOf } from '../../session/rights'
import { testShop } from '../../testShop'
import { idsOf } from '../roles/rightTree'

const { owner, salesperson } = ACCOUNTS
/**
 * Returns path and form as a pair to be spread into a request. The member travels as JSON text,
 * while roles, store, flags and password are separate form fields and go into `more`.
 */
const save = (companyUser: object, more = {}) =>
  [
    '/admin/pubuser/userSaveOrUpdate.ac',
    { companyUser: JSON.stringify(companyUser), ...more },
  ] as const

/**
 * Columns that hold a member to the southern store for viewing, editing and stock.
 */
const ONLY_SOUTH = {
  homeStoreId: STORES.south.id,
  viewOtherComStore: 0,
  editOtherComStore: 0,
  viewOtherStorehouse: 0,
}

it('holds a member to her store', async () => {
  const { db, asSalesperson: ask } = testShop()
  // Written straight into the table, so that this test does not depend on the save endpoint.
  db.update('staff', salesperson.id, ONLY_SOUTH)

  expect(await ask('/admin/inner/storehouse/allStorehouseJSON.ac?filterComStore=1')).toMatchObject([
    { id: STOREHOUSES.south.id },
  ])
  const { rows } = await ask<{ rows: { id: number }[] }>(
    '/admin/inner/finance/account/allAccount.ac?filterComStore=1',
  )
  expect(rows.map(({ id }) => id)).toContain(SETTLEMENT_ACCOUNTS.southCash.id)
  // The southern cash account would also appear in an unfiltered list, so the absence of another
  // account is what proves the filter.
  expect(rows.map(({ id }) => id)).not.toContain(SETTLEMENT_ACCOUNTS.bank.id)
  // `toEqual` allows no further entries: she finds nobody but herself.
  expect(await ask('/admin/pubuser/userSelectJSONFilterComStore.ac')).toEqual({
    optionList: [{ val: salesperson.id, text: salesperson.name }],
  })

  // In SQLite the comparison `(storeId = 2)` yields 1 or 0, so one query gives the sales of her
  // store for true and those of other stores for false.
  const sales = (isOwn: boolean) =>
    db.all<{ ordersSn: string }>(
      `SELECT ordersSn FROM documents WHERE kind = 'sale' AND (storeId = 2) = ?`,
      isOwn,
    )
  expect(await ask('/admin/inner/sale/wholesaleOrdersListJSON.ac')).toMatchObject({
    records: sales(true).length,
  })
  // The row itself serves as the form, since its only column has the name of the field that the
  // endpoint reads.
  expect(await ask('/admin/inner/sale/wholesaleOrdersGet.ac', sales(false)[0])).toMatchObject({
    content: '没有查看其他门店单据的权限',
  })
  // The booking functions are called without an endpoint here, to show that they check the store
  // themselves. `toThrow` with a text looks for it within the message.
  const actor = { id: salesperson.id, scope: { edit: STORES.south.id } }
  expect(() =>
    bookDocument(db, { kind: 'sale', storehouseId: STOREHOUSES.main.id }, actor),
  ).toThrow('其他门店')
  expect(() =>
    changeHeader(db, readDocument(db, sales(false)[0]!.ordersSn), { remark: '改' }, actor),
  ).toThrow('其他门店')
})

it("shows her no other store's documents or stock by a side door", async () => {
  const { db, asOwner, asSalesperson: ask } = testShop()
  db.update('staff', salesperson.id, ONLY_SOUTH)
  // With all rights granted, only the store scope is left as a reason for a refusal.
  grantOnly(db, salesperson.id, ALL_RIGHTS)
  // Finds a document of store 1, which is not hers.
  const other = (kind: string) =>
    db.value('SELECT ordersSn FROM documents WHERE kind = ? AND storeId = 1 AND state = 2', kind)
  const stock = { goodsSn: GOODS.speaker.goodsSn, storehouseId: STOREHOUSES.main.id }

  // Each entry is a path below `/admin/inner/` with a form that asks for something of the other
  // store.
  for (const [path, form] of Object.entries({
    'sale/wholesaleOrdersGetForMobilePrint': { ordersSn: other('sale') },
    'orders/purchase/addPrintCounts': { orderSn: other('purchase') },
    'finance/banlance/record/clientRecordPrint': { businessSn: other('receipt') },
    'pay/getFastReceipt': { receiptSn: other('quickReceipt') },
    'goods/goodssn/goodsSnListJSONForSnlistEdit': { ordersSn: other('sale') },
    'goods/goodssn/goodsSnListJSONForSnlistEditNew': stock,
    'batch/getBatchGoodsStoredList': stock,
    'storehouse/getGoodsListStoredCount': { goodsList: JSON.stringify([stock]) },
  })) {
    // The path is given as the message, so a failure tells which entry of the loop it was.
    expect((await ask(`/admin/inner/${path}.ac`, form)).content, path).toMatch(/查看其他门店/)
  }

  const serials = ['/admin/inner/goods/goodssn/goodsSnListJSON.ac', stock] as const
  // These requests give an empty result instead of a refusal. The owner's reply is checked first,
  // because an empty list proves something only where there is something to find.
  expect((await asOwner(...serials)).object).not.toEqual([])
  expect((await ask(...serials)).object).toEqual([])
  expect(await ask('/admin/inner/storehouse/getGoodsStoredCountInfo.ac', stock)).toEqual([])
  const log = ['/admin/inner/log/queryOrdersOperationLogs.ac', { orderSn: other('sale') }] as const
  // The same pair of checks for the log: the owner finds entries, the salesperson none.
  expect(await asOwner(...log)).not.toMatchObject({ object: { rows: [] } })
  expect(await ask(...log)).toMatchObject({ object: { rows: [] } })

  // Without a warehouse, the picker sums those of her store.
  const sql = 'SELECT total(number) FROM stock WHERE goodsId = ? AND storehouseId = ?'
  // The expected number is the stock of the southern warehouse alone. `total` gives 0 instead of
  // null if no row matches.
  expect(
    await ask('/admin/inner/goods/es/searchGoods.ac', { goodsSns: GOODS.water.goodsSn }),
  ).toMatchObject({ optionList: [{ number: db.value(sql, GOODS.water.id, STOREHOUSES.south.id) }] })
})

it('lets nobody give or take over more than she has', async () => {
  const { db, asOwner, asSalesperson: ask } = testShop()
  // She may manage members and roles but has no other right, so a manager's role goes beyond hers.
  grantOnly(db, salesperson.id, ['userMan', 'roleManEdit'])
  db.update('staff', salesperson.id, ONLY_SOUTH)
  // Taken before the attempts, for the comparison at the end.
  const before = rightsOf(db, salesperson.id)
  const roleId = db.value('SELECT roleId FROM staffRoles WHERE userId = ?', salesperson.id)
  const asHer = { roleIds: roleId, storeId: STORES.south.id, password: 'X' }
  // `more` is spread last, so a test can replace one of her own values, such as `roleIds` or
  // `storeId`, and leave the rest within her reach.
  const hire = (userName: string, more = {}) =>
    save({ userName, realName: userName, status: 2, settingT: true }, { ...asHer, ...more })
  const asManager = { roleIds: DEFAULT_ROLES.manager.id }
  const herself = { id: salesperson.id, realName: '李', settingT: true, optimisticLockVersion: 0 }
  // The owner hires two members who each exceed the salesperson in one way: the first by role, the
  // second by seeing other stores.
  await asOwner(...hire('boss', asManager))
  await asOwner(...hire('roamer', { viewOtherComStore: true }))
  const reset = (userName: string) =>
    ask('/admin/pubuser/resetPass.ac', {
      userId: db.value('SELECT id FROM staff WHERE userName = ?', userName),
      newPass: 'Y',
    })

  // She tries to give herself or a new member a manager's role, to hire somebody without a store
  // or with sight of other warehouses, to take over both accounts, and to add a right to her own
  // role.
  for (const reply of [
    await ask(...save(herself, { ...asHer, ...asManager })),
    await ask(...hire('friend', asManager)),
    await ask(...hire('friend', { storeId: '' })),
    await ask(...hire('friend', { viewOtherStorehouse: true })),
    await reset('boss'),
    await reset('roamer'),
    await ask('/admin/pubuser/roleSaveOrUpdate.ac', {
      role: JSON.stringify({ roleId, roleName: '人事' }),
      resources: idsOf(['financeManView']),
    }),
  ]) {
    expect(reply.content).toMatch(/不能授予|权限高于自己/)
  }
  // A save stores the roles before it checks them, so this shows that the refusal has undone them.
  expect(rightsOf(db, salesperson.id)).toEqual(before)
  // The same requests within her own reach succeed, so the refusals above were due to what went
  // beyond it.
  expect(await ask(...hire('friend'))).toMatchObject({ statusCode: 1 })
  expect(await reset('friend')).toMatchObject({ statusCode: 1 })
})

it('lets the registrant widen a scope that she has narrowed', async () => {
  const { db, asOwner } = testShop()
  // Now the scope she asks for is wider than her own. Only the registrant's exception in
  // `exceedsUser` lets the save through.
  db.update('staff', owner.id, ONLY_SOUTH)
  const herself = { id: owner.id, realName: '陈', settingT: true, optimisticLockVersion: 0 }
  expect(await asOwner(...save(herself, { editOtherComStore: true }))).toMatchObject({
    statusCode: 1,
  })
})

it('lets nobody else change the registrant, nor herself lock her out', async () => {
  const { db, asOwner, asSalesperson } = testShop()
  grantOnly(db, salesperson.id, ['userMan'])
  // Both users send this same request: the salesperson is refused because it concerns the
  // registrant, the owner because she would disable herself.
  const disabled = save({ id: owner.id, realName: '陈', settingT: false, optimisticLockVersion: 0 })
  // Covers saving, resetting, deleting and the first step of a number change. That last one finds
  // the member by phone number, for which the owner's user name serves.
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
  // With `status` 1 she has no sub-account, so the save needs no roles, user name or password.
  const member = await asOwner<Envelope<{ user: { id: number } }>>(
    ...save({ realName: '小王', status: 1, settingT: true }, { storeId }),
  )
  const deleteStore = async (id: number) =>
    (await asOwner('/admin/comstore/comStoreDelete.ac', { id })).statusCode
  const deleteMember = async (id: number) =>
    (await asOwner('/admin/pubuser/userDelete.ac', { id })).statusCode

  // The new store is still the new member's, and the other two are in use in the shop's data, so
  // none can go.
  expect([
    await deleteStore(storeId),
    await deleteStore(STORES.south.id),
    await deleteMember(salesperson.id),
  ]).toEqual([0, 0, 0])
  // The order matters: deleting the member first is what frees her store. Array elements are
  // awaited one after the other.
  expect([await deleteMember(member.object.user.id), await deleteStore(storeId)]).toEqual([1, 1])
})

it('lets a new colleague start with the personal settings that the owner started with', async () => {
  const { db, asOwner } = testShop()
  const hired = { userName: 'new', realName: '新同事', status: 2, settingT: true }
  await asOwner(...save(hired, { roleIds: DEFAULT_ROLES.salesperson.id, password: 'X' }))
  const sql = `
    SELECT configValue FROM userConfig JOIN staff ON staff.id = userId
    WHERE configKey = 'businessConfig' AND name IN (?, ?)`
  // The query sets no order, but the two rows are only compared with each other, so it does not
  // matter which comes first.
  const [owners, hers] = db.all(sql, owner.name, hired.realName)
  expect(hers).toEqual(owners)
  // If neither row existed, both would be undefined and the comparison above would still pass.
  expect(hers).toBeDefined()
})

it('takes a member out of her store only where a save says so', async () => {
  const { db, asOwner } = testShop()
  // One flag is 1 so that a save which wrongly reset the flags would show; with all at 0 it would
  // go unnoticed.
  const reach = { ...ONLY_SOUTH, viewOtherStorehouse: 1 }
  db.update('staff', salesperson.id, reach)
  const roleIds = db.value('SELECT roleId FROM staffRoles WHERE userId = ?', salesperson.id)
  // Each save raises the lock version by one, so the first call passes 0 and the second 1.
  const rename = (optimisticLockVersion: number, more = {}) =>
    asOwner(
      ...save(
        { id: salesperson.id, realName: '李', status: 2, settingT: true, optimisticLockVersion },
        { roleIds, ...more },
      ),
    )
  expect(await rename(0)).toMatchObject({ object: { storeUser: { storeId: STORES.south.id } } })
  // Neither the store nor the flags were sent, so all must be as before.
  expect(db.get('SELECT * FROM staff WHERE id = ?', salesperson.id)).toMatchObject(reach)
  const storeUser = { storeId: null }
  // An empty `storeId` is sent this time, and that takes her out of the store.
  expect(await rename(1, { storeId: '' })).toMatchObject({ object: { storeUser } })
})
