/*
 * Fills a sample shop's album with pictures, a video, posts and views, all dated back from the
 * moment of seeding. The pictures come first, because the posts refer to them by id, and the views
 * come last, because they are laid over whatever posts exist by then. Sample texts and the video's
 * path are exported for use elsewhere.
 */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import { drawingUrl, libraryPictureOf } from '../books/catalogue/drawings'
import { GOODS } from '../books/catalogue/seed/fixedGoods'
import { CLIENT_ITEMS } from '../books/seed/fixed'
import { ALBUM_MODULE } from '../files/media'
import { addVideoFile } from '../files/videos'
import type { Area } from '../frame/area'
import type { Database } from '../frame/database'
import { seededRandom } from '../frame/random'
import { publishGoods } from '../goods/posts'
import { type PostDraft, storePost } from './posts/store'

const HOUR = 3_600_000
const DAY = 24 * HOUR

/** No goods item shows them. */
const SNAPSHOTS = `
  teapot hot-beverage bubble-tea moon-cake fortune-cookie dumpling wrapped-gift red-envelope
  red-paper-lantern firecracker convenience-store delivery-truck shopping-bags potted-plant`
  .trim()
  .split(/\s+/)

export const SAMPLE_VIDEO_FILE = createRequire(import.meta.url).resolve('./library/sample.mp4')

export const POSTS = {
  forAll: '新茶到店！明前龙井、桂花乌龙都上架了。\n欢迎来店里坐坐，免费试喝。',
  forMembers: '会员专享：本周茶点满 99 减 10',
  forWholesale: '年货礼盒开始接受预订，整箱另有批发价',
  forLink: '给老朋友留的几盆绿植，先到先得',
  withVideo: '带大家看看新布置的店面',
  closed: '中秋月饼最后三天，售完即止',
}

/** The snapshots, then the goods' pictures, a few every fortnight or so, back into last year. */
function spreadPictures(db: Database, snapshotIds: number[], now: number): void {
  // The ids include pictures that goods brought in, so the album must hold these before this runs.
  const ids = db.all<{ id: number }>('SELECT id FROM pictures WHERE module = ?', ALBUM_MODULE)
  const ofGoods = ids.map(({ id }) => id).filter((id) => !snapshotIds.includes(id))
  const ordered = [...ofGoods.slice(0, 2), ...snapshotIds, ...ofGoods.slice(2)]
  const days = Math.ceil(ordered.length / 7)
  for (const [place, id] of ordered.entries()) {
    // Places are grouped by seven, and the age grows with the square of the group. With 21
    // pictures there are three groups, aged 1, 101 and 401 days. The max keeps a single group from
    // dividing by zero.
    const age = Math.round(400 * (Math.floor(place / 7) / Math.max(1, days - 1)) ** 2) + 1
    // Subtracting the place, in milliseconds, gives neighbours in a group different times and so a
    // fixed order.
    db.update('pictures', id, { createTime: now - age * DAY - place })
  }
}

function seedViews(db: Database, now: number): void {
  // A fixed seed repeats the same draws on each run.
  const random = seededRandom(19)
  const clients = db.all<{ id: number }>('SELECT id FROM clients LIMIT 12')
  const posts = db.all<{ id: number; createTime: number }>('SELECT id, createTime FROM posts')
  for (const { id: postId, createTime } of posts) {
    // The first view falls on the post's own creation time. A post three hours old gets one view,
    // or two if the first step is two hours.
    for (let time = createTime; time < now; time += random.integer(2, 16) * HOUR) {
      db.insert('postViews', { postId, clientId: random.pick(clients)?.id, viewTime: time })
    }
  }
}

export const seedAlbum: Area['seed'] = (db, { shop }) => {
  if (shop !== 'web' && shop !== 'experience') return
  const now = Date.now()
  // The order matters: the posts below pick by position, so 3 is the moon cake and 13 the potted
  // plant.
  const snapshots = SNAPSHOTS.map((name, tint) => libraryPictureOf(db, drawingUrl(name, tint)))
  const imgIds = snapshots.map(({ id }) => id)
  spreadPictures(db, imgIds, now)

  const cover = libraryPictureOf(db, drawingUrl('department-store'))
  // In a module of its own, the cover no longer counts among the album's pictures.
  db.update('pictures', cover.id, { module: 'videoCover' })
  const { id: videoId } = addVideoFile(db, readFileSync(SAMPLE_VIDEO_FILE))
  db.update('videos', videoId, {
    name: '店面一览',
    titleImgUrl: cover.url,
    duration: 3,
    listed: true,
    createTime: now - DAY,
  })

  function post(content: string, age: number, draft: Partial<PostDraft>) {
    const plain = { imgIds: [], videoIds: [], goodsIds: [], clientItemIds: [] }
    // The draft is spread last, so it overrides the defaults of status 1 and level 0.
    storePost(db, { ...plain, content, status: 1, visibleLevel: 0, ...draft }, now - age)
  }
  post(POSTS.closed, 40 * DAY, { imgIds: imgIds.slice(3, 4), status: 0 })
  post(POSTS.forLink, 18 * DAY, { imgIds: imgIds.slice(13), visibleLevel: 3 })
  post(POSTS.forWholesale, 6 * DAY, {
    imgIds: imgIds.slice(6, 10),
    visibleLevel: 2,
    clientItemIds: [CLIENT_ITEMS.wholesale.id],
  })
  post(POSTS.forMembers, 3 * DAY, { imgIds: imgIds.slice(4, 6), visibleLevel: 1 })
  post(POSTS.withVideo, 23 * HOUR, { videoIds: [videoId], imgIds: imgIds.slice(12, 13) })
  post(POSTS.forAll, 3 * HOUR, { imgIds: imgIds.slice(0, 3) })

  const unnamed = `
    SELECT DISTINCT spuId, originalName AS name FROM goods WHERE spuId > ? AND imgUrl != '' LIMIT 3`
  const goods = db.all<{ spuId: number; name: string }>(unnamed, GOODS.shirt.spuId)
  for (const [place, { spuId, name }] of goods.entries()) {
    db.update('spus', spuId, { postContent: `${name}，现货供应` })
    // The three goods posts are 8, 9 and 10 days old.
    publishGoods(db, spuId, now - (8 + place) * DAY)
  }
  seedViews(db, now)
}
