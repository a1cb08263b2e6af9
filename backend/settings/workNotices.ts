/*
 * Stores the settings of each kind of notice as one JSON row and serves them to the admin screens
 * for listing, reading and saving. The number of the kind is the id of its row, so a kind has at
 * most one row. KINDS splits the kinds between two models: listing and saving go by it, while
 * reading goes by the kind alone. A kind without a row is listed as switched off.
 */
import type { AnyNotice, ListedNotice, NoticeModel } from '@/features/settings/workNotices/types'
import { type Area, type Call, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import type { Shape } from '../frame/shapes'

const KINDS: Record<NoticeModel, number[]> = { 1: [1, 2, 3, 4, 5, 6, 16], 2: [7, 17] }

/** On in a new company: stock warnings and revoked documents, for the owner's role. */
const ON_AT_FIRST = [2, 5]
const OWNER_ROLE = 1

type StoredNotice = Partial<AnyNotice> & { noticeId: number }

/**
 * The row's id is laid over anything of that name in the JSON, so noticeId is always the key. A
 * kind without a row gives undefined, which callers must allow for.
 */
function findNotice(db: Database, noticeType: number | undefined): StoredNotice | undefined {
  const sql = 'SELECT id, json FROM workNotices WHERE id = ?'
  const row = db.get<{ id: number; json: string }>(sql, noticeType)
  return row && { ...JSON.parse(row.json), noticeId: row.id }
}

const SHAPE: Shape<AnyNotice> = {
  noticeType: 'number',
  noticeSwitch: 'number',
  noticeChannelTypes: ['value'],
  noticeRange: 'number',
  roleOrUserIds: ['value'],
  voiceSwitch: 'number',
  clientItemIds: ['value'],
  sellerIds: ['value'],
  registerSources: ['value'],
  dayThreshold: 'number',
}

const saveNotice =
  (model: NoticeModel) =>
  ({ db, input }: Call) => {
    // noticeId would only repeat the key, so it stays out of the JSON. The row is replaced whole,
    // not merged: a field that was not sent is gone after saving.
    const { noticeId, ...notice } = input.jsonWith<AnyNotice>(SHAPE, 'noticeType')
    const id = Number(notice.noticeType)
    // A type that is no number becomes NaN, which neither list holds, so it is refused too.
    if (!KINDS[model].includes(id)) refuse('没有这种通知')
    db.run('INSERT OR REPLACE INTO workNotices VALUES (?, ?)', id, JSON.stringify(notice))
    return ok(undefined, '保存成功')
  }

function listNotices({ db, input }: Call) {
  // Whatever is sent other than 2, or nothing at all, lists the kinds of model 1.
  const kinds = KINDS[input.number('noticeModel') === 2 ? 2 : 1]
  return ok(
    kinds.map((noticeType): ListedNotice => {
      return { noticeType, noticeSwitch: findNotice(db, noticeType)?.noticeSwitch ?? 0 }
    }),
  )
}

const readNotice = ({ db, input }: Call) => ok(findNotice(db, input.number('noticeType')))

const PATH = '/admin/inner/notice'

/** Which notices the staff get of the business and of clients. */
export const workNoticesArea: Area = {
  // The id is the kind of notice.
  schema: 'CREATE TABLE workNotices (id INTEGER PRIMARY KEY, json TEXT NOT NULL);',
  furnish(db) {
    for (const noticeType of ON_AT_FIRST) {
      const notice = {
        noticeType,
        noticeSwitch: 1,
        noticeChannelTypes: [1],
        voiceSwitch: 0,
        noticeRange: 1,
        roleOrUserIds: [OWNER_ROLE],
      }
      db.insert('workNotices', { id: noticeType, json: JSON.stringify(notice) })
    }
  },
  endpoints: [
    // The goods editor tells how many of them warn of its goods.
    endpoint(`${PATH}/queryNoticeList.ac`, listNotices),
    endpoint(`${PATH}/getEmployeeNotice.ac`, 'noticeEdit', readNotice),
    endpoint(`${PATH}/getClientNotice.ac`, 'noticeEdit', readNotice),
    endpoint(`${PATH}/saveEmployeeNotice.ac`, 'noticeEdit', saveNotice(1)),
    endpoint(`${PATH}/saveClientNotice.ac`, 'noticeEdit', saveNotice(2)),
  ],
}
