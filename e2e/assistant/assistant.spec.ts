/*
 * Follows the assistant from its first questions to texts that are sent, saved or found again, and
 * through its videos. The first test answers the questions about trade and consent on screen; the
 * others call settle before signing in, which writes those answers into the database so that the
 * assistant opens at once. Replies are typed out bit by bit, so replied waits for the buttons
 * beneath the newest one before a test goes on. Several screens open the assistant with parameters
 * that choose a tab or bring a question along.
 */
import type { Locator } from '@playwright/test'
import { GOODS } from '../../backend/books/catalogue/seed/fixedGoods'
import { CLIENTS } from '../../backend/books/seed/fixed'
import { writeSetting } from '../../backend/frame/settings'
import type { App } from '../support/app'
import { button, choose, field, tap } from '../support/controls'
import { expect, test } from '../support/test'

const ASSISTANT = 'eventmenu.aiAssistant'
const SAMPLE = '示例文案，非AI生成'

const openTab = (app: App, name: string) => app.screen.getByRole('tab', { name }).click()
/** The buttons come once the whole reply has been typed. */
const replied = (app: App, action = '复制') =>
  expect(button(app.screen, action).last()).toBeVisible({ timeout: 20_000 })

/** What a company does once: it says what it sells, and lets the assistant read its records. */
function settle({ shops: { web } }: App) {
  writeSetting(web, 'assistantIndustryConfig', { assistantIndustryId: 2, industryId: 23 })
  writeSetting(web, 'aiAnalysisAuthorization', 1)
}

function swipeUp(list: Locator) {
  // Plays the finger with touch events made by hand, sent to the list itself: down at 600, moved
  // to 200 and lifted there, which is 400 pixels upwards.
  return list.evaluate((target) => {
    for (const [type, clientY] of Object.entries({
      touchstart: 600,
      touchmove: 200,
      touchend: 200,
    })) {
      const touch = new Touch({ identifier: 1, target, clientX: 200, clientY })
      // Once the finger is lifted it no longer belongs to touches, though changedTouches still has
      // to name it.
      const touches = type === 'touchend' ? [] : [touch]
      const init = { touches, changedTouches: [touch], bubbles: true, cancelable: true }
      target.dispatchEvent(new TouchEvent(type, init))
    }
  })
}

