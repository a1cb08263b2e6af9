/*
 * Keeps the shop's customer chat in two tables, one for the staff's chat accounts and one for
 * messages. Lines from customers and staff all go through store, which saves them and gives back
 * the form that browsers get. A client first fetches its account's userSig, then sends it as the
 * token with each further chat request. Messages belong to a staff member and a peer, and their
 * ids give the order of conversations and history.
 */
import { randomUUID } from 'node:crypto'
import {
  FEED_PATH,
  type ChatFeedMessage,
  type Conversation,
} from '@/foundation/browserPlugins/messaging/types'
import type { ChatAccount } from '@/foundation/services/chat/openIM'
import { type Call, endpoint, type Area } from '../frame/area'
import type { Database } from '../frame/database'
import { ok, refuse } from '../frame/replies'
import { companyOf } from './company'
import { feed } from './push'

const SENT = 2
const TEXT = 101

/**
 * A row as the table holds it: the picture is JSON text, and there is no status because no column
 * keeps one.
 */
interface StoredMessage extends Omit<ChatFeedMessage, 'pictureElem' | 'status'> {
  /** JSON text, or nothing. */
  pictureElem: string | null
}

const COLUMNS = 'clientMsgID, sendID, content, contentType, createTime, pictureElem'

/**
 * A null picture leaves the member out altogether, and each message is given the same status.
 */
function toMessage({ pictureElem, ...message }: StoredMessage): ChatFeedMessage {
  const picture = pictureElem === null ? {} : { pictureElem: JSON.parse(pictureElem) as object }
  return { ...message, ...picture, status: SENT }
}

function conversationsOf(db: Database, userId: number): Conversation[] {
  // With max(id) in the query, SQLite takes the plain columns from the row that has the highest
  // id, so each group carries its latest message. The sum counts the rows where isRead is 0.
  const sql = `SELECT peerId, peerName, max(id), sum(isRead = 0) AS unreadCount, ${COLUMNS}
    FROM chatMessages WHERE userId = ? GROUP BY peerId ORDER BY max(id) DESC`
  type Row = StoredMessage & { peerId: string; peerName: string; unreadCount: number }
  return db.all<Row>(sql, userId).map((last) => {
    const { clientMsgID, sendID, content, contentType, createTime, pictureElem } = last
    // Picks the message's own columns, so that peerName and unreadCount don't end up in the JSON
    // of latestMsg.
    const message = { clientMsgID, sendID, content, contentType, createTime, pictureElem }
    return {
      conversationID: `single_${last.peerId}`,
      userID: last.peerId,
      showName: last.peerName,
      unreadCount: last.unreadCount,
      latestMsg: JSON.stringify(toMessage(message)),
      latestMsgSendTime: createTime,
    }
  })
}

/** The messages before `startClientMsgID`, or the newest ones, oldest first. */
function historyOf(
  db: Database,
  userId: number,
  asked: { peerId: string; startClientMsgID: string; count: number },
): ChatFeedMessage[] {
  // Takes the newest rows first so that LIMIT cuts off the old end, then turns them round. With
  // ids 1 to 40 and a count of 15, the first call gives 26 to 40, and one that starts from message
  // 26 gives 11 to 25. An unknown start id makes the comparison NULL, so nothing is found. The
  // history endpoint keeps the count from 1 to 100, and takes 15 when none is given.
  const sql = `SELECT ${COLUMNS} FROM chatMessages
    WHERE userId = :userId AND peerId = :peerId
      AND (:startClientMsgID = '' OR id < (SELECT id FROM chatMessages WHERE clientMsgID = :startClientMsgID))
    ORDER BY id DESC LIMIT :count`
  return db
    .all<StoredMessage>(sql, { userId, ...asked })
    .map(toMessage)
    .reverse()
}

/** Something that a customer and the shop's staff write to each other. */
export interface ChatLine {
  /**
   * The customer, whichever side wrote the line. The sender is handed to store separately.
   */
  peerId: string
  peerName: string
  content: string
  contentType: number
  pictureElem?: object
  /**
   * In milliseconds. The current time is used when it is missing.
   */
  createTime?: number
  /** The sender may have named it already. */
  clientMsgID?: string
}

/**
 * Saves a line once per clientMsgID, so sending it again adds no second row. The result is built
 * from the line as given, not read back from the table.
 */
