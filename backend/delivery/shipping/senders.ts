/*
 * Keeps the addresses from which parcels are sent, and which of them is the default. Reads go
 * through one SELECT and withAddress, so each sender returned carries a complete address that
 * isn't stored. The default is the row with status 1; makeDefault moves it, and both saving and
 * the set-default endpoint use that.
 */
import type { DeliverySender } from '@/domain/documents/delivery/types'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import {
  checkLockVersion,
  ok,
  optionListPage,
  paging,
  refuse,
  rowsPage,
  sliceOf,
} from '../../frame/replies'
import { areaText } from './areaText'

/**
 * Leaves out status, so callers that need the default ask defaultSenderId.
 */
const SENDERS = `
  SELECT id, senderName, senderMobile, senderProvincesId, senderCityId, senderCountyId,
    senderDetailsAddr, optimisticLockVersion
  FROM deliverySenders`

function withAddress(row: DeliverySender): DeliverySender {
  const area = areaText(row.senderProvincesId, row.senderCityId, row.senderCountyId)
  return { ...row, senderCompleteAddr: area + row.senderDetailsAddr }
}

/**
 * Gives the falsy result of the query itself when no row matches, which lets callers add their own
 * refusal with ??.
 */
export function findSender(db: Database, id: number | null | undefined) {
  const row = db.get<DeliverySender>(`${SENDERS} WHERE id = ?`, id)
  return row && withAddress(row)
}

export const defaultSenderId = (db: Database) =>
  db.value<number>('SELECT id FROM deliverySenders WHERE status = 1')

const allSenders = (db: Database) =>
  db.all<DeliverySender>(`${SENDERS} ORDER BY id`).map(withAddress)

const askedSender = ({ db, input }: Call) =>
  findSender(db, input.requiredNumber('id')) ?? refuse('发件信息不存在或已被删除')

/**
 * One statement writes every row: the comparison gives 1 for the chosen id and 0 for the others.
 * With ids 1, 2, 3 and id 2 chosen, the statuses become 0, 1, 0. The id must exist, or no default
 * remains. Lock versions aren't raised.
 */
const makeDefault = (db: Database, id: number) =>
  db.run('UPDATE deliverySenders SET status = (id = ?)', id)

/**
 * Inserts without an id and updates with one, then returns the sender as stored.
 */
function saveSender({ db, input }: Call) {
  const sent = input.json<Partial<DeliverySender>>({
    id: 'number',
    senderName: 'text',
    senderMobile: 'text',
    senderProvincesId: 'number',
    senderCityId: 'number',
    senderCountyId: 'number',
    senderDetailsAddr: 'text',
    optimisticLockVersion: 'number',
  })
  // Texts of spaces alone count as empty and are refused, as is a province of 0. City and county
  // are optional, and 0 is stored as null.
  const row = {
    senderName: sent.senderName?.trim() || refuse('发件人不能为空'),
    senderMobile: sent.senderMobile?.trim() || refuse('联系电话不能为空'),
    senderProvincesId: sent.senderProvincesId || refuse('地区不能为空'),
    senderCityId: sent.senderCityId || null,
    senderCountyId: sent.senderCountyId || null,
    senderDetailsAddr: sent.senderDetailsAddr?.trim() || refuse('详细地址不能为空'),
  }
  if (sent.id) {
    const stored = findSender(db, sent.id) ?? refuse('发件信息不存在或已被删除')
    const version = stored.optimisticLockVersion ?? 0
    // Compared before the write, which then raises the version by one: after a save on version 4
    // the row has 5, and a second save still holding 4 no longer matches.
    checkLockVersion(version, sent.optimisticLockVersion)
    db.update('deliverySenders', stored.id, { ...row, optimisticLockVersion: version + 1 })
  }
  const id = sent.id || db.insert('deliverySenders', row)
  // The first sender becomes the default even when not asked for. Saving the default without the
  // flag leaves it the default.
  if (input.flag('isTacitlyApprove') || !defaultSenderId(db)) makeDefault(db, id)
  return ok(findSender(db, id))
}

export const senderEndpoints = [
  endpoint('/admin/inner/delivery/allDeliverySenders.ac', ({ db }) => allSenders(db)),

  endpoint('/admin/inner/delivery/deliverySenderInfoSelectJSON.ac', ({ db, input }) => {
    // Searched in the joined text, so a key may match name, phone or address. An empty key is
    // found in every text and filters nothing.
    const found = allSenders(db)
      .map(({ id, senderName, senderMobile, senderCompleteAddr }) => ({
        val: id,
        text: [senderName, senderMobile, senderCompleteAddr].join(' '),
      }))
      .filter(({ text }) => text.includes(input.text('searchKey')))
    const page = paging(input.number('page'))
    return { ...optionListPage(sliceOf(found, page), found.length, page), currentPage: page.page }
  }),

  endpoint('/admin/inner/delivery/deliverySenderListJSON.ac', ({ db, input }) => {
    const defaultId = defaultSenderId(db)
    // With the status flag the list shrinks to the default sender alone. Filtering comes before
    // slicing so that the total counts matches only.
    const found = allSenders(db).filter(({ id }) => !input.flag('status') || id === defaultId)
    const page = paging(input.number('page'))
    return rowsPage(sliceOf(found, page), found.length, page)
  }),

  endpoint('/admin/inner/delivery/deliverySenderGet.ac', (call) => ok(askedSender(call))),
  endpoint('/admin/inner/delivery/deliverySenderSave.ac', saveSender),

  endpoint('/admin/inner/delivery/deliverySenderSetDefault.ac', (call) => {
    // askedSender refuses an unknown id first, which keeps makeDefault from clearing every status.
    makeDefault(call.db, askedSender(call).id)
    return ok()
  }),

  endpoint('/admin/inner/delivery/deliverySenderDelete.ac', (call) =>
    call.db.deleteUnlessUsed('deliverySenders', 'id', askedSender(call).id)
      ? ok()
      : refuse('发件信息已被使用'),
  ),
]
