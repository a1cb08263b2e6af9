/*
 * Runs a range of device services against a phone whose plugins answer from a table keyed
 * "Service.method". All but the push and the industry tests start that phone first, then import
 * the service, and judge it by its return value, by the calls that the phone recorded, or by what
 * it left in state and storage. Where a plugin reports events, the test emits them itself while
 * the service's call is still running.
 */
import { expect, it, vi } from 'vitest'
import { startOnPhone } from '@/foundation/plugins/phone/startOnPhone'

it('reports a refused copy as failed', async () => {
  const answers = { 'Clipboard.copy': { error: 'denied' } }
  await startOnPhone({ services: ['Clipboard', 'Toast'], answers })
  expect(await (await import('./clipboard')).copyText('XS001')).toBe(false)
})

it('lists the contacts that have a name, each with its first number', async () => {
  const phoneNumbers = [{ value: '+86 138 0013-8000' }, { value: '110' }]
  // The second contact has no name and is dropped. The third has no numbers at all and must still
  // come out, with an empty mobile.
  const result = [{ displayName: '陈', phoneNumbers }, { phoneNumbers }, { displayName: '丁' }]
  await startOnPhone({ services: ['Contacts'], answers: { 'Contacts.find': { result } } })
  // Of 陈's two numbers only the first counts, and it loses its +86, its space and its hyphen: "+86
  // 138 0013-8000" becomes "13800138000".
  expect(await (await import('./contacts')).findContacts()).toMatchObject([
    { name: '陈', mobile: '13800138000' },
    { name: '丁', mobile: '' },
  ])
})

it("writes a file inside the app's folder, whatever its name holds", async () => {
  const { phone } = await startOnPhone({ services: ['Files'] })
  await (
    await import('./files')
  ).saveFile('../对账 单.csv', new Blob(['1,2'], { type: 'text/csv' }))
  // The slash and the space each become an underscore, so "../" can no longer climb out of the
  // folder. The content goes over as base64.
  expect(phone.callsOf('Files.write')).toEqual([
    ['externalData', '.._对账_单.csv', btoa('1,2'), 'text/csv'],
  ])
})

it('shows how far a video is, and refuses a second until the first is put away', async () => {
  // This download stays unanswered, which keeps the first video under way while progress arrives
  // and a second is asked for.
  const answers = { 'Downloads.download': 'never' } as const
  const { phone } = await startOnPhone({
    version: '9',
    services: ['Downloads', 'Dialogs'],
    answers,
  })
  const { saveVideoToAlbum } = await import('./video/saveVideo')
  const { dialogs } = await import('@/foundation/platform/windows/windows')
  void saveVideoToAlbum('first', 'a.mp4')
  phone.emit('Downloads.progress', { name: 'a.mp4', loaded: 500_000, total: 3_000_000 })
  // An event with a total of 0 gives no usable share, so the text must stay at the one before:
  // 500,000 of 3,000,000 is 16.67%, with a KB counted as 1,000 bytes.
  phone.emit('Downloads.progress', { name: 'a.mp4', loaded: 600_000, total: 0 })
  expect(dialogs[0]?.props).toMatchObject({
    state: { text: '正在下载中（500.00KB/3.00MB） 16.67%' },
  })

  // This call is awaited because it is turned down at once; "second" must be missing from the
  // downloads below.
  await saveVideoToAlbum('second')
  dialogs[0]?.answer()
  // Answering the dialog settles a promise, and what waits on it runs only in a later microtask.
  // Without this pause the third call could still find the first video in the way.
  await Promise.resolve()
  void saveVideoToAlbum('third')
  const urls = () => phone.callsOf('Downloads.download').map(([url]) => url)
  await vi.waitFor(() => expect(urls()).toEqual(['first', 'third']))
})

it("counts a push's day from five in the morning, also over the new year", async () => {
  const { isPush } = await import('./rememberedStates')
  // The calls must run in this order, since each one is remembered for the next. 10:00 is the
  // first of its day, 23:00 and 04:59 still belong to December 31, and 05:00 opens a new day. The
  // strings carry no zone, so they are read as local time.
  const times = ['2025-12-31T10:00', '2025-12-31T23:00', '2026-01-01T04:59', '2026-01-01T05:00']
  expect(times.map((time) => isPush('good', Date.parse(time)))).toEqual([false, true, true, false])
})

it('never reports a hot update as installed when its download failed', async () => {
  const { phone } = await startOnPhone({
    services: ['HotUpdate'],
    answers: { 'HotUpdate.sync': { error: 'offline' } },
  })
  const { appHotUpdateObj, appHotUpdateSilent } = await import('./hotUpdate')
  await appHotUpdateSilent('key')
  expect(appHotUpdateObj).toMatchObject({
    appHotUpdateSilentStatus: 'ERROR',
    isNeedNotifyApplicationReady: false,
  })

  delete phone.answers['HotUpdate.sync']
  // Not awaited yet: the installed status has to arrive while the service is listening, and only
  // then can the call finish with the flag set.
  const installing = appHotUpdateSilent('key')
  phone.emit('HotUpdate.status', 'UPDATE_INSTALLED')
  await installing
  expect(appHotUpdateObj.isNeedNotifyApplicationReady).toBe(true)
})

