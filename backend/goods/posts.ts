import { raiseLockVersions } from '../books/catalogue/read'
import type { Database } from '../frame/database'

export const MAX_POST_MEDIA = 9

/**
 * A post with a `spuId` is that goods item's own, and the item counts as published while the post
 * is shown. The posts lie here because saving goods makes them; the album serves them.
 */
export const postsSchema = `
  CREATE TABLE posts (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    spuId INTEGER UNIQUE REFERENCES spus ON DELETE CASCADE,
    content TEXT NOT NULL DEFAULT '',
    status INTEGER NOT NULL DEFAULT 1,
    visibleLevel INTEGER NOT NULL DEFAULT 0,
    videoId INTEGER REFERENCES videos,
    createTime INTEGER NOT NULL
  );
  CREATE TABLE postPictures (
    postId INTEGER NOT NULL REFERENCES posts ON DELETE CASCADE,
    imgId INTEGER NOT NULL REFERENCES pictures,
    position INTEGER NOT NULL,
    PRIMARY KEY (postId, imgId)
  );
  CREATE INDEX postPicturesByPicture ON postPictures (imgId);
  CREATE TABLE postGoods (
    postId INTEGER NOT NULL REFERENCES posts ON DELETE CASCADE,
    goodsId INTEGER NOT NULL REFERENCES skus ON DELETE CASCADE,
    position INTEGER NOT NULL,
    PRIMARY KEY (postId, goodsId)
  );
  CREATE INDEX postGoodsByGoods ON postGoods (goodsId);
  CREATE TABLE postClientItems (
    postId INTEGER NOT NULL REFERENCES posts ON DELETE CASCADE,
    clientItemId INTEGER NOT NULL REFERENCES clientItems ON DELETE CASCADE,
    PRIMARY KEY (postId, clientItemId)
  );`

function storeList(db: Database, table: string, column: string, postId: number, ids: number[]) {
  db.run(`DELETE FROM ${table} WHERE postId = ?`, postId)
  for (const [position, id] of [...new Set(ids)].entries()) {
    db.insert(table, { postId, [column]: id, position })
  }
}

export const storePostPictures = (db: Database, postId: number, imgIds: number[]) =>
  storeList(db, 'postPictures', 'imgId', postId, imgIds)

export const storePostGoods = (db: Database, postId: number, goodsIds: number[]) =>
  storeList(db, 'postGoods', 'goodsId', postId, goodsIds)

const idsOf = (db: Database, sql: string, spuId: number) =>
  db.all<{ id: number }>(sql, spuId).map(({ id }) => id)

const skuIdsOf = (db: Database, spuId: number) =>
  idsOf(db, 'SELECT id FROM skus WHERE spuId = ? ORDER BY position', spuId)

/** The goods item's own post, shown or closed. */
export const ownPostOf = (db: Database, spuId: number) =>
  db.get<{ id: number; status: number; content: string }>(
    'SELECT id, status, content FROM posts WHERE spuId = ?',
    spuId,
  )

/** Lets a goods item say what its own post does. An editor that is open must then read it again. */
export function followOwnPost(db: Database, spuId: number): void {
  const post = ownPostOf(db, spuId)
  const changed = db.run(
    `UPDATE spus SET postStatus = :status, postContent = coalesce(:content, postContent)
     WHERE id = :spuId AND (postStatus != :status OR postContent != :content)`,
    { spuId, status: post?.status ?? 0, content: post?.content },
  )
  if (changed) raiseLockVersions(db, skuIdsOf(db, spuId))
}

/**
 * Shows the goods item's one post, with its `postContent` as the text. A post that is new or was
 * closed takes the item's present media. Without any it has none, and the answer is false.
 */
export function publishGoods(db: Database, spuId: number, createTime = Date.now()): boolean {
  const imgIds = idsOf(
    db,
    `SELECT imgId AS id FROM goodsMedia JOIN pictures ON pictures.id = imgId WHERE spuId = ?
     ORDER BY goodsId IS NOT NULL, goodsId, cover DESC, showOrder`,
    spuId,
  )
  const videos = 'SELECT videoId AS id FROM goodsMedia JOIN videos ON videos.id = videoId'
  const [videoId] = idsOf(db, `${videos} WHERE spuId = ?`, spuId)
  const post = ownPostOf(db, spuId)
  const isShown = post?.status === 1
  if (!isShown && imgIds.length === 0 && !videoId) {
    followOwnPost(db, spuId)
    return false
  }
  const id = post?.id ?? db.insert('posts', { spuId, createTime })
  const content = db.value<string>('SELECT postContent FROM spus WHERE id = ?', spuId)
  db.update('posts', id, { content, status: 1 })
  if (!isShown) {
    db.update('posts', id, { videoId })
    storePostPictures(db, id, [...new Set(imgIds)].slice(0, MAX_POST_MEDIA - (videoId ? 1 : 0)))
    storePostGoods(db, id, skuIdsOf(db, spuId))
  }
  followOwnPost(db, spuId)
  return true
}

/** Gives a post that is shown its goods item's present media. False for an item without a post. */
export function refreshGoodsPost(db: Database, spuId: number): boolean {
  const post = ownPostOf(db, spuId)
  if (post?.status === 1) {
    db.update('posts', post.id, { status: 0 })
    publishGoods(db, spuId)
  }
  return post !== undefined
}

/** Closes the goods item's post, which keeps its views. */
export function unpublishGoods(db: Database, spuId: number): void {
  db.run(
    `UPDATE posts SET status = 0, content = (SELECT postContent FROM spus WHERE id = spuId)
     WHERE spuId = ?`,
    spuId,
  )
  followOwnPost(db, spuId)
}
