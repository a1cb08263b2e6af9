/*
 * Keeps the list of staff who answer buyers in the shop document imUser, and their accounts in
 * chatAccounts. createTimUser starts the document from the accounts that exist, and updateTimUser
 * refuses to work before that. The list endpoint answers with an array of one record, or an empty
 * one.
 */
import type { ImUserRecord } from '@/features/shop/settingsTypes'
import { randomUUID } from 'node:crypto'
import { type Area, type Call, endpoint } from '../frame/area'
import { ok, refuse } from '../frame/replies'
import { readShopDocument, storeShopDocument } from './documents'

const PATH = '/ths/openimv2/zel/tim'

function saveImUser({ db, input }: Call) {
  const sent = input.json<ImUserRecord>({
    timUserList: [{ tzUserId: 'number', status: 'number' }],
    iconUrl: 'text',
  })
  if (!readShopDocument(db, 'imUser')) refuse('店铺尚未开通客服')
  for (const { tzUserId, status } of sent.timUserList ?? []) {
    // Any status but 1 takes the account away, though the person stays in the stored list.
    if (Number(status) !== 1) db.run('DELETE FROM chatAccounts WHERE userId = ?', tzUserId)
    else {
      // An account that exists already is skipped by OR IGNORE and keeps its userSig.
      db.run(
        'INSERT OR IGNORE INTO chatAccounts (userId, imUserId, userSig) VALUES (?, ?, ?)',
        ...[tzUserId, `service_${tzUserId}`, randomUUID()],
      )
    }
  }
  return ok(storeShopDocument(db, 'imUser', sent))
}

/** Which of the staff answer the micro-shop's buyers. */
export const customerServiceArea: Area = {
  endpoints: [
    endpoint(`${PATH}/getTimList.ac`, ({ db }) =>
      ok([readShopDocument<ImUserRecord>(db, 'imUser')].filter(Boolean)),
    ),
    endpoint(`${PATH}/createTimUser.ac`, 'shopConfigEdit', ({ db }) => {
      const bound = db.all('SELECT userId AS tzUserId, 1 AS status FROM chatAccounts')
      const record = { id: 1, iconUrl: '', timUserList: bound }
      // Repeating the call changes nothing, so an icon and list saved earlier survive.
      if (!readShopDocument(db, 'imUser')) storeShopDocument(db, 'imUser', record)
      return ok()
    }),
    endpoint(`${PATH}/updateTimUser.ac`, 'shopConfigEdit', saveImUser),
  ],
}
