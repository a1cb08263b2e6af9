/*
 * Reads and adds visits to clients, with their pictures. `readVisits` builds a page for any
 * condition a caller hands it, and the list endpoint uses it for one client. Adding checks the
 * content and the pictures first, then writes the visit and links the pictures to it.
 */
import type { VisitReply } from '@/features/clients/types'
import { readClient } from '../books/clients'
import { findPicture } from '../files/pictures'
import { endpoint } from '../frame/area'
import type { Database, SqlValue } from '../frame/database'
import { ok, paging, refuse, rowsPage } from '../frame/replies'

/**
 * The rowid order keeps pictures in the order they were sent.
 */
const PICTURES = `
  SELECT url FROM clientVisitPictures JOIN pictures ON pictures.id = imgId
  WHERE visitId = ? ORDER BY clientVisitPictures.rowid`

/**
 * `where` and `names` become part of the SQL text, so they must be written in code. Whatever a
 * request sends belongs in `values`, which are bound.
 */
interface Wanted {
  /** Which visits, with the values of that condition. */
  where: string
  values: Record<string, SqlValue>
  /** The number of the page. */
  page?: number
  /** Members beside those of one client's visits, as columns that end with a comma. */
  names?: string
}

/** A page of visits, the latest first. */
export function readVisits(db: Database, { where, values, page, names = '' }: Wanted) {
  // The page and the count share this text, so the total covers exactly the visits that the pages
  // run through.
  const from = `FROM clientVisits JOIN clients ON clients.id = clientId
    JOIN staff ON staff.id = clientVisits.userId WHERE ${where}`
  const asked = paging(page)
  const visits = db.all<Omit<VisitReply, 'imgList'> & { id: number }>(
    `SELECT clientVisits.id, ${names} content, visitType, visitTime, staff.name AS visitUserName,
      longitude, latitude, clientVisits.address
    ${from} ORDER BY visitTime DESC, clientVisits.id DESC LIMIT ${asked.size} OFFSET ${asked.offset}`,
    values,
  )
  // The id serves to look up the pictures and is left out of the reply.
  const rows = visits.map(({ id, ...visit }): VisitReply => ({
    ...visit,
    imgList: db.all(PICTURES, id),
  }))
  return rowsPage(rows, db.value<number>(`SELECT count(*) ${from}`, values) ?? 0, asked)
}

export const visitEndpoints = [
  endpoint('/admin/inner/client/visit/queryList.ac', 'clientView', ({ db, input }) => {
    const values = { clientId: input.requiredNumber('clientId') }
    const page = input.number('pageNum')
    return ok(readVisits(db, { where: 'clientId = :clientId', values, page }))
  }),

  endpoint('/admin/inner/client/visit/add.ac', 'clientView', ({ db, input, user }) => {
    const content = input.text('content').trim()
    // One picture that is not found refuses the whole visit, before anything is written.
    const pictures = input
      .list('imgIds')
      .map((id) => findPicture(db, Number(id)) ?? refuse('图片不存在或已被删除'))
    // Either text or a picture is enough; text of mere spaces was trimmed to nothing above.
    if (!content && pictures.length === 0) refuse('回访记录不可为空！')
    const visitId = db.insert('clientVisits', {
      clientId: readClient(db, input.requiredNumber('clientId')).id,
      userId: user.id,
      visitTime: Date.now(),
      visitType: input.number('visitType') === 1 ? 1 : 2,
      content,
      longitude: input.number('longitude'),
      latitude: input.number('latitude'),
      address: input.text('address') || null,
    })
    // Comes last because the links need the id of the new visit.
    for (const { id } of pictures) db.insert('clientVisitPictures', { visitId, imgId: id })
    return ok()
  }),
]