// Each row gives the answer to the check, the questions that the user must then see, in order, and
// the number of restarts. With no update there is neither a question nor a restart.
it.each([
  ['none', { result: null }, [], 0],
  [
    'one that installs',
    { result: { description: '修复打印' } },
    ['修复打印', '更新已完成，重启后生效'],
    1,
  ],
])('offers a hot update when asked, and finds %s', async (_found, update, questions, restarts) => {
  const answers = { 'HotUpdate.checkForUpdate': update, 'Dialogs.confirm': { result: 2 } }
  const { phone } = await startOnPhone({ services: ['HotUpdate', 'Dialogs', 'Toast'], answers })
  const { pluginProxy } = await import('@/foundation/plugins')
  // The stub installs at once by reporting the status itself, so no download has to be played
  // through.
  vi.spyOn(pluginProxy.hotUpdate!, 'sync').mockImplementation(async (_key, { onStatus }) =>
    onStatus('UPDATE_INSTALLED'),
  )
  // Unlike `vi.mock`, `vi.doMock` is not hoisted and touches only later imports, so it has to
  // stand before the import of the service. The work then runs without a progress window.
  vi.doMock('./progress/progress', () => ({
    withProgress: (_text: string, work: () => unknown) => work(),
  }))
  await (await import('./hotUpdate')).appHotUpdate(true)
  vi.doUnmock('./progress/progress')
  expect(phone.callsOf('Dialogs.confirm').map(([question]) => question)).toEqual(questions)
  expect(phone.callsOf('HotUpdate.restartApplication')).toHaveLength(restarts)
})

// On Android the answer joins the permission's name and the caller's own message; on iOS there is
// no problem to tell. Neither may lead to a request.
it.each([
  ['android', '未授权相机权限，无法扫码'],
  ['ios', undefined],
] as const)('tells on %s of a missing permission without asking for it', async (platform, text) => {
  const { phone } = await startOnPhone({ platform, services: ['Permissions'] })
  const { permissionProblem } = await import('./permissions')
  expect(await permissionProblem({ key: 'CAMERA', name: '相机', errorMsg: '无法扫码' })).toBe(text)
  expect(phone.callsOf('Permissions.request')).toEqual([])
})

// The app runs as 5.31.0. Only the first row hides the assistant: its version, 5.30.0, is not the
// app's, and its channel is the one that counts here. Changing either of the two shows it again.
it.each([
  ['5.30.0', 'android-tavrelVQ', true],
  ['5.30.0', 'Huawei-Channel', false],
  ['5.31.0', 'android-tavrelVQ', false],
])('with %s approved by %s, the AI assistant is hidden: %s', async (version, channel, isHidden) => {
  await startOnPhone({ services: [] })
  const { ServerConfig } = await import('@/foundation/core/serverConfig')
  ServerConfig.innerAppVersion = '5.31.0'
  ServerConfig.commonConfig = {
    aiAssistantVersionVerify: version,
    aiAssistantChannelVerify: [channel],
  }
  expect((await import('./aiAssistantGate')).verifyAiAssistant()).toBe(isHidden)
})

it("keeps the company's logo on the device, and no old one when the new cannot be read", async () => {
  const answers = { 'Files.read': { result: btoa('logo') } }
  const { phone } = await startOnPhone({ services: ['Files'], answers })
  const { getImageBase64String } = await import('./pictures/companyPictures')
  await getImageBase64String('first.png')
  expect(localStorage.getItem('companyLogoBase64')).toBe(btoa('logo'))
  // The second read fails, and the stored logo must become empty. Skipping the write would leave
  // the first logo in place under the second address.
  phone.answers['Files.read'] = { error: 'offline' }
  await getImageBase64String('second.png')
  expect(localStorage.getItem('companyLogoBase64')).toBe('')
})

it("asks for the industries' pictures until they have arrived once", async () => {
  const { getImgUrlList, industryInfo } = await import('./pictures/companyPictures')
  const fetch = vi.fn(async () => Response.json({ imgList: [{ name: '服装', imgUrl: 'a.png' }] }))
  vi.stubGlobal('fetch', fetch.mockRejectedValueOnce(new TypeError('offline')))
  // The first turn fails and leaves the list empty, the second fills it, and the third finds it
  // filled and does not ask: three turns, two fetches.
  for (let turn = 0; turn < 3; turn++) await getImgUrlList()
  expect(industryInfo.imgList).toEqual({ 服装: 'a.png' })
  expect(fetch).toHaveBeenCalledTimes(2)
})
