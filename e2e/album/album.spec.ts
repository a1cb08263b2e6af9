/*
 * Exercises the shop's cloud album: uploading pictures and videos, posting them, and picking them
 * from the library for posts and goods. Actions go through the screens, while results are read
 * from three places: the screen, the shop's database, and the page an outside client would get.
 * Several tests hold, lose or rewrite a server reply to reach states that ordinary use seldom
 * shows. A wait for a request or download is set up before or together with the tap that causes
 * it, since one started later could miss it.
 */
import { readFileSync } from 'node:fs'
import type { Route } from '@playwright/test'
import { POSTS, SAMPLE_VIDEO_FILE } from '../../backend/album/seed'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENT_ITEMS, CLIENTS } from '../../backend/books/seed/fixed'
import type { App } from '../support/app'
import { button, choose, field, tap } from '../support/controls'
import { choosePictures, PICTURE_FILE } from '../support/devices'
import { save } from '../support/goodsEditor'
import { actOutside } from '../support/outside'
import { expect, test } from '../support/test'

const FEED = 'eventmenu.brdShopPhotoAlbumNews'
const LIBRARY = 'eventmenu.brdShopPhotoAlbumGalleryDetail'

const cardOf = (app: App, text: string) => app.screen.getByRole('article').filter({ hasText: text })
/**
 * Matches pictures unless told otherwise. Videos sit in the same list and are told apart by how
 * their label begins.
 */
const ticks = (app: App, name = /^图片/) => app.screen.getByRole('checkbox', { name })

/**
 * Finds the post by its content, so a text published twice would return the pictures of both
 * posts. The order by position lets tests compare sequences directly.
 */
const picturesOfPost = ({ shops }: App, content: string) =>
  shops.web
    .all<{ imgId: number }>(
      'SELECT imgId FROM postPictures JOIN posts ON id = postId WHERE content = ? ORDER BY position',
      content,
    )
    .map(({ imgId }) => imgId)

/**
 * Sets the visiting client first and then fetches the outside page as text. The client is chosen
 * anew on each call, so readings for different clients can follow one another.
 */
async function albumSeenBy(app: App, client: { id: number }): Promise<string> {
  await actOutside(app, 'albumVisitors/choose', { clientId: String(client.id) })
  return (await app.page.request.get(`${app.address}/outside`)).text()
}

async function uploadVideo(app: App, name: string): Promise<void> {
  await tap(app.screen, /^视频/)
  await app.answer('视频长度限制60秒', '上传')
  const page = app.screen.frameLocator('iframe')
  const start = page.getByRole('button', { name: '开始上传' })
  // Starting with no file chosen must be refused. Checking it here covers the refusal wherever the
  // helper is used.
  await start.click()
  await app.answer('请先选择需要上传的文件!', '我知道了')
  const file = { name, mimeType: 'video/mp4', buffer: readFileSync(SAMPLE_VIDEO_FILE) }
  await page.getByLabel('选择视频').setInputFiles(file)
  // Returns as soon as the upload is started. Callers wait for their own sign of progress, such as
  // a name, a cover or the transcoding notice.
  await start.click()
}

test.beforeEach(({ app }) => app.signIn())

