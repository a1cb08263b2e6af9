/*
 * Runs the sharing services against a fake phone and checks which plugin calls they make, with
 * what arguments, and what they answer. A test that needs a phone awaits `startOnPhone` before it
 * imports the service, naming the plugins that the phone offers and, where it matters, their
 * answers. Replies of the back end come from a stubbed `fetch`, while settings, rights and the
 * maker's-name flag are written straight onto the shared objects that the services read.
 */
import { afterEach, expect, it, vi } from 'vitest'
import type { FakePhone } from '@/foundation/plugins/phone/fakePhone'
import { startOnPhone } from '@/foundation/plugins/phone/startOnPhone'

// Takes back the `fetch` that a test has stubbed, so that the next test does not get its replies.
afterEach(() => void vi.unstubAllGlobals())

/**
 * Each recorded call is the list of its arguments, and a toast's text is the first of them.
 */
const toastsOf = (phone: FakePhone) => phone.callsOf('Toast.show').map(([message]) => message)

// Android has a plugin action of its own for the moments and passes both pictures; iOS uses the
// general action and passes only the first.
it.each([
  ['android', 'shareToWeChatTimeLine', ['a', 'b']],
  ['ios', 'shareWithOptions', ['a']],
] as const)('shares pictures to the moments on %s', async (platform, action, files) => {
  const { phone } = await startOnPhone({ platform, services: ['SocialSharing'] })
  const { socialsharing, SOCIALSHARINGTYPE } = await import('./share')
  await socialsharing({ target: SOCIALSHARINGTYPE.WeChatToTimeLine, files: ['a', 'b'] })
  // `toEqual` ignores keys that are undefined, so the `message` that was never given does not have
  // to be listed.
  expect(phone.callsOf(`SocialSharing.${action}`)).toEqual([[{ files }]])
})

it("puts the maker's name only under one picture for WeChat, and only when asked to", async () => {
  const { phone } = await startOnPhone({ services: ['SocialSharing', 'Wechat'] })
  const { socialsharing, SOCIALSHARINGTYPE } = await import('./share')
  const { shareConfig } = await import('./shareConfig')
  const target = SOCIALSHARINGTYPE.WeChat
  // The flag is still false here, so even a single picture for WeChat goes through the general
  // sharing plugin.
  await socialsharing({ target, files: ['unasked'] })
  shareConfig.isWechatShareHasTZInfo = true
  await socialsharing({ target, files: ['table'], isFile: true })
  await socialsharing({ target, files: ['picture'] })
  // The lengths of the arrays must match too, so this also proves that neither the unasked picture
  // nor the document reached the WeChat plugin.
  expect(phone.callsOf('Wechat.share')).toMatchObject([
    [{ message: { media: { image: 'picture' } } }],
  ])
  // With no files `send` returns undefined, which `socialsharing` turns into a rejection.
  await expect(socialsharing({ files: [] })).rejects.toThrow()
})

it.each([
  ['android', { text: '已发货', scene: 'timeline', message: { media: {} } }],
  ['ios', { text: '已发货', scene: 'timeline' }],
] as const)('sends a text to WeChat on %s', async (platform, sent) => {
  const { phone } = await startOnPhone({ platform, services: ['Wechat'] })
  const { wechatShare } = await import('./wechat')
  await wechatShare('已发货', { toMoments: true })
  // The whole argument is compared, so on iOS an added `message` record would fail the test.
  expect(phone.callsOf('Wechat.share')).toEqual([[sent]])
})

it('opens only a mini-program that is named', async () => {
  const { phone } = await startOnPhone({ services: ['Wechat'] })
  const { handleOpenMiniProgram } = await import('./wechat')
  // Without a `userName` the function returns false before it reaches the plugin, so only the next
  // call is recorded, with its missing path sent as an empty string.
  await handleOpenMiniProgram({ path: 'pages/shop' })
  await handleOpenMiniProgram({ userName: 'gh_1' })
  expect(phone.callsOf('Wechat.openMiniProgram')).toEqual([
    [{ userName: 'gh_1', path: '', miniprogramType: 'release' }],
  ])
})

