import type { VisitReply } from '@/features/clients/types'
import { readClient } from '../books/clients'
import { findPicture } from '../files/pictures'
import { endpoint } from '../frame/area'
import { ok, paging, refuse, rowsPage, sliceOf } from '../frame/replies'

const VISITS = `
  SELECT clientVisits.id, content, visitType, visitTime, staff.name AS visitUserName,
    longitude, latitude, clientVisits.address
  FROM clientVisits JOIN staff ON staff.id = userId
  WHERE clientId = ? ORDER BY clientVisits.id DESC`

const PICTURES = `
  SELECT url FROM clientVisitPictures JOIN pictures ON pictures.id = imgId
  WHERE visitId = ? ORDER BY clientVisitPictures.rowid`

export const visitEndpoints = [
  endpoint('/admin/inner/client/visit/queryList.ac', 'clientView', ({ db, input }) => {
    const visits = db.all<Omit<VisitReply, 'imgList'> & { id: number }>(
      VISITS,
      input.requiredNumber('clientId'),
    )
    const asked = paging(input.number('pageNum'))
    const rows = sliceOf(visits, asked).map(({ id, ...visit }): VisitReply => ({
      ...visit,
      imgList: db.all(PICTURES, id),
    }))
    return ok(rowsPage(rows, visits.length, asked))
  }),

  endpoint('/admin/inner/client/visit/add.ac', 'clientView', ({ db, input, user }) => {
    const content = input.text('content').trim()
    const pictures = input
      .list('imgIds')
      .map((id) => findPicture(db, Number(id)) ?? refuse('图片不存在或已被删除'))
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
    for (const { id } of pictures) db.insert('clientVisitPictures', { visitId, imgId: id })
    return ok()
  }),
]