test('pictures are uploaded, posted to one category, reordered, seen, closed and deleted', async ({
  app,
  page,
}) => {
  const text = '春茶上新'
  await app.open('eventmenu.storeTab')
  await tap(app.screen, '更多')
  await choose(app, '商品云相册')
  await app.expectState(FEED)
  await expect(button(app.screen, '关闭提示')).toBeVisible()
  // This one click both dismisses the tip and opens the menu from which the library is chosen
  // next.
  await button(app.screen, '更多').first().click()
  await expect(button(app.screen, '关闭提示')).toHaveCount(0)
  await choose(app, '图片库')
  await tap(app.screen, '上传图片/视频')
  await choosePictures(page, () => choose(app, '从相册中选择多张'), [PICTURE_FILE, PICTURE_FILE])
  await expect(app.toast).toHaveText('图片上传成功:2张。')
  // Narrows the library to the two fresh uploads. Without it, ticking everything would also put
  // other pictures into the post.
  await app.screen.getByRole('searchbox').fill('.jpg')
  await tap(app.screen, '选择')
  await expect(ticks(app)).toHaveCount(2)
  await app.screen.getByRole('checkbox', { name: '全选' }).click()
  await tap(app.screen, '发布动态')

  await field(app.screen, '动态内容').fill(text)
  await tap(app.screen, /^谁可以看/)
  await choose(app, '仅指定客户分类可见')
  await app.window.getByText(CLIENT_ITEMS.member.name).click()
  await tap(app.window, /^确定/)
  await tap(app.screen, '发布')
  await expect(cardOf(app, text)).toContainText('仅指定客户分类可见')
  // Both sides of the restriction are checked: a client outside the chosen category must not find
  // the text, and one inside it must.
  expect(await albumSeenBy(app, CLIENTS.plain)).not.toContain(text)
  expect(await albumSeenBy(app, CLIENTS.member)).toContain(text)
  // The post just published has the highest id. Opening it once as a visitor accounts for the view
  // count of 1 expected in the editor below.
  const postId = String(app.shops.web.value('SELECT max(id) FROM posts'))
  await actOutside(app, 'albumVisitors/open', { postId })

  const before = picturesOfPost(app, text)
  await tap(cardOf(app, text), '编辑')
  await expect(app.screen).toContainText('近30天浏览量1')
  // Dragging starts only after the waiting marks are gone, so that the cells are settled when the
  // mouse goes down.
  await expect(app.screen.locator('.waiting')).toHaveCount(0)
  const pictures = button(app.screen, '查看图片')
  await pictures.first().hover()
  await page.mouse.down()
  // The drag must have been picked up before the mouse moves, or the movement would not carry the
  // picture.
  await expect(app.screen.locator('.sortable-chosen')).toBeVisible()
  const goal = (await pictures.last().boundingBox())!
  // Aims 10 pixels inside the right edge of the last picture, at half its height. The move is
  // split into 8 steps so that the page receives movement along the way and not a single jump.
  await page.mouse.move(goal.x + goal.width - 10, goal.y + goal.height / 2, { steps: 8 })
  // The dragged cell has taken the last place. Releasing the mouse before this could drop it back
  // in its old position.
  await expect(app.screen.locator('.cell').last()).toHaveClass(/sortable-ghost/)
  await page.mouse.up()
  const saved = page.waitForRequest(/saveOrUpdatePost/)
  await tap(app.screen, '保存')
  const { postVO, postAlbumVOList } = (await saved).postDataJSON()
  // The post's own image has to follow the new order, so it must equal the first picture of the
  // list sent with it.
  expect(postVO.imgUrl).toBe(postAlbumVOList[0].imgUrl)
  await app.expectState(FEED)
  // With two pictures, moving the first behind the last is the same as reversing the order read
  // before the edit.
  expect(picturesOfPost(app, text)).toEqual(before.reverse())

  await tap(cardOf(app, text), '更多')
  await choose(app, '关闭动态')
  await app.answer('确认关闭该动态？', '确认关闭')
  await expect(cardOf(app, text)).toContainText('已关闭')
  // The member could read this post earlier, so its absence now comes from closing it.
  expect(await albumSeenBy(app, CLIENTS.member)).not.toContain(text)
  await tap(cardOf(app, text), '更多')
  await choose(app, '删除')
  await app.answer('确认删除该动态？', '确认删除')
  await expect(cardOf(app, text)).toHaveCount(0)

  await app.open(LIBRARY)
  await button(app.screen, /\.jpg$/)
    .last()
    .click()
  await expect(app.window).toContainText('2 / 2')
  await tap(app.window, '删除')
  await app.answer('确认删除内容？', '确认删除')
  await expect(app.toast).toHaveText('删除成功！')
  // After the first deletion the viewer stays open on the remaining picture. The second one leaves
  // nothing to show, and the viewer closes.
  await tap(app.window, '删除')
  await app.answer('确认删除内容？', '确认删除')
  await expect(app.window).toHaveCount(0)
  await expect(button(app.screen, /\.jpg$/)).toHaveCount(0)
})

