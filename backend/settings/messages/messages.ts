/*
 * Gives each staff member a message box in which every message is a row of its own with its own
 * read mark. Rows are written through sendMessage and read back by the caller's id and a message
 * type. The unread counts, the latest message of a type and the full list share one condition, so
 * they agree on which rows are the user's. Service messages join the latest messages but stay out
 * of the type list and the unread total.
 */
import type { LastMessageRow, Message, MessageTypeRow } from '@/features/settings/messages/types'
import { endpoint, type Area, type Call } from '../../frame/area'
import type { Database } from '../../frame/database'
import { readPage } from '../../frame/pages'
import { ok } from '../../frame/replies'

export const MessageType = { service: 0, bulletin: 1, system: 2 } as const

/** What the customer service writes has no list of its own. */
const LISTED_TYPES = [
  { msgTypeId: MessageType.bulletin, msgTypeName: '公司公告' },
  { msgTypeId: MessageType.system, msgTypeName: '系统消息' },
]

type NewMessage = Omit<Message, 'id'> & { msgTypeId: number; bulletinId?: number }

/**
 * The recipient and the time come after the spread, so they win over fields of the same name in
 * the message.
 */
export function sendMessage(db: Database, userId: number, message: NewMessage): void {
  db.insert('messages', { ...message, userId, createTime: Date.now() })
}

/**
 * A query built on this must be given both named parameters, userId and msgTypeId.
 */
const OWN = 'FROM messages WHERE userId = :userId AND msgTypeId = :msgTypeId'

const unreadOf = ({ db, user }: Call, msgTypeId: number) =>
  db.value<number>(`SELECT count(*) ${OWN} AND isRead = 0`, { userId: user.id, msgTypeId }) ?? 0

/**
 * The query yields one row at most, and a type without messages yields an empty array, which drops
 * out when the caller flattens the results. The unread count covers the whole type, not just the
 * latest message.
 */
function latestOf(call: Call, type: Omit<MessageTypeRow, 'unreadMsgCount'>): LastMessageRow[] {
  const { msgTypeId } = type
  const sql = `SELECT contentText, content, createTime ${OWN} ORDER BY id DESC LIMIT 1`
  return call.db
    .all<Message>(sql, { userId: call.user.id, msgTypeId })
    .map((latest) => ({ ...type, ...latest, unReadMessageCount: unreadOf(call, msgTypeId) }))
}

export const messagesArea: Area = {
  schema: `
    CREATE TABLE messages (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      userId INTEGER NOT NULL REFERENCES staff ON DELETE CASCADE,
      msgTypeId INTEGER NOT NULL,
      bulletinId INTEGER REFERENCES bulletins ON DELETE CASCADE,
      name TEXT NOT NULL,
      contentText TEXT,
      content TEXT,
      msgUrl TEXT,
      publicUserName TEXT,
      isRead INTEGER NOT NULL DEFAULT 0,
      createTime INTEGER NOT NULL
    );`,
  // The staff rows must exist by now, as the greeting goes to those found here. It is stored as
  // read, so it adds nothing to the unread counts.
  furnish(db) {
    for (const { id } of db.all<{ id: number }>('SELECT id FROM staff')) {
      sendMessage(db, id, {
        msgTypeId: MessageType.system,
        name: '欢迎使用Corvio',
        content:
          '<p>开单、收款、查库存，<b>一部手机</b>就够了。遇到问题，请在“我的”里联系客服。</p>',
        publicUserName: 'Tavrel',
        isRead: 1,
      })
    }
  },
  endpoints: [
    endpoint('/push/zel/messageMap/getMessageTypeList.ac', (call) =>
      ok(LISTED_TYPES.map((type) => ({ ...type, unreadMsgCount: unreadOf(call, type.msgTypeId) }))),
    ),

    endpoint('/push/zel/message/getUnreadMsgCount.ac', (call) =>
      Response.json(LISTED_TYPES.reduce((sum, type) => sum + unreadOf(call, type.msgTypeId), 0)),
    ),

    endpoint('/push/zel/message/getLastMessageList.ac', (call) => {
      // The service type comes first here, and so heads the reply when it has a message.
      const types = [{ msgTypeId: MessageType.service, msgTypeName: '我的客服' }, ...LISTED_TYPES]
      return { resultObject: types.flatMap((type) => latestOf(call, type)) }
    }),

    endpoint('/push/zel/message/getMessageList.ac', (call) =>
      readPage<Message>(
        call,
        `SELECT id, name, isRead, contentText, content, createTime, msgUrl, publicUserName
         ${OWN} ORDER BY id DESC`,
        { userId: call.user.id, msgTypeId: call.input.requiredNumber('msgTypeId') },
      ),
    ),

    endpoint('/push/zel/message/markRead.ac', ({ db, input, user }) => {
      // Marks a single message by id or a whole type at once; if both are given, rows matching
      // either are marked. The brackets matter: without them, the type alone would match other
      // users' messages.
      const sql = 'UPDATE messages SET isRead = 1 WHERE userId = ? AND (id = ? OR msgTypeId = ?)'
      db.run(sql, user.id, input.number('id'), input.number('msgTypeId'))
      return ok()
    }),
  ],
}