it('starts WeChat, and says so when it cannot', async () => {
  const { phone } = await startOnPhone({ platform: 'ios', services: ['AppLauncher', 'Toast'] })
  const { openWechat } = await import('./wechat')
  expect(await openWechat()).toBe(true)
  expect(phone.callsOf('AppLauncher.start')).toEqual([['wechat://']])

  // From here the same launcher fails; `openWechat` catches the error and answers false instead of
  // throwing.
  phone.answers['AppLauncher.start'] = { error: 'not installed' }
  expect(await openWechat()).toBe(false)
  // `openWechat` does not wait for its toast, so the message may arrive after the answer.
  await vi.waitFor(() => expect(toastsOf(phone)).toEqual(['打开微信失败，请重试！']))
})

// The buttons are cancel and confirm, so 1 refuses and 2 agrees. On iOS nothing is asked, which is
// why the chat opens there even with answer 1.
it.each([
  ['android', 1, 0],
  ['android', 2, 1],
  ['ios', 1, 1],
] as const)('on %s, button %i opens customer service %i times', async (platform, result, times) => {
  const answers = { 'Dialogs.confirm': { result } }
  const { phone } = await startOnPhone({ platform, services: ['Wechat', 'Dialogs'], answers })
  const { openWorkWeChatCustomer } = await import('./wechat')
  await openWorkWeChatCustomer({ corpId: 'ww1', corpUrl: 'https://kf.example' })
  expect(phone.callsOf('Wechat.openCustomerServiceChat')).toHaveLength(times)
})

// Without a published rule the salesperson is appended to the link; with one, 7 replaces `zelCid`
// and 3 replaces `isSalerId` inside the published address.
it.each([
  [false, '/brd/7&salerId=3'],
  [true, 'https://shop.example/7?saler=3'],
])("links to a salesperson's shop, with the published rule on: %s", async (isZsmLinkRule, link) => {
  const { ServerConfig } = await import('@/foundation/core/serverConfig')
  const { getCidAndSalerIdZsmUrl, getCidZsmUrl } = await import('./shopLinks')
  const baseZsmUrl = 'https://shop.example/zelCid?saler=isSalerId'
  ServerConfig.commonConfig = { zsmLinkRule: { isZsmLinkRule, baseZsmUrl } }
  expect(getCidAndSalerIdZsmUrl(getCidZsmUrl(7), 3).replace(location.origin, '')).toBe(link)
})

it("gives the coupons' short link, or says that there is none", async () => {
  const { getWechatShortUrl } = await import('./shopLinks')
  // Only the exact body `[4,5]` succeeds, which also checks that the coupon ids are posted as a
  // bare JSON array.
  vi.stubGlobal('fetch', async (_address: string, { body }: RequestInit) =>
    Response.json(body === '[4,5]' ? { statusCode: 1, object: 'short' } : { statusCode: 0 }),
  )
  expect(await getWechatShortUrl([4, 5])).toBe('short')
  await expect(getWechatShortUrl([6])).rejects.toThrow('获取小程序短链失败，请稍后重试')
})

// The first link holds two markers. `/friend/` is looked for before `/qq/`, so it picks the
// channel and is the only one cut out. The second link is refused at the question, and the third
// names no channel, so nothing is asked.
it.each([
  ['https://a.test/p/qq//friend/', 2, true, 'https://a.test/p/qq/'],
  ['https://a.test/p/friend/', 1, false, undefined],
  ['https://a.test/p', 2, false, undefined],
])('shares %s for a web page after button %d: %s', async (url, button, isShared, webpageUrl) => {
  const { phone } = await startOnPhone({
    services: ['Wechat', 'QQ', 'Dialogs'],
    answers: { 'Dialogs.confirm': { result: button } },
  })
  const { shareForWeb } = await import('./shareLinks')
  expect(await shareForWeb({ url })).toBe(isShared)
  // An empty list matches only when there were no calls at all.
  const sent = isShared ? [[{ scene: 'session', message: { media: { webpageUrl } } }]] : []
  expect(phone.callsOf('Wechat.share')).toMatchObject(sent)
})