test('a video is uploaded, posted and played', async ({ app, page }) => {
  await app.open(FEED)
  await tap(app.screen, '发布动态')
  await tap(app.screen, '从手机上传')
  await choose(app, '上传视频')
  await uploadVideo(app, `${'茶'.repeat(21)}.mp4`)
  // The file name has 21 characters before its extension. The field keeps 20 of them and drops the
  // extension.
  await expect(field(app.screen, '名称')).toHaveValue('茶'.repeat(20))
  await tap(app.screen, '保存')
  // Saving is refused twice for different reasons: first while the video is being transcoded,
  // then, once it can be played, because it has no cover.
  await expect(app.toast).toHaveText('视频正在转码中，请稍等')
  await expect(button(app.screen, '播放视频')).toBeVisible({ timeout: 10_000 })
  await tap(app.screen, '保存')
  await expect(app.toast).toHaveText('请上传封面')
  await tap(app.screen, '上传封面')
  await choosePictures(page, () => choose(app, '从相册选择单张'))
  await expect(button(app.screen, '查看封面')).toBeVisible()
  // The answer to this save is lost, yet the single tap below must still lead on to the post's
  // text.
  await app.loseNextAnswer('/saveOrUpdateVideo.ac')
  await tap(app.screen, '保存')

  await field(app.screen, '动态内容').fill('泡茶给你看')
  await tap(app.screen, '发布')
  await tap(cardOf(app, '泡茶给你看'), '查看视频')
  await tap(app.window, '播放视频')
  const player = page.getByRole('dialog', { name: '视频' }).locator('video')
  await expect(player).toHaveAttribute('poster', /videoCover/)
  await expect
    .poll(() => player.evaluate((video: HTMLVideoElement) => video.currentTime))
    .toBeGreaterThan(0)
  // Going back closes the player but leaves the viewer beneath it open.
  await app.pressBack()
  await expect(button(app.window, '播放视频')).toBeVisible()

  // Chosen from the library, it still brings its cover.
  await app.open('eventmenu.brdShopPhotoAlbumGalleryRelease')
  await ticks(app, /^视频/).first().click()
  await tap(app.screen, /^下一步/)
  const sent = page.waitForRequest(/saveOrUpdatePost/)
  await tap(app.screen, '发布')
  const { shopPostVideoVOList } = (await sent).postDataJSON()
  expect(shopPostVideoVOList[0].titleImgUrl).toContain('videoCover')
})

test('a post whose answer is lost is published once, with the goods of its picture', async ({
  app,
}) => {
  await app.open(LIBRARY)
  await app.screen.getByRole('searchbox').fill(GOODS.chips.goodsSn)
  await expect(button(app.screen, /^图片/)).toHaveCount(1)
  await tap(app.screen, /^图片/)
  await tap(app.window, '发布动态')
  await expect(app.screen).toContainText(GOODS.chips.name)
  // 301 characters go in: 299, a line break and one more. The field is left with the 299, without
  // a trailing line break.
  await field(app.screen, '动态内容').fill(`${'香'.repeat(299)}\n脆`)
  await expect(field(app.screen, '动态内容')).toHaveValue('香'.repeat(299))
  await app.loseNextAnswer('/saveOrUpdatePost.ac')
  await tap(app.screen, '发布')
  await app.expectState(LIBRARY)
  // The lookup goes by content, so a second copy of the post would add its picture and make the
  // length 2.
  expect(picturesOfPost(app, '香'.repeat(299))).toHaveLength(1)
})

test('adding to a post keeps its pictures of pages not loaded; a refusal is told', async ({
  app,
}) => {
  const db = app.shops.web
  const before = picturesOfPost(app, POSTS.withVideo)
  // Makes the post's picture the oldest, which moves it off the page that the library loads first.
  // The picker then has to keep a choice it cannot show.
  db.run('UPDATE pictures SET createTime = 1 WHERE id = ?', before[0])
  await app.open(FEED)
  await tap(cardOf(app, POSTS.withVideo), '编辑')
  await tap(app.screen, /添加图片\/视频/)
  // The newest picture and the video have the same id in their own tables.
  await expect(ticks(app, /^视频/)).toBeChecked()
  await expect(ticks(app).first()).not.toBeChecked()
  await ticks(app).first().click()
  // The three are the picture that is not loaded, the video, and the picture ticked just now.
  await tap(app.screen, '确定（3/9）')
  await expect(button(app.screen, '查看图片')).toHaveCount(2)
  await tap(app.screen, '保存')
  await expect(button(cardOf(app, POSTS.withVideo), '查看视频')).toBeVisible()
  // The earlier pictures keep their places and the new one, with id 1, is added behind them.
  expect(picturesOfPost(app, POSTS.withVideo)).toEqual([...before, 1])

  await tap(cardOf(app, POSTS.forAll), '更多')
  await choose(app, '关闭动态')
  // Removes the post while its confirmation is still open, so the server is asked to close
  // something that no longer exists.
  db.run('DELETE FROM posts WHERE content = ?', POSTS.forAll)
  await app.answer('确认关闭该动态？', '确认关闭')
  await expect(app.toast).toHaveText('动态不存在或已被删除')
})

