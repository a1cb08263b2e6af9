/*
 * Stores the WeChat side of the clients: fans, the messages sent to them, invitations to follow,
 * and followers of the assistant. A fan stands alone until her `clientId` is set, whereas an
 * assistant follower is keyed by the client from the start. `followAssistant` writes that follower
 * row, `followsOf` reads it back together with the linked fan, and the unsubscribe endpoint
 * deletes it. `fansArea` hands the tables, the seed and the endpoints to the rest of the backend.
 */
import { randomUUID } from 'node:crypto'
import { findClient, readClient } from '../books/clients'
import { CLIENTS, DAY } from '../books/seed/fixed'
import { type Area, endpoint } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'

export interface Fan {
  id: number
  /** WeChat's name for her. */
  openid: string
  nickname: string
  subscribeTime: number
  /**
   * Null until she is linked. The column is UNIQUE, so a client has at most one fan, and deleting
   * the client sets it back to null.
   */
  clientId: number | null
}

/**
 * Seeded as fans without a client. Their order here sets how long ago each subscribed.
 */
const NICKNAMES = [
  '南门小陈',
  '阿芳批发',
  '快乐的鱼',
  '福满多采购',
  '小雨',
  '老周',
  '春风十里',
  '甜甜妈妈',
  '城东杂货',
  '远方',
  '大林',
  '晴天',
  '青青草',
  '一路顺风',
  '小幸运',
  '木子',
  '海阔天空',
  '豆豆',
  '静待花开',
  '向日葵',
  '平安是福',
]

/** The fans that tests and journeys may rely on. Only the first is linked to a client. */
export const FANS = {
  linked: { id: 1, nickname: '秀英小铺', clientId: CLIENTS.member.id },
  free: { id: 2, nickname: '好邻居老板' },
}

/**
 * The given fields are spread last, so a caller's `openid` or `subscribeTime` replaces the
 * generated one. Without a `clientId` the fan starts unlinked.
 */
export function addFan(db: Database, fan: { nickname: string } & Partial<Fan>): number {
  return db.insert('fans', { openid: `o${randomUUID()}`, subscribeTime: Date.now(), ...fan })
}

export const findFan = (db: Database, id: number) =>
  db.get<Fan>('SELECT * FROM fans WHERE id = ?', id)

export const fanOfClient = (db: Database, clientId: number) =>
  db.get<Fan>('SELECT * FROM fans WHERE clientId = ?', clientId)

/** What arrives in her WeChat from the official account: a notice, a reply, a shared page. */
export const tellFan = (db: Database, fanId: number, content: string) =>
  db.insert('fanMessages', { fanId, content, sendTime: Date.now() })

/** What a client's record tells of WeChat. */
export function followsOf(db: Database, clientId: number | undefined) {
  // An undefined or zero `clientId` skips both lookups, and both parts of the answer become null.
  const fan = clientId && fanOfClient(db, clientId)
  const sql = 'SELECT unionid, clientId, assistantId FROM assistantFollowers WHERE clientId = ?'
  return {
    assistantClientDTO: (clientId && db.get(sql, clientId)) || null,
    componentUserDTO: fan ? { componentUserId: fan.id } : null,
  }
}

/** She accepts the card that `invitateClientAttention.ac` has made. */
export const followAssistant = (db: Database, clientId: number) =>
  db.run(
    'INSERT OR REPLACE INTO assistantFollowers (clientId, unionid, assistantId) VALUES (?, ?, 1)',
    ...[clientId, `u${randomUUID()}`],
  )

/** Clients in WeChat: fans of the official account, and followers of the maker's assistant. */
export const fansArea: Area = {
  schema: `
    CREATE TABLE fans (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      openid TEXT NOT NULL UNIQUE,
      nickname TEXT NOT NULL,
      subscribeTime INTEGER NOT NULL,
      clientId INTEGER UNIQUE REFERENCES clients ON DELETE SET NULL
    );
    CREATE TABLE fanMessages (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      fanId INTEGER NOT NULL REFERENCES fans ON DELETE CASCADE,
      content TEXT NOT NULL,
      sendTime INTEGER NOT NULL,
      isHers INTEGER NOT NULL DEFAULT 0
    );
    CREATE TABLE clientInvitations (
      clientId INTEGER PRIMARY KEY REFERENCES clients ON DELETE CASCADE,
      sign TEXT NOT NULL
    );
    CREATE TABLE assistantFollowers (
      clientId INTEGER PRIMARY KEY REFERENCES clients ON DELETE CASCADE,
      unionid TEXT NOT NULL,
      assistantId INTEGER NOT NULL
    );`,
  resets: [{ client: ['fans'] }],
  // The fixed fans carry their own ids, 1 and 2, and must go in first: ids drawn for the nicknames
  // would otherwise take those numbers. Subscription times step back a day at a time from one
  // `now`: the fixed fans at one and two days ago, the nicknames from three days ago on.
  seed(db) {
    const now = Date.now()
    const known = Object.values(FANS)
    known.forEach((fan, index) => addFan(db, { ...fan, subscribeTime: now - index * DAY - DAY }))
    NICKNAMES.forEach((nickname, index) =>
      addFan(db, { nickname, subscribeTime: now - (index + 3) * DAY }),
    )
  },
  endpoints: [
    endpoint('/assistantClient/invitateClientAttention.ac', 'clientView', ({ db, input }) => {
      const client = findClient(db, input.number('clientId')) ?? refuse('客户不存在')
      const sign = randomUUID()
      // `clientId` is the primary key, so a new invitation replaces the client's earlier one and
      // its `sign`.
      db.run('INSERT OR REPLACE INTO clientInvitations VALUES (?, ?)', client.id, sign)
      return ok({ shareDate: String(Date.now()), sign })
    }),
    endpoint('/assistantClient/unSubscribe.ac', 'clientEdit', ({ db, input }) => {
      const { clientId, unionid } = input.jsonWith<{ clientId: number; unionid: string }>(
        { clientId: 'number', unionid: 'text' },
        ...(['clientId', 'unionid'] as const),
      )
      const sql = 'DELETE FROM assistantFollowers WHERE clientId = ? AND unionid = ?'
      // Client and `unionid` must both match. When no row is deleted, as on a second call, the
      // reply is a refusal.
      return db.run(sql, readClient(db, Number(clientId)).id, unionid) ? ok() : refuse('未关注')
    }),
  ],
}
