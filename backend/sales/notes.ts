/*
 * Keeps the notes that staff write on sale orders and returns, and sends colleagues a push about
 * them. Reading and writing go through notedOrder(), which finds the order and checks the right to
 * see it before any note is touched. Deleting starts from the note's own id, and pushing only
 * checks which screen is to be opened.
 */
import { readAsked } from '../books/documents'
import { type Call, endpoint, requireRight } from '../frame/area'
import { ok, refuse } from '../frame/replies'
import { sendPush } from '../session/push'

const NOTE_LENGTH = 200

/** What a push may open at a colleague's. Any other screen could show her a page of the sender's own. */
const NOTED_ORDERS = ['eventmenu.saleDetail', 'eventmenu.saleReturnDetail']

/**
 * Notes belong to their document: the foreign key is declared so that they go when it is deleted.
 */
export const notesSchema = `
  CREATE TABLE postils (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    documentId INTEGER NOT NULL REFERENCES documents ON DELETE CASCADE,
    content TEXT NOT NULL,
    handlerId INTEGER NOT NULL REFERENCES staff,
    createTime INTEGER NOT NULL
  );
  CREATE INDEX postilsByDocument ON postils (documentId);
`

/**
 * Shared by the list and by saving, so that a new note comes back in the same form as the listed
 * ones.
 */
const POSTILS = 'SELECT id, content, handlerId, createTime FROM postils'

/** Who may see an order may read and write its notes. */
function notedOrder({ db, input, user }: Call): number {
  // The document has to be read first, because its kind decides which of the two rights is needed.
  const { id, kind } = readAsked({ db, user }, input.text('ordersSn'), 'sale', 'saleReturn')
  requireRight(user, kind === 'sale' ? 'wholesaleOrderView' : 'wholesaleRejectOrderView')
  return id
}

export const noteEndpoints = [
  endpoint('/admin/inner/postil/getPostilList.ac', (call) =>
    ok(call.db.all(`${POSTILS} WHERE documentId = ? ORDER BY id DESC`, notedOrder(call))),
  ),

  endpoint('/admin/inner/postil/saveOrUpdatePostil.ac', (call) => {
    const { db, input, user } = call
    const documentId = notedOrder(call)
    // Trimmed before both checks, so spaces alone count as no message and don't use up the length.
    // 200 characters pass, 201 are refused.
    const content = input.text('content').trim()
    if (!content) refuse('请输入留言信息！')
    if (content.length > NOTE_LENGTH) refuse(`留言不能超过${NOTE_LENGTH}个字`)
    const note = { documentId, content, handlerId: user.id, createTime: Date.now() }
    return ok(db.get(`${POSTILS} WHERE id = ?`, db.insert('postils', note)))
  }),

  endpoint('/admin/inner/postil/deletePostil.ac', ({ db, input, user }) => {
    const id = input.requiredNumber('id')
    // Tells a note that is already gone from one the user may not delete.
    const author =
      db.value('SELECT handlerId FROM postils WHERE id = ?', id) ?? refuse('留言已被删除')
    // Authors need no extra right for their own notes; anybody else's takes deletePostil.
    if (author !== user.id) requireRight(user, 'deletePostil')
    db.run('DELETE FROM postils WHERE id = ?', id)
    return ok()
  }),

  endpoint('/push/sendNoBadgePush.ac', ({ db, input }) => {
    const { path, param } = input.json<{ path: string; param: string }>(
      { path: 'text', param: 'text' },
      'extra',
    )
    if (!NOTED_ORDERS.includes(path)) refuse('不支持的推送')
    const push = { title: input.text('title'), alert: input.text('msgContent'), path, param }
    // Empty parts are dropped, since Number('') is 0 and would address a user 0: "3,,5" reaches 3
    // and 5.
    for (const id of input.text('userIds').split(',').filter(Boolean))
      sendPush(db, push, Number(id))
    return ok()
  }),
]