test('a company says what it sells and gives its consent, which asks for a first text', async ({
  app,
}) => {
  await app.signIn()
  // Whoever has left by then is asked nothing, and home does not choose for her.
  await app.open(ASSISTANT, {})
  // Goes back straight after opening, before the question about the trade is dealt with. It must
  // not pop up over home later.
  await app.pressBack()
  await app.expectState('eventmenu.main')
  await app.settle()
  await expect(app.window).toHaveCount(0)

  // Nor does it choose for whoever closes the question, as the profile says what the shop sells.
  await app.open(ASSISTANT, {})
  await expect(app.window).toContainText('您做哪一行？')
  await app.pressBack()
  await tap(app.screen, '更多')
  await choose(app, '行业设置')
  // Closing the question chose nothing, so no trade may be marked here.
  await expect(button(app.window, '零售')).toHaveAttribute('aria-pressed', 'false')
  await tap(app.window, '批发')
  await tap(app.window, '食品')
  await tap(app.window, '确定')
  await expect(button(app.screen, '新货到店')).toBeVisible()

  await tap(app.screen, '更多')
  await choose(app, '店铺资料')
  await tap(app.screen, '保存')
  // Nothing is chosen in the profile yet, so the save is refused with a hint at the missing field.
  await expect(app.toast).toHaveText('请选择主营类型')
  await tap(app.screen, '零售')
  await tap(app.screen, '食品')
  await tap(app.screen, '新增小类')
  await field(app.dialog, '请输入小类名称').fill('茶叶')
  await app.answer('', '确认')
  // 茶叶 already exists under 食品. The dialog stays open with its message, so another name can be
  // typed in place.
  await expect(app.dialog).toContainText('存在同名的类目')
  await field(app.dialog, '请输入小类名称').fill('糕点')
  // A colleague saves the profile meanwhile.
  const profile = () => app.shops.web.value<string>('SELECT config FROM agentConfig') ?? '{}'
  // Adds introduce to the profile as it is stored at this moment, while the dialog is open and the
  // page still holds the older state.
  const config = JSON.stringify({ ...Object(JSON.parse(profile())), introduce: '街坊老店' })
  app.shops.web.run('UPDATE agentConfig SET config = ?', config)
  await app.answer('', '确认')
  await expect(button(app.screen, '糕点')).toHaveAttribute('aria-pressed', 'true')
  // Adding a kind of goods must write only its own change. Sending the whole profile as the page
  // knew it would wipe out the colleague's text.
  expect(JSON.parse(profile())).toMatchObject({ introduce: '街坊老店' })
  await field(app.screen, '门店大小').fill('60 平方米')
  await tap(app.screen, '新增适合年龄段')
  // 30 to 5 is the wrong way round and is refused before anything is added.
  await field(app.window, '最小年龄').fill('30')
  await field(app.window, '最大年龄').fill('5')
  await tap(app.window, '确认')
  await expect(app.toast).toHaveText('最小年龄不能大于最大年龄')
  // Typing adds to what is there where fill would replace it: 5 becomes 500, which is above 99.
  await field(app.window, '最大年龄').pressSequentially('00')
  await tap(app.window, '确认')
  await expect(app.toast).toHaveText('请输入0-99')
  await field(app.window, '最大年龄').fill('50')
  await tap(app.window, '确认')
  await expect(button(app.screen, '30岁-50岁')).toHaveAttribute('aria-pressed', 'true')
  await tap(app.screen, '保存')
  await expect(app.screen.getByRole('heading', { name: '食品AI营销助手' })).toBeVisible()
  // The full save keeps the colleague's text as well, next to the shop size typed here.
  expect(JSON.parse(profile())).toMatchObject({ introduce: '街坊老店', shopArea: '60 平方米' })

  await openTab(app, '商品卖点')
  await tap(app.window, '开始使用')
  await expect(app.toast).toHaveText('请阅读并勾选数据授权协议')
  await app.window.getByRole('checkbox').click()
  await tap(app.window, '开始使用')
  // Consent was asked for on 商品卖点, but giving it leads to 客户关怀, where a first text is written
  // without a further tap.
  await expect(app.screen.getByRole('tab', { selected: true })).toHaveText('客户关怀')
  await replied(app)
})

test('questions are answered, refused or cut off, and the answers are found again', async ({
  app,
}) => {
  settle(app)
  await app.signIn()
  // The question comes along with the screen and is asked by itself; the test presses nothing
  // before the reply.
  await app.open(ASSISTANT, { tabId: 2, inputContent: '拍一条开店的短视频' })
  await replied(app)
  await expect(app.screen.getByText(SAMPLE)).toHaveCount(2)

  await openTab(app, '营销方案')
  await tap(app.screen, '老客回店')
  await expect(app.screen.getByRole('heading', { name: SAMPLE })).toBeVisible()
  // The reply to the suggestion is still being written, so a second question is turned away with a
  // notice.
  await field(app.screen, '提问').fill('再写一份')
  await tap(app.screen, '发送')
  await app.answer('请等待对话结束后再输入')

  await openTab(app, '营销文案')
  await tap(app.screen, '演示：被拒绝')
  // The refused question stays in the conversation, with the offending word shown as asterisks.
  await expect(app.screen.getByText('写一条“***”的广告')).toBeVisible()
  await field(app.screen, '提问').fill('演示')
  await field(app.screen, '提问').fill('写一篇品牌故事（演示：中途失败）')
  await tap(app.screen, '发送')
  await expect(app.screen.getByText('功能太火了')).toBeVisible()

  await app.pressBack()
  await app.expectState('eventmenu.main')
  // The screen is opened anew, so the earlier answers have to be fetched again and laid out as
  // before, tables included.
  await app.open(ASSISTANT, { tabId: 3 })
  await expect(app.screen.getByRole('table')).toBeVisible()
  await app.open(ASSISTANT, { tabId: 2 })
  await expect(app.screen.getByText('拍一条开店的短视频')).toBeVisible()
  await expect(app.screen.getByText(SAMPLE, { exact: true })).toHaveCount(0)
  // Being in the viewport is more than being visible: the list must have scrolled to where this
  // button is.
  await expect(button(app.screen, '带看新货')).toBeInViewport()

  // A suggestion waits for the client whom its text is for.
  await openTab(app, '客户关怀')
  await tap(app.screen, '节日问候')
  await choose(app, CLIENTS.debtor.clientName)
  await tap(app.window, '确定')
  await expect(app.screen.getByText('写一条节日问候')).toBeVisible()
})

