/*
 * Stores company bulletins with their pictures, as drafts or published. Saving and publishing
 * share one step, which writes the text and then brings the picture relations in line with the ids
 * sent. Publishing goes on to render the bulletin as HTML and puts a copy in the message box of
 * each staff member. Once published, a bulletin refuses changes to its text and pictures, but it
 * can still be deleted.
 */
import { html } from 'hono/html'
import type { Bulletin, BulletinPicture } from '@/features/settings/bulletins/types'
import { endpoint, type Area, type Call } from '../../frame/area'
import { IN_LIST, type Database } from '../../frame/database'
import { readPage } from '../../frame/pages'
import { ok, refuse } from '../../frame/replies'
import { MessageType, sendMessage } from './messages'

type SavedBulletin = Bulletin & { id: number }

const MAX_PICTURES = 5
const MAX_LENGTH = 1000
/**
 * Starts at FROM so that the same condition serves both SELECT and DELETE. It already holds a
 * WHERE, so callers add to it with AND.
 */
const HISTORY = `FROM pictures WHERE module = 'bulletin'`

const pathOf = (action: string) => `/push/zel/bulletinInner/${action}.ac`

const findBulletin = (db: Database, id?: number) =>
  db.get<SavedBulletin>('SELECT * FROM bulletins WHERE id = ?', id)

const picturesOf = (db: Database, bulletinId: number) =>
  db.all<BulletinPicture>(
    `SELECT bulletinPictures.id, imgId, url, name FROM bulletinPictures
     JOIN pictures ON pictures.id = imgId WHERE bulletinId = ? ORDER BY bulletinPictures.id`,
    bulletinId,
  )

/**
 * Relies on refuse not returning: a missing bulletin must stop here, before its isPublished is
 * read.
 */
function checkEditable(db: Database, id?: number): void {
  const { isPublished } = findBulletin(db, id) ?? refuse('此公告已被删除')
  if (isPublished) refuse('已发布的公告不能修改')
}

/** Gives the relation's id. */
function relate(db: Database, bulletinId: number, imgId: number): number {
  const held = picturesOf(db, bulletinId)
  const known = held.find((picture) => picture.imgId === imgId)?.id
  // Relating a picture again gives back the existing relation, so a repeat adds no row and passes
  // even when the bulletin is full.
  if (known) return known
  // HISTORY limits the search to bulletin pictures, so the id of a picture from another module is
  // refused too.
  if (!db.get(`SELECT 1 ${HISTORY} AND id = ?`, imgId)) refuse('图片已被删除')
  // With four held the fifth still goes in; with five held the next is refused.
  if (held.length >= MAX_PICTURES) refuse(`最多可添加${MAX_PICTURES}张图片`)
  return db.insert('bulletinPictures', { bulletinId, imgId })
}

/**
 * Author and time are set anew on each save, so a published bulletin carries the name and moment
 * of its publication, not those of the first draft.
 */
function store({ db, input, user }: Call, isPublished: 0 | 1): SavedBulletin {
  const row = {
    name: input.text('name').trim() || refuse('请填写标题！'),
    content: input.text('content'),
    isPublished,
    publicUserName: user.name,
    publicTime: Date.now(),
  }
  if (row.content.length > MAX_LENGTH) refuse(`内容不能超过${MAX_LENGTH}个字`)
  // A missing or zero id means a new bulletin.
  const sentId = input.number('id')
  if (sentId) {
    // Must come before the update, which overwrites isPublished: saving a published bulletin as a
    // draft would otherwise take its publication back.
    checkEditable(db, sentId)
    db.update('bulletins', sentId, row)
  }
  const id = sentId || db.insert('bulletins', row)
  const imgIds = input.list('imgIds').map(Number)
  const others = `DELETE FROM bulletinPictures WHERE bulletinId = ? AND imgId NOT ${IN_LIST}`
  // Dropped pictures go before new ones are related, to free their places. If 1 to 5 are held and
  // 2 to 6 are sent, picture 1 is removed first, and 6 then finds only four held.
  db.run(others, id, JSON.stringify(imgIds))
  for (const imgId of imgIds) relate(db, id, imgId)
  return { ...row, id }
}

