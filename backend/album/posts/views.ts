import type { ViewSummary } from '@/features/album/types'
import { type Area, type Call, endpoint } from '../../frame/area'
import { ok } from '../../frame/replies'

const RIGHT = 'shopPostReportView'

const FIGURES = `
  count(*) AS postViewCount, count(DISTINCT clientId) AS viewClientCount,
  count(DISTINCT postId) AS viewPostCount
  FROM postViews WHERE viewTime BETWEEN :beginTime AND :endTime`

const periodOf = ({ input }: Call) => ({
  beginTime: input.number('beginTime') ?? 0,
  endTime: input.number('endTime') ?? Number.MAX_SAFE_INTEGER,
})

/** `searchType` 2 sums by client, 3 by post. Whoever or whatever has no view has no row. */
function readViewInfo(call: Call) {
  const { db, input } = call
  const rows = db.all<ViewSummary>(
    `SELECT ${FIGURES} AND postId = coalesce(:postId, postId)
       AND (:clientId IS NULL OR clientId = :clientId)
     GROUP BY ${input.number('searchType') === 2 ? 'clientId' : 'postId'}`,
    { ...periodOf(call), postId: input.number('shopPostId'), clientId: input.number('clientId') },
  )
  return { rows, page: 1, total: 1 }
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