// A request for permission is not a failure: it answers undefined, so callers such as `sendCard`,
// which compare with false, show no error.
it.each([
  ['申请权限', undefined],
  ['未安装微信', false],
])('answers a card that fails with %s: %s', async (error, answer) => {
  await startOnPhone({ services: ['Wechat'], answers: { 'Wechat.share': { error } } })
  const { shareMiniProgram } = await import('./shareLinks')
  expect(await shareMiniProgram({ webpageUrl: 'https://a.test', userName: 'gh' })).toBe(answer)
})

// The company's own name arrives percent-encoded and must be opened decoded. A successful reply
// without an object opens nothing, while a refused one falls back to the public mini program.
it.each([
  [{ statusCode: 1, object: { wxaAuthInfoVO: { userName: 'gh%5Fown' } } }, ['gh_own']],
  [{ statusCode: 1, object: null }, []],
  [{ statusCode: 0 }, ['gh_public']],
])('after the reply %j, opens the mini programs %j', async (reply, opened) => {
  const { phone } = await startOnPhone({ services: ['Wechat'] })
  vi.stubGlobal('fetch', async () => Response.json(reply))
  const { ServerConfig } = await import('@/foundation/core/serverConfig')
  ServerConfig.publicMiniProgramKey = 'gh_public'
  const { shareWechatExclusive } = await import('./miniPrograms')
  await shareWechatExclusive('pages/start/index')
  expect(phone.callsOf('Wechat.openMiniProgram')).toMatchObject(
    opened.map((userName) => [{ userName }]),
  )
})

it.each([
  { isAuthorized: false, couponStatus: 2, hasRight: true, goesOn: true, popups: 1 },
  { isAuthorized: false, couponStatus: 1, hasRight: false, goesOn: false, popups: 0 },
  { isAuthorized: true, couponStatus: 5, hasRight: true, goesOn: false, popups: 0 },
  { isAuthorized: true, couponStatus: 1, hasRight: true, goesOn: true, popups: 0 },
])('answers a coupon’s notice button: %j', async ({ hasRight, goesOn, popups, ...editor }) => {
  // `hasRight`, `goesOn` and `popups` steer the test; what remains of the row, `isAuthorized` and
  // `couponStatus`, is handed to the function as it is.
  await startOnPhone({ services: ['Toast'] })
  const { AppContext } = await import('@/foundation/core/appContext')
  AppContext.rights = new Set(hasRight ? ['marketingManagementEdit'] : [])
  const { officialPublicAccount } = await import('./officialAccount')
  const openAuthorization = vi.fn()
  expect(officialPublicAccount({ ...editor, openAuthorization })).toBe(goesOn)
  expect(openAuthorization).toHaveBeenCalledTimes(popups)
})

// Type 2 goes to the moments and type 1 to a friend. The refused reply ends in false before the
// user is asked anything.
it.each([
  [{ statusCode: 1, backUrl: 'https://a.test/bill' }, 2, 'timeline'],
  [{ statusCode: 1, backUrl: 'https://a.test/bill' }, 1, 'session'],
  [{ statusCode: 0 }, 1, undefined],
])('shares the link that the reply %j makes, by way %i, to %s', async (reply, type, scene) => {
  const { phone } = await startOnPhone({
    services: ['Wechat', 'Dialogs'],
    answers: { 'Dialogs.confirm': { result: 2 } },
  })
  vi.stubGlobal('fetch', async () => Response.json(reply))
  const { shareCommonUrl } = await import('./shareLinks')
  const card = { title: '对账单', description: '', thumb: '' }
  expect(await shareCommonUrl('/admin/share/bill.ac', card, type)).toBe(scene !== undefined)
  expect(phone.callsOf('Wechat.share')).toMatchObject(scene ? [[{ scene }]] : [])
})
