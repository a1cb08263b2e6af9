/*
 * Serves the page on which a video is chosen, and takes in the file. The page runs in a frame and
 * talks to its parent by messages: a click checks the file and sends verifyStorageSpace, the
 * parent's answer of the same name makes the page send FETCH_LOGIN_DATA, and SEND_LOGIN_DATA
 * brings the session with which the file is posted. On success setVideoName hands the parent the
 * new ossVideoId. The server measures size and room itself, whatever the page and its parent
 * found.
 */
import type { Hono } from 'hono'
import { MEGABYTE, storageOf } from '../../files/storage'
import { addVideoFile } from '../../files/videos'
import { requireRight, type Shops } from '../../frame/area'
import { ok, refuse } from '../../frame/replies'
import { hasSession, userOfSession } from '../../session/sessions'

const UPLOAD_PATH = '/site/video/upload'
const MAX_BYTES = 100 * MEGABYTE
const TRANSCODING_MS = 3000
/**
 * Kept in lower case, because the page lowers the ending of a file name before looking it up:
 * Clip.MP4 gives mp4 and is accepted.
 */
const FORMATS = 'mp4 wmv avi mpg mpeg 3gp mov flv f4v m2t mts rmvb vob mkv'.split(' ')

/** It asks the app that frames it for the session and for room, and tells it of the outcome. */
const PAGE = `<!doctype html>
<html lang="zh-CN">
<meta name="viewport" content="width=device-width, initial-scale=1" />
<link rel="icon" href="data:," />
<title>视频上传</title>
<style>
  body { margin: 0; padding: 24px 16px; color: #1b1f23; font: 15px/1.6 sans-serif }
  input, button { box-sizing: border-box; width: 100%; min-height: 44px; font: inherit }
  input { margin-bottom: 16px; padding: 32px 16px; border: 1px dashed #8a9199; border-radius: 8px }
  button { border: 0; border-radius: 22px; background: #33cbcc; color: #06393a }
  p { color: #687078 }
</style>
<input type="file" aria-label="选择视频" />
<button>开始上传</button>
<p role="status">试用环境不做真正的转码：请选择浏览器能播放的视频，例如 mp4。</p>
<script>
  const [input, button, notice] = document.querySelectorAll('input, button, p')
  const tell = (actionType, object) => parent.postMessage({ actionType, object }, location.origin)

  button.onclick = () => {
    const file = input.files[0]
    const format = file && file.name.split('.').pop().toLowerCase()
    const kind = !file ? 1 : !${JSON.stringify(FORMATS)}.includes(format) ? 2 : file.size > ${MAX_BYTES} ? 3 : 0
    if (kind) tell('upLoadFailed', { kind })
    else tell('verifyStorageSpace', { file: { name: file.name, size: file.size } })
  }

  async function upload(ZELSessionSID) {
    const file = input.files[0]
    button.disabled = true
    notice.textContent = '正在上传…'
    const reply = await fetch('${UPLOAD_PATH}', { method: 'POST', body: file, headers: { ZELSessionSID } })
      .then((answer) => answer.json())
      .catch(() => ({ content: '上传失败，请重试' }))
    button.disabled = false
    notice.textContent = reply.content
    if (reply.statusCode === 1) tell('setVideoName', { ossVideoId: reply.object, videoFileName: file.name })
  }

  onmessage = ({ source, origin, data }) => {
    if (source !== parent || origin !== location.origin) return
    if (data.actionType === 'verifyStorageSpace') tell('FETCH_LOGIN_DATA')
    if (data.actionType === 'SEND_LOGIN_DATA') upload(data.ZELSessionSID)
  }
</script>
</html>`

export function mountUploadPage(app: Hono, shops: Shops): void {
  for (const site of ['/site', '/cvo'])
    app.get(`${site}/video/upload.html`, (page) => page.html(PAGE))

  app.post(UPLOAD_PATH, async ({ req }) => {
    const session = req.header('ZELSessionSID')
    // The request names no shop, so the shop is the one that knows the session. When none does,
    // shops.web stands in and requireRight judges the user found there.
    const db = Object.values(shops).find((shop) => hasSession(shop, session)) ?? shops.web
    requireRight(userOfSession(db, session), 'goodsManEdit')
    // The body is read after the right is checked, so a refused user's file is not loaded into
    // memory.
    const bytes = new Uint8Array(await req.arrayBuffer())
    if (bytes.length === 0 || bytes.length > MAX_BYTES) refuse('视频文件为空或超过100MB')
    const { usedSize, totalSize } = storageOf(db)
    // A file that fills the storage exactly still fits: with 90 of 100 used, 10 more pass and 11
    // are refused.
    if (usedSize + bytes.length > totalSize) refuse('存储空间不足')
    return Response.json(ok(addVideoFile(db, bytes, TRANSCODING_MS).ossVideoId, '上传成功'))
  })
}