test('whoever has come for one client leaves one record, whatever way she shares', async ({
  app,
}) => {
  const text = '给老客户看'
  const { id } = CLIENTS.member
  // Counts afresh on each call, for this client and for entries ending in the album's sharing
  // text, so that other visits do not disturb the result.
  const records = () =>
    app.shops.web.all(
      "SELECT id FROM clientVisits WHERE clientId = ? AND content LIKE '%分享商品云相册动态'",
      id,
    ).length
  await app.open(FEED, { isFromClientMasketingCenter: { clientId: id } })
  await tap(app.screen, '发布动态')
  await expect(ticks(app, /^视频/)).toHaveCount(1)
  await tap(app.screen, '筛选')
  // With the filter for unposted items the one video drops out of the list, while pictures remain
  // to be ticked.
  await choose(app, '未发布')
  await tap(app.window, '确定')
  await expect(ticks(app, /^视频/)).toHaveCount(0)
  await ticks(app).first().click()
  await tap(app.screen, '下一步（1/9）')
  await field(app.screen, '动态内容').fill(text)
  await tap(app.screen, '发布并分享')
  await expect(app.window).toContainText('分享动态')
  // The record may arrive after the window has opened, so it is polled for.
  await expect.poll(records).toBe(1)
  await app.pressBack()

  await tap(cardOf(app, text), '编辑')
  await tap(app.screen, '保存并分享')
  await expect(app.window).toContainText('分享动态')
  // Here the count is 1 already, and polling would succeed at once. Letting the app settle first
  // gives a wrongly added second record time to show up.
  await app.settle()
  expect(records()).toBe(1)
})

test('goods take pictures and a video from the album, and then one that is uploaded', async ({
  app,
}) => {
  const { id } = GOODS.apples
  const videos = () =>
    app.shops.web.all(
      'SELECT name FROM goodsMedia JOIN videos ON videos.id = videoId WHERE goodsId = ?',
      id,
    )
  await app.open('eventmenu.goodEdit', { id })
  await tap(app.screen, '添加图片')
  await choose(app, '从云相册选择')
  await app.window.getByRole('checkbox', { name: /^视频/ }).click()
  await app.window.getByRole('checkbox', { name: /^图片/ }).first().click()
  await tap(app.window, '确定（2）')
  await expect(button(app.screen, '图片2主图')).toBeVisible()
  // The chosen video belongs to the goods already at this point, before the editor is saved.
  expect(videos()).toEqual([{ name: '店面一览' }])

  await tap(app.screen, '添加图片')
  await choose(app, '上传视频')
  await uploadVideo(app, 'apples.mp4')
  await expect(app.screen).toContainText('apples.mp4')
  await tap(app.screen, '保存')
  await expect(app.toast).toHaveText('请输入视频名称！')
  await field(app.screen, '名称').fill('果园')
  await tap(app.screen, '保存')
  // The uploaded video replaces the one from the album: the list holds a single entry, under the
  // name that was required before saving.
  await expect.poll(videos).toEqual([{ name: '果园' }])
  await app.pressBack()
  await app.expectState('eventmenu.goodEdit')
  await save(app)
  // Read again after the goods are saved, to make sure that the editor does not bring back the
  // video it held earlier.
  expect(videos()).toEqual([{ name: '果园' }])
})

test('the library shares and saves what is ticked, and takes no unseen page after an exception', async ({
  app,
  page,
}) => {
  const SECOND_PAGE = /selectMediaList.ac\?page=2/
  // Catches the first request for page two and keeps it waiting. The promise yields its route,
  // which the test releases later; with times set to 1, further requests pass untouched.
  const secondPage = new Promise<Route>((hold) => page.route(SECOND_PAGE, hold, { times: 1 }))
  await app.open(LIBRARY)
  await button(app.screen, /^图片/).first().click()
  await tap(app.window, '分享')
  await tap(app.window, '朋友圈')
  await tap(app.window, '完成')
  await app.pressBack()

  await tap(app.screen, '选择')
  await ticks(app).nth(0).click()
  await ticks(app).nth(1).click()
  await tap(app.screen, '分享')
  await tap(app.window, '微信好友')
  await expect(app.window.getByAltText('分享的图片')).toHaveCount(2)
  await tap(app.window, '完成')
  await Promise.all([page.waitForEvent('download'), tap(app.screen, '下载')])
  // A finished download clears the ticks, so the next selection starts from nothing.
  await expect(ticks(app).first()).not.toBeChecked()

  // Ticks what is loaded and then takes one item out. From here the selection is a fixed set, and
  // items that load later must not join it.
  await app.screen.getByRole('checkbox', { name: '全选' }).click()
  await ticks(app).first().click()
  // Puts the mouse over the list so that the wheel scrolls it and asks for the second page.
  await ticks(app).first().hover()
  await page.mouse.wheel(0, 5000)
  await Promise.all([page.waitForResponse(SECOND_PAGE), (await secondPage).continue()])
  await app.settle()
  await tap(app.screen, '删除')
  // 47 is what ticking everything gave, less the one unticked. A larger number would mean that the
  // late page had been ticked unseen. The answer is to cancel, so nothing is deleted.
  await app.answer('确认删除47个内容？', '取消')
})

