/*
 * Keeps the automatic answers of an official account in one table and picks the one to send. The
 * endpoints list, save and delete rows, while automaticReply reads the same table for a new
 * follower or an incoming message. The type column steers both sides: 1 answers a follower, 3
 * answers a keyword, and 2 is the fallback for other text.
 */
import type { AutoReply, ReplyKind } from '@/features/messages/officialAccount/types'
import { type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { readPage } from '../../frame/pages'
import { ok, refuse } from '../../frame/replies'

const PATH = '/push/wechat/zel/componentAutoReply'
const FOLLOWED = 1
const KEYWORD = 3
/**
 * Any other replayMate, NULL included, falls to the ELSE branch in automaticReply, where it is
 * enough that the text contains the key.
 */
const EXACT = 1

export const repliesSchema = `
  CREATE TABLE autoReplies (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    type INTEGER NOT NULL,
    replayKey TEXT,
    replayMate INTEGER,
    requestType TEXT NOT NULL,
    replayType TEXT NOT NULL,
    replayContent TEXT NOT NULL
  );`

export function seedReplies(db: Database): void {
  const asText = { requestType: 'text', replayType: 'text' }
  db.insert('autoReplies', {
    type: FOLLOWED,
    ...asText,
    replayContent: '感谢关注！<br/>回复“地址”查看门店地址，回复“新品”看最近到货。',
  })
  db.insert('autoReplies', {
    type: KEYWORD,
    replayKey: '地址',
    replayMate: 2,
    ...asText,
    replayContent: '我们在城东批发市场 A 区 12 号，每天 7:00 到 18:00 营业。',
  })
}

function saveReply({ db, input }: Call) {
  const { id, type, replayContent, ...sent } = input.json<AutoReply>({
    id: 'number',
    type: 'number',
    replayKey: 'text',
    replayMate: 'number',
    requestType: 'text',
    replayType: 'text',
    replayContent: 'text',
  })
  if (!replayContent) refuse('请输入消息内容')
  if (type === KEYWORD && !sent.replayKey) refuse('请输入关键词名称')
  // A new reply has no id and compares with 0, which AUTOINCREMENT does not hand out, so one
  // stored follower reply is enough to refuse it. Editing row 1 excludes id 1 and passes.
  const isSecond = 'SELECT 1 FROM autoReplies WHERE type = ? AND id <> ?'
  if (type === FOLLOWED && db.value(isSecond, type, id ?? 0)) refuse('已存在被关注回复')

  const row = {
    type,
    replayContent,
    replayKey: sent.replayKey,
    replayMate: sent.replayMate,
    requestType: sent.requestType ?? 'text',
    replayType: sent.replayType ?? 'text',
  }
  // An UPDATE that matches no row is no error in SQL, so a deleted reply has to be noticed
  // beforehand.
  if (id && !db.value('SELECT 1 FROM autoReplies WHERE id = ?', id)) refuse('该回复已被删除')
  if (id) db.update('autoReplies', Number(id), row)
  return ok({ ...row, id: id ? Number(id) : db.insert('autoReplies', row) }, '保存成功')
}

/** What the account answers by itself. A keyword goes before the reply to any message. */
export function automaticReply(db: Database, asked: { type: ReplyKind; text?: string }) {
  const { type, text = '' } = asked
  if (type === FOLLOWED) return contentOf(db, 'type = 1')
  const byKeyword = `type = ${KEYWORD}
    AND CASE replayMate WHEN ${EXACT} THEN replayKey = :text ELSE instr(:text, replayKey) END`
  // With the seeded key 地址 and mode 2, the text 地址在哪 contains the key and gets the address. The
  // text 你好 matches neither seeded row and goes on to type 2.
  return contentOf(db, byKeyword, { text }) ?? contentOf(db, "type = 2 AND requestType = 'text'")
}

function contentOf(db: Database, condition: string, values: { text?: string } = {}) {
  // The condition becomes part of the SQL itself, so it is built from constants and the incoming
  // text is bound as :text. If several rows match, the lowest id wins.
  const sql = `SELECT replayContent FROM autoReplies WHERE ${condition} ORDER BY id LIMIT 1`
  return db.value<string>(sql, values)
}

export const replyEndpoints = [
  endpoint(`${PATH}/getAutoReplyList.ac`, 'marketingManagementView', (call) => {
    const { type } = call.input.json<{ type: number }>({ type: 'number' })
    const sql = 'SELECT * FROM autoReplies WHERE type = :type ORDER BY id DESC'
    // Without a type the list asks for type 0, not for all types.
    return ok(readPage<AutoReply>(call, sql, { type: type ?? 0 }))
  }),
  endpoint(`${PATH}/saveOrUpdateAutoReply.ac`, 'marketingManagementEdit', saveReply),
  endpoint(`${PATH}/deleteAutoReply.ac`, 'marketingManagementEdit', ({ db, input }) => {
    const isGone = db.run('DELETE FROM autoReplies WHERE id = ?', input.requiredNumber('replyId'))
    return isGone ? ok(undefined, '删除成功') : refuse('该回复已被删除')
  }),
]