function tellColleagues({ db, user }: Call, { id, name, content }: SavedBulletin): void {
  // The html tag escapes what is put into it, so markup typed into a bulletin shows as plain text.
  // Each line becomes its own paragraph, and empty content gives one empty paragraph.
  const lines = (content ?? '').split('\n').map((line) => html`<p>${line}</p>`)
  const pictures = picturesOf(db, id).map(({ url }) => html`<img src="${url}" alt="" />`)
  const message = {
    msgTypeId: MessageType.bulletin,
    bulletinId: id,
    name,
    contentText: content || name,
    content: [...lines, ...pictures].join(''),
    publicUserName: user.name,
  }
  for (const colleague of db.all<{ id: number }>('SELECT id FROM staff')) {
    // The publisher's own copy starts as read, so publishing does not raise her own unread count.
    sendMessage(db, colleague.id, { ...message, isRead: Number(colleague.id === user.id) })
  }
}

export const bulletinsArea: Area = {
  schema: `
    CREATE TABLE bulletins (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      name TEXT NOT NULL,
      content TEXT NOT NULL,
      isPublished INTEGER NOT NULL,
      publicUserName TEXT NOT NULL,
      publicTime INTEGER NOT NULL
    );
    CREATE TABLE bulletinPictures (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      bulletinId INTEGER NOT NULL REFERENCES bulletins ON DELETE CASCADE,
      imgId INTEGER NOT NULL REFERENCES pictures ON DELETE CASCADE
    );`,
  endpoints: [
    endpoint(pathOf('bulletinInnerListJSON'), 'bulletin', (call) =>
      readPage(call, 'SELECT * FROM bulletins ORDER BY id DESC', {}),
    ),

    endpoint(pathOf('bulletinInnerGet'), 'bulletin', ({ db, input }) => {
      const id = input.requiredNumber('id')
      return ok({ bulletin: findBulletin(db, id), images: picturesOf(db, id) })
    }),

    endpoint(pathOf('bulletinInnerSaveOrUpdate'), 'bulletinEdit', (call) => ok(store(call, 0))),

    endpoint(pathOf('publishBulletin'), 'bulletinEdit', (call) => {
      const bulletin = store(call, 1)
      // Runs after store because it reads the pictures from the database, where the relations must
      // already be in place.
      tellColleagues(call, bulletin)
      return ok(bulletin)
    }),

    endpoint(pathOf('bulletinInnerDelete'), 'bulletinEdit', ({ db, input }) => {
      // Picture relations and the messages sent out refer to the bulletin with ON DELETE CASCADE,
      // so where foreign keys are enforced they disappear with it.
      db.run('DELETE FROM bulletins WHERE id = ?', input.requiredNumber('id'))
      return ok()
    }),

    endpoint(pathOf('relateAlbum'), 'bulletinEdit', ({ db, input }) => {
      const bulletinId = input.requiredNumber('bulletinId')
      checkEditable(db, bulletinId)
      return { resultObject: { id: relate(db, bulletinId, input.requiredNumber('imgId')) } }
    }),

    endpoint(pathOf('deleteImgRelate'), 'bulletinEdit', ({ db, input }) => {
      const id = input.requiredNumber('albumId')
      const bulletinId = db.value<number>(
        'SELECT bulletinId FROM bulletinPictures WHERE id = ?',
        id,
      )
      // A relation that is already gone has no bulletin to check. The DELETE then matches nothing
      // and the reply is the same as for a removal.
      if (bulletinId) checkEditable(db, bulletinId)
      db.run('DELETE FROM bulletinPictures WHERE id = ?', id)
      return { status: 1 }
    }),

    endpoint('/push/zel/uploadImg/hisImagineListJSON.ac', 'bulletinEdit', (call) =>
      readPage(call, `SELECT id, url, name ${HISTORY} ORDER BY id DESC`, {}),
    ),

    endpoint('/push/zel/uploadImg/delHisImagine.ac', 'bulletinEdit', ({ db, input }) => {
      const imgId = input.requiredNumber('imgId')
      const published = `SELECT 1 FROM bulletinPictures JOIN bulletins ON bulletins.id = bulletinId
        WHERE imgId = ? AND isPublished`
      // Only published bulletins hold a picture back. One used in drafts alone can be deleted, and
      // its relations follow by cascade.
      if (db.get(published, imgId)) refuse('图片已被引用')
      db.run(`DELETE ${HISTORY} AND id = ?`, imgId)
      return ok()
    }),
  ],
}
