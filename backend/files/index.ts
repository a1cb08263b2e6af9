/*
 * Gathers the tables, endpoints and plain routes for pictures and videos into one area, and joins
 * the storage area to it. For a picture, a client asks for an upload form, posts the file with it
 * to UPLOAD_PATH, and later fetches it by the address in the answer.
 */
import { endpoint, joinAreas, type Area } from '../frame/area'
import { ok } from '../frame/replies'
import { dmsDocument } from '../frame/published'
import { mediaSchema } from './media'
import { picturesSchema, servePicture, STORE_PATH } from './pictures'
import { storageArea } from './storage'
import { issueUploadForm, takeUpload, UPLOAD_PATH } from './uploads'
import { serveVideo, VIDEO_PATH, videosSchema } from './videos'

const SUPPORTED_SCANNERS = [{ name: 'TZ-Scanner', showName: 'Tavrel扫码枪', isUseForApp: true }]

const picturesArea: Area = {
  schema: picturesSchema + videosSchema + mediaSchema,

  endpoints: [
    endpoint('/admin/file/img/getUploadUrl.ac', (call) => ok(issueUploadForm(call))),
    ...dmsDocument('bleScannerList', SUPPORTED_SCANNERS),
  ],

  mount(app, shops) {
    app.post(UPLOAD_PATH, async ({ req }) =>
      Response.json(ok(await takeUpload(shops, await req.formData()))),
    )
    // This address lies under STORE_PATH too, so the route must be mounted before the wildcard for
    // pictures, which would otherwise match it first.
    app.get(`${VIDEO_PATH}/*`, ({ req }) =>
      serveVideo(Object.values(shops), req.path, req.header('Range')),
    )
    app.get(`${STORE_PATH}/*`, ({ req }) =>
      servePicture(Object.values(shops), req.path, req.query('x-oss-process')),
    )
  },
}

export const filesArea = joinAreas(picturesArea, storageArea)
