/*
 * Reports how often posts were viewed, as totals for a period or as rows grouped by day, client,
 * post or single view. Both endpoints build on FIGURES, which holds the counts and the limits of
 * the period; readViewInfo wraps it in a subquery and joins names, text and a picture to the
 * grouped rows. Views live in postViews and vanish with their post, while those of a deleted
 * client remain as views of a passer-by.
 */
import type { ViewSummary } from '@/features/album/types'
import { VIEW_SIDE, type ViewRow } from '@/features/album/viewReports/types'
import { type Area, type Call, endpoint } from '../../frame/area'
import { SHOP_OFFSET_MINUTES } from '../../frame/days'
import { readPage } from '../../frame/pages'
import { ok, refuse } from '../../frame/replies'

const RIGHT = 'shopPostReportView'
const DAY = 24 * 60 * 60 * 1000
/**
 * Added before a time is cut down to whole days and taken off again after. With an offset of 480
 * minutes, 100000000 becomes 128800000, is cut to 86400000 and ends as 57600000, the shop's
 * midnight before it.
 */
const SHOP_OFFSET = SHOP_OFFSET_MINUTES * 60 * 1000

/**
 * Ends in an open WHERE, to which callers may add. Distinct clients leave out NULL: two views by
 * one client and one by a passer-by make 3 views and 1 client.
 */
const FIGURES = `
  count(*) AS postViewCount, count(DISTINCT clientId) AS viewClientCount,
  count(DISTINCT postId) AS viewPostCount
  FROM postViews WHERE viewTime BETWEEN :beginTime AND :endTime`

/**
 * Without limits the period covers all times; both ends belong to it.
 */
const periodOf = ({ input }: Call) => ({
  beginTime: input.number('beginTime') ?? 0,
  endTime: input.number('endTime') ?? Number.MAX_SAFE_INTEGER,
})

/** What the views of one row have in common, by `searchType`, and which row comes first. */
const SIDES: Record<number, { groupId: string; order: string }> = {
  // The start of the shop's day.
  [VIEW_SIDE.time]: {
    groupId: `(viewTime + ${SHOP_OFFSET}) / ${DAY} * ${DAY} - ${SHOP_OFFSET}`,
    order: 'views.id DESC',
  },
  [VIEW_SIDE.client]: { groupId: 'coalesce(clientId, 0)', order: 'postViewCount DESC, views.id' },
  [VIEW_SIDE.post]: { groupId: 'postId', order: 'postViewCount DESC, views.id DESC' },
  [VIEW_SIDE.detail]: { groupId: 'postViews.rowid', order: 'viewTime DESC, views.id DESC' },
}

/** Whoever or whatever has no view has no row. */
function readViewInfo(call: Call) {
  const { input } = call
  const side = input.number('searchType') ?? VIEW_SIDE.post
  // Passers-by share the client row 0, and grouping by rowid gives every view a row of its own.
  const { groupId, order } = SIDES[side] ?? refuse('汇总方式不正确')
  // Only what all views of a row share names it.
  const ofClient = side === VIEW_SIDE.client || side === VIEW_SIDE.detail
  const ofPost = side === VIEW_SIDE.post || side === VIEW_SIDE.detail
  // Grouping happens inside, before the joins, so these cannot multiply the counts. A day's row
  // carries the start of the day as viewTime, the others their latest view. The outer joins keep
  // rows whose client or post is NULL, with empty text for what is not known.
  const sql = `
    SELECT viewTime, views.clientId, shopPostId, postViewCount, viewPostCount, viewClientCount,
      coalesce(clientName, '') AS clientName, coalesce(content, '') AS content,
      coalesce((SELECT url FROM postPictures JOIN pictures ON pictures.id = imgId
        WHERE postId = shopPostId ORDER BY position LIMIT 1), '') AS imgUrl
    FROM (
      SELECT ${groupId} AS id, ${side === VIEW_SIDE.time ? groupId : 'max(viewTime)'} AS viewTime,
        ${ofClient ? 'clientId' : 'NULL'} AS clientId, ${ofPost ? 'postId' : 'NULL'} AS shopPostId,
        ${FIGURES} AND postId = coalesce(:postId, postId)
        AND (:clientId IS NULL OR clientId = :clientId)
      GROUP BY 1) AS views
    LEFT JOIN clients ON clients.id = views.clientId
    LEFT JOIN posts ON posts.id = shopPostId
    ORDER BY ${order}`
  const { beginTime, endTime } = periodOf(call)
  return readPage<ViewRow>(call, sql, {
    beginTime,
    endTime,
    postId: input.number('shopPostId'),
    clientId: input.number('clientId'),
  })
}

/** One row each time that a client opens a post. A passer-by has no `clientId`. */
export const viewsArea: Area = {
  schema: `
    CREATE TABLE postViews (
      postId INTEGER NOT NULL REFERENCES posts ON DELETE CASCADE,
      clientId INTEGER REFERENCES clients ON DELETE SET NULL,
      viewTime INTEGER NOT NULL
    );
    CREATE INDEX postViewsByPost ON postViews (postId);`,
  endpoints: [
    endpoint('/admin/inner/shoppost/getCidShopPostSummaryReportInfo.ac', RIGHT, (call) =>
      ok(call.db.get<ViewSummary>(`SELECT ${FIGURES}`, periodOf(call))),
    ),
    endpoint('/admin/inner/shoppost/getShopPostViewInfo.ac', RIGHT, readViewInfo),
  ],
}