test('a text is written for a client and sent, and another becomes a selling point', async ({
  app,
  page,
}) => {
  settle(app)
  await app.signIn()
  await page.evaluate(() => {
    // Writes the link into the title instead of opening it, where toHaveTitle can read it.
    // Returning the window lets the caller carry on as if one had been opened.
    window.open = (link) => {
      document.title = String(link)
      return window
    }
  })
  await app.open('eventmenu.clientDetail', { id: CLIENTS.plain.id })
  await tap(app.screen, '写关怀')
  await replied(app, '发短信')
  await expect(app.screen.getByText(`${CLIENTS.plain.clientName}，您好！`)).toBeVisible()
  // An earlier reply may carry the same button, so the last one is taken, which belongs to the
  // newest text.
  await button(app.screen, '发短信').last().click()
  await expect(page).toHaveTitle(`sms:${CLIENTS.plain.cellphone}`)

  await app.open('eventmenu.goodScanMain', { code: GOODS.chips.id })
  await tap(app.screen, /^卖点/)
  await replied(app, '存为卖点')
  await button(app.screen, '存为卖点').last().click()
  await app.answer('商品卖点保存成功')
  await app.pressBack()
  // The page of the good was open underneath all the time, so it has to take up the newly saved
  // selling point by itself.
  await expect(button(app.screen, /^卖点/)).toContainText('老顾客回头最多')
})

test('a help video plays and can be wound, and the sample videos are swiped through', async ({
  app,
  page,
}) => {
  settle(app)
  await app.signIn()
  await app.open(ASSISTANT, {})
  const videos = '**/*.mp4*'
  // Blocks the videos before the window opens, so that the very first loading fails.
  await page.route(videos, (route) => route.abort())
  await tap(app.screen, /^怎么提问/)
  const failure = app.window.getByRole('alert')
  await expect(failure).toBeVisible()
  // It starts by itself after a second.
  await page.waitForTimeout(1500)
  // The wait runs half a second past that start, so the message must outlast the attempt as well.
  await expect(failure).toBeVisible()
  await page.unroute(videos)
  // Playing again must load the file anew, without closing the window first.
  await tap(app.window, '播放')
  await expect(failure).toBeHidden()
  await expect(button(app.window, '暂停')).toBeVisible()
  await app.window.getByRole('slider').fill('0.9')
  // The button has changed back from 暂停 after winding to 0.9, so the video is no longer running.
  await expect(button(app.window, '播放')).toBeVisible()
  await tap(app.window, '关闭')

  await openTab(app, '短视频')
  await tap(app.screen, /^播放：先说清楚/)
  await expect(app.window.getByText('上滑看下一个')).toBeVisible()
  await swipeUp(app.window.locator('.van-swipe__track'))
  // The hint is there for the first swipe only, and the next video starts without a tap.
  await expect(app.window.getByText('上滑看下一个')).toHaveCount(0)
  await expect(button(app.window, '暂停')).toBeVisible()
  // The wait and the tap start together, as the download may begin before the tap has returned.
  const [download] = await Promise.all([page.waitForEvent('download'), tap(app.window, '下载')])
  expect(download.suggestedFilename()).toMatch(/\.mp4$/)
  await expect(app.toast).toHaveText('下载成功！')
})
