import { randomUUID } from 'node:crypto'
import { html } from 'hono/html'
import { FEED_PATH, type Conversation } from '@/foundation/browserPlugins/messaging/types'
import type { ChatAccount } from '@/foundation/services/chat/openIM'
import { endpoint, type Area } from '../frame/area'
import type { Database } from '../frame/database'
import type { OutsideSection } from '../frame/outside'
import { ok, refuse } from '../frame/replies'
import { feed } from './push'

interface StoredMessage {
  sendID: string
  content: string
  sendTime: number
}

const messageOf = ({ sendID, content, sendTime }: StoredMessage) => ({ sendID, content, sendTime })

function conversationsOf(db: Database, userId: number): Conversation[] {
  const sql = `SELECT sendID, content, max(sendTime) AS sendTime, count(*) AS unreadCount
    FROM chatMessages WHERE userId = ? GROUP BY sendID ORDER BY sendTime DESC`
  return db.all<StoredMessage & { unreadCount: number }>(sql, userId).map((last) => ({
    conversationID: `single_${last.sendID}`,
    showName: last.sendID,
    unreadCount: last.unreadCount,
    latestMsg: JSON.stringify(messageOf(last)),
  }))
}

const customer: OutsideSection = {
  id: 'chat',
  title: '顾客咨询',
  render: ({ form }) =>
    html`<small>应用登录后只连接客服几秒钟，用来读取未读数；之后的消息在下次登录时计入。</small>
      ${form(
        'send',
        '发送给客服',
        html`<input name="sendID" value="王小姐" aria-label="顾客" />
          <input name="content" value="请问还有货吗？[微笑]" aria-label="内容" />`,
      )}`,
  actions: {
    send({ db, input }) {
      const userId = db.value<number>('SELECT userId FROM chatAccounts') ?? refuse('本店还没有客服')
      const [sendID, content] = [input.text('sendID'), input.text('content')]
      if (!sendID || !content) refuse('请填写顾客和内容')
      const message = { sendID, content, sendTime: Date.now() }
      db.insert('chatMessages', { ...message, userId })
      feed(db, 'chat', message, userId)
      return '消息已发送'
    },
  },
}

/** The chat service, and the accounts that the cloud binds to staff there. */
export const chatArea: Area = {
  schema: `
    CREATE TABLE chatAccounts (
      userId INTEGER PRIMARY KEY REFERENCES staff ON DELETE CASCADE,
      imUserId TEXT NOT NULL,
      userSig TEXT NOT NULL
    );
    CREATE TABLE chatMessages (
      userId INTEGER NOT NULL REFERENCES chatAccounts ON DELETE CASCADE,
      sendID TEXT NOT NULL,
      content TEXT NOT NULL,
      sendTime INTEGER NOT NULL
    );`,
  seed(db) {
    const userId = db.value<number>('SELECT min(id) FROM staff')
    db.insert('chatAccounts', { userId, imUserId: `service_${userId}`, userSig: randomUUID() })
  },
  endpoints: [
    endpoint('/ths/openimv2/zel/tim/getCurrentTim.ac', ({ db, user }) => {
      const sql = 'SELECT imUserId, userSig FROM chatAccounts WHERE userId = ?'
      return ok(db.get<ChatAccount>(sql, user.id) ?? refuse('当前帐号未绑定客服'))
    }),
    endpoint(`${FEED_PATH}/conversations`, ({ db, input, user }) => {
      const sql = 'SELECT 1 FROM chatAccounts WHERE userId = ? AND userSig = ?'
      if (!db.get(sql, user.id, input.text('token'))) refuse('未登录')
      return ok(conversationsOf(db, user.id))
    }),
  ],
  outside: [customer],
}