function store(db: Database, userId: number, sendID: string, line: ChatLine) {
  const { peerId, peerName, content, contentType, createTime = Date.now() } = line
  const pictureElem = line.pictureElem ? JSON.stringify(line.pictureElem) : null
  // An empty id counts as none and gets a random one, which the send endpoint relies on when its
  // field is empty.
  const clientMsgID = line.clientMsgID || randomUUID()
  const message = { clientMsgID, sendID, content, contentType, createTime, pictureElem }
  const isKnown = db.value('SELECT 1 FROM chatMessages WHERE clientMsgID = ?', clientMsgID)
  // A line that the customer sent starts unread, one from the staff starts read.
  const place = { userId, peerId, peerName, isRead: sendID !== peerId }
  if (!isKnown) db.insert('chatMessages', { ...message, ...place })
  return toMessage(message)
}

/** A customer writes to the member of the staff who answers the shop's chat. */
export function receiveMessage(db: Database, line: ChatLine): void {
  const userId = db.value<number>('SELECT userId FROM chatAccounts') ?? refuse('本店还没有客服')
  // The arguments are evaluated first, so the message is stored before it is fed to the staff
  // member.
  feed(db, 'chat', store(db, userId, line.peerId, line), userId)
}

/** That member's own side of the conversation. */
export function answerCustomer(db: Database, line: ChatLine): void {
  // Without a chat account nothing is stored and nothing is refused, unlike for a customer's
  // message.
  const account = db.get<ChatAccount & { userId: number }>('SELECT * FROM chatAccounts')
  if (account) store(db, account.userId, account.imUserId, line)
}

/** Only who has signed in to the chat gets at its messages. */
function chatEndpoint(action: string, answer: (call: Call, account: ChatAccount) => unknown) {
  return endpoint(`${FEED_PATH}/${action}`, (call) => {
    // The token must belong to the signed-in user, so another member's userSig doesn't open the
    // chat.
    const sql = 'SELECT imUserId, userSig FROM chatAccounts WHERE userId = ? AND userSig = ?'
    const account = call.db.get<ChatAccount>(sql, call.user.id, call.input.text('token'))
    return ok(answer(call, account ?? refuse('未登录')))
  })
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
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      userId INTEGER NOT NULL REFERENCES chatAccounts ON DELETE CASCADE,
      peerId TEXT NOT NULL,
      peerName TEXT NOT NULL,
      clientMsgID TEXT NOT NULL UNIQUE,
      sendID TEXT NOT NULL,
      content TEXT NOT NULL,
      contentType INTEGER NOT NULL,
      pictureElem TEXT,
      createTime INTEGER NOT NULL,
      isRead INTEGER NOT NULL
    );`,
  seed(db) {
    // The staff member with the lowest id gets the only seeded account, so the staff must be there
    // before this runs.
    const userId = db.value<number>('SELECT min(id) FROM staff')
    db.insert('chatAccounts', { userId, imUserId: `service_${userId}`, userSig: randomUUID() })
  },
  endpoints: [
    endpoint('/ths/openimv2/zel/tim/getCurrentTim.ac', ({ db, user }) => {
      // Hands out the userSig that the chat endpoints expect as their token, so it can't ask for
      // one itself.
      const sql = 'SELECT imUserId, userSig FROM chatAccounts WHERE userId = ?'
      return ok(db.get<ChatAccount>(sql, user.id) ?? refuse('当前帐号未绑定客服'))
    }),
    chatEndpoint('conversations', ({ db, user }) => conversationsOf(db, user.id)),
    chatEndpoint('history', ({ db, user, input }) =>
      historyOf(db, user.id, {
        peerId: input.text('userID'),
        startClientMsgID: input.text('startClientMsgID'),
        count: Math.min(Math.max(Math.floor(input.number('count') ?? 15), 1), 100),
      }),
    ),
    chatEndpoint('send', ({ db, user, input }, { imUserId }) => {
      const peerId = input.text('recvID')
      // The name comes from an earlier message of the conversation, so staff can answer a customer
      // but not start a conversation.
      const sql = 'SELECT peerName FROM chatMessages WHERE userId = ? AND peerId = ? LIMIT 1'
      const peerName = db.value<string>(sql, user.id, peerId) ?? refuse('顾客不存在')
      const [content, clientMsgID] = [input.text('content'), input.text('clientMsgID')]
      const line = { peerId, peerName, content, clientMsgID, contentType: TEXT }
      return store(db, user.id, imUserId, line)
    }),
    chatEndpoint('read', ({ db, user, input }) => {
      // Marks the whole conversation, which brings its unread count to 0.
      const sql = 'UPDATE chatMessages SET isRead = 1 WHERE userId = ? AND peerId = ?'
      return db.run(sql, user.id, input.text('userID'))
    }),
    chatEndpoint('profile', ({ db }, { imUserId }) => ({
      userID: imUserId,
      faceURL: companyOf(db).logo ?? '',
    })),
  ],
}