test('a post begun in the goods editor leaves that editor able to save', async ({ app }) => {
  const { id, spuId } = GOODS.chips
  await app.open('eventmenu.goodEdit', { id })
  await tap(app.screen, '分享')
  await tap(app.window, '发布动态')
  await tap(app.screen, '发布并分享')
  await expect(app.window).toContainText('分享动态')
  // Returns from the sharing window to the goods editor, whose own save must still work and leave
  // the goods marked as posted.
  await app.pressBack()
  await save(app)
  expect(app.shops.web.value('SELECT postStatus FROM spus WHERE id = ?', spuId)).toBe(1)
})

test('an upload is reported by its own page alone, and ends with its editor', async ({
  app,
  page,
}) => {
  const EDITOR = 'eventmenu.brdShopPhotoAlbumGalleryVideoEdit'
  await app.open(EDITOR)
  await uploadVideo(app, 'left.mp4')
  await expect(app.screen).toContainText('视频转码中')
  // Leaves while the first video is still being transcoded. That upload goes on without an editor,
  // and the next one must not pick up its result.
  await app.pressBack()
  await app.answer('还未保存', '放弃修改')

  await app.open(EDITOR)
  await tap(app.screen, /^视频/)
  await app.answer('视频长度限制60秒', '上传')
  await app.expectState('eventmenu.commonIFrame')
  // The newest video is the one left behind above, so the message below names a real upload.
  const ossVideoId = app.shops.web.value('SELECT ossVideoId FROM videos ORDER BY id DESC')
  const report = { actionType: 'setVideoName', object: { ossVideoId, videoFileName: 'x.mp4' } }
  // Posts the report from the app's own window, while a real one comes from the upload page in the
  // frame. The editor has to tell them apart by the sender, as the content looks genuine.
  await page.evaluate((forged) => postMessage(forged, '*'), report)
  await app.pressBack()
  await tap(app.screen, '上传封面')
  await choosePictures(page, () => choose(app, '从相册选择单张'))
  await expect(button(app.screen, '查看封面')).toBeVisible()
  await tap(app.screen, '保存')
  // With a cover in place, the missing video is what remains to be refused. This shows that
  // neither the abandoned upload nor the posted message filled it in.
  await expect(app.toast).toHaveText('请先上传视频')
})

test('a video that takes the place of another does not keep its cover', async ({ app, page }) => {
  const picture = app.shops.web.value<string>('SELECT url FROM pictures')
  // Lets the real reply through but gives the video a cover whose address ends in that video's own
  // id. Covers of different videos can thus be told apart although they use the same picture.
  await page.route(/getVideoByOssVideoId/, async (route) => {
    const { object, ...reply } = await (await route.fetch()).json()
    const titleImgUrl = `${picture}?${object.ossVideoId}`
    await route.fulfill({ json: { ...reply, object: { ...object, titleImgUrl } } })
  })
  await app.open('eventmenu.brdShopPhotoAlbumGalleryVideoEdit')
  for (const name of ['wrong.mp4', 'right.mp4']) {
    await uploadVideo(app, name)
    await expect(button(app.screen, '查看封面')).toBeVisible({ timeout: 10_000 })
  }
  const saved = page.waitForRequest(/saveOrUpdateVideo/)
  await tap(app.screen, '保存')
  const { titleImgUrl, ossVideoId } = (await saved).postDataJSON()
  // Compares the cover with the id sent in the same request. Had the cover of wrong.mp4 stayed,
  // its ending would carry the other id.
  expect(titleImgUrl).toBe(`${picture}?${ossVideoId}`)
})
