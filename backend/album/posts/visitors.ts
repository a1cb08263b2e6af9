/*
 * Shows the album as a chosen client would see it, and records a view when a post is opened. The
 * choice is kept in visitors, one per shop database, and the render and both actions read it
 * through visitorOf. The list, its count and the check before opening all come from postsFor, so
 * they agree on what is visible.
 */
import { html } from 'hono/html'
import type { Database } from '../../frame/database'
import type { OutsideSection } from '../../frame/area'
import { refuse } from '../../frame/replies'
import { type StoredPost, toPostRow } from './read'

/** Who is looking at each shop's album. Without a client, a passer-by. */
const visitors = new WeakMap<Database, number | undefined>()

/** Every client counts as a member. A post that is only for sharing is in nobody's list. */
const VISIBLE = `
  SELECT * FROM posts WHERE status = 1 AND (visibleLevel = 0
    OR visibleLevel = 1 AND :clientId IS NOT NULL
    OR visibleLevel = 2 AND id IN (
      SELECT postId FROM postClientItems JOIN clients ON clientItem = clientItemId
      WHERE clients.id = :clientId))
  ORDER BY createTime DESC, id DESC`

/**
 * Joining NULL to text gives NULL, so coalesce lets a client without a category appear by name
 * alone, without empty brackets.
 */
const CLIENTS = `
  SELECT clients.id, clientName || coalesce('（' || name || '）', '') AS name
  FROM clients LEFT JOIN clientItems ON clientItems.id = clientItem ORDER BY clients.id LIMIT 100`

function visitorOf(db: Database): number | undefined {
  // Looked up anew each time, so a chosen client who has since been deleted turns into a
  // passer-by, and no view is stored for an id that is gone.
  return db.value<number>('SELECT id FROM clients WHERE id = ?', visitors.get(db))
}

const postsFor = (db: Database) => db.all<StoredPost>(VISIBLE, { clientId: visitorOf(db) })

export const albumVisitors: OutsideSection = {
  id: 'albumVisitors',
  title: '微信：客户看到的云相册',

  render({ db, form }) {
    const options = db
      .all<{ id: number; name: string }>(CLIENTS)
      .map(
        ({ id, name }) =>
          html`<option value="${id}" ${id === visitorOf(db) ? 'selected' : ''}>${name}</option>`,
      )
    const posts = postsFor(db).map((stored) => {
      // html escapes plain strings but inserts its own results as they are, so every piece of
      // markup below has to be built with it too.
      const { id, content, shopPostAlbumVOList, shopPostVideoVOList } = toPostRow(db, stored)
      const pictures = shopPostAlbumVOList.map(
        ({ imgUrl }) => html`<img src="${imgUrl}" width="64" height="64" alt="" /> `,
      )
      const videos = shopPostVideoVOList.map(
        ({ videoUrl }) => html`<video src="${videoUrl}" height="128" controls></video>`,
      )
      const post = html`<input type="hidden" name="postId" value="${id}" />`
      return html`<li>
        ${content}
        <div>${videos} ${pictures}</div>
        ${form('open', '打开动态', post)}
      </li>`
    })
    const choice = html`<select name="clientId" aria-label="客户">
      <option value="">未注册的访客</option>
      ${options}
    </select>`
    return html`${form('choose', '以此身份浏览', choice)}
      <ul>
        ${posts.length > 0 ? posts : html`<li>没有可以看到的动态</li>`}
      </ul>`
  },

  actions: {
    choose({ db, input }) {
      visitors.set(db, input.number('clientId'))
      // Counted after the choice is stored, so the number is that of the new visitor.
      return `可以看到 ${postsFor(db).length} 条动态`
    },
    open({ db, input }) {
      const postId = input.requiredNumber('postId')
      // The page may be older than the data: the post may have been closed, or another visitor
      // chosen, since it was drawn. Without this check such a post would still gain a view.
      if (!postsFor(db).some(({ id }) => id === postId)) refuse('这条动态已经看不到了')
      db.insert('postViews', { postId, clientId: visitorOf(db), viewTime: Date.now() })
      return '已打开动态，计入一次浏览'
    },
  },
}
