/*
 * Lists the shop's videos, finds one by its uploaded file and saves its name and title picture.
 * ossVideoId ties the steps together: the upload page returns it, and saving looks the record up
 * by it, for a first save as for a later one. The upload page is mounted here along with the
 * endpoints.
 */
import type { VideoRecord } from '@/features/album/types'
import { type Area, type Call, endpoint } from '../../frame/area'
import type { Database } from '../../frame/database'
import { readPage } from '../../frame/pages'
import { checkLockVersion, ok, refuse } from '../../frame/replies'
import { mountUploadPage } from './uploadPage'

const PATH = '/admin/shop/wechat/video'

/**
 * Whoever adds a WHERE to this must bind :now as well. videoState is 2 until readyTime has come
 * and 1 from then on; state tells whether goods show the video.
 */
const RECORDS = `
  SELECT id, name, ossVideoId, titleImgUrl, url, type, duration, optimisticLockVersion,
    EXISTS (SELECT 1 FROM goodsMedia WHERE videoId = videos.id) AS state,
    iif(readyTime > :now, 2, 1) AS videoState
  FROM videos`

type StoredVideo = VideoRecord & { id: number; optimisticLockVersion: number }

const findByFile = (db: Database, ossVideoId: string) =>
  db.get<StoredVideo>(`${RECORDS} WHERE ossVideoId = :ossVideoId`, { ossVideoId, now: Date.now() })

/** The record of a file is there from its upload on, so a new video is found by its file too. */
function saveVideo({ db, input }: Call) {
  const sent = input.json<Partial<VideoRecord>>({
    id: 'number',
    name: 'text',
    ossVideoId: 'text',
    titleImgUrl: 'text',
    optimisticLockVersion: 'number',
  })
  const ossVideoId = sent.ossVideoId || refuse('请先上传视频')
  const stored = findByFile(db, ossVideoId) ?? refuse('视频不存在或已被删除')
  // A first save sends no id and skips the comparison. A later one is compared, so that an editor
  // who loaded version 3 does not silently overwrite version 4.
  if (sent.id && sent.optimisticLockVersion !== undefined) {
    checkLockVersion(stored.optimisticLockVersion, sent.optimisticLockVersion)
  }
  // A name or title picture left out is stored as empty text, so callers send both. The list shows
  // a video once listed is set.
  db.update('videos', stored.id, {
    name: sent.name ?? '',
    titleImgUrl: sent.titleImgUrl ?? '',
    listed: true,
    optimisticLockVersion: stored.optimisticLockVersion + 1,
  })
  return ok(findByFile(db, ossVideoId))
}

export const videosArea: Area = {
  endpoints: [
    endpoint(`${PATH}/getVideoList.ac`, (call) =>
      readPage(call, `${RECORDS} WHERE listed AND id = coalesce(:id, id) ORDER BY id DESC`, {
        id: call.input.number('id'),
        now: Date.now(),
      }),
    ),
    endpoint(`${PATH}/getVideoByOssVideoId.ac`, ({ db, input }) =>
      ok(findByFile(db, input.text('ossVideoId')) ?? null),
    ),
    endpoint(`${PATH}/saveOrUpdateVideo.ac`, 'goodsManEdit', saveVideo),
  ],
  mount: mountUploadPage,
}
