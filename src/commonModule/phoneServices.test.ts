/*
 * Checks the phone-facing helpers against a fake phone, whose scripted answers and emitted events
 * stand for the plugins and whose recorded calls are compared. Tests that need the phone start it
 * before they import the module under test, so keep that order.
 */
import { expect, it, vi } from 'vitest'
import { startOnPhone } from '@/plugins/phone/startOnPhone'

it('reports a refused copy as failed', async () => {
  const answers = { 'Clipboard.copy': { error: 'denied' } }
  await startOnPhone({ services: ['Clipboard', 'Toast'], answers })
  expect(await (await import('./clipboard')).copyText('XS001')).toBe(false)
})

it('lists the contacts that have a name, each with its first number', async () => {
  // Only the first number counts, stripped of its blank and hyphen. The entry without a name is
  // dropped, and one without numbers gets an empty mobile.
  const phoneNumbers = [{ value: '138 0013-8000' }, { value: '110' }]
  const result = [{ displayName: '陈', phoneNumbers }, { phoneNumbers }, { displayName: '丁' }]
  await startOnPhone({ services: ['Contacts'], answers: { 'Contacts.find': { result } } })
  expect(await (await import('./contacts')).findContacts()).toMatchObject([
    { name: '陈', mobile: '13800138000' },
    { name: '丁', mobile: '' },
  ])
})

// Both files are passed on Android, but only the first on iOS.
it.each([
  ['android', 'shareToWeChatTimeLine', ['a', 'b']],
  ['ios', 'shareWithOptions', ['a']],
] as const)('shares pictures to the moments on %s', async (platform, action, files) => {
  const { phone } = await startOnPhone({ platform, services: ['SocialSharing'] })
  const { socialsharing, SOCIALSHARINGTYPE } = await import('./sharing/share')
  await socialsharing({ target: SOCIALSHARINGTYPE.WeChatToTimeLine, files: ['a', 'b'] })
  expect(phone.callsOf(`SocialSharing.${action}`)).toEqual([[{ files }]])
})

// The slash and the blank both become underscores, so `../` can't lead out of the folder. The
// content is handed over as base64.
it("writes a file inside the app's folder, whatever its name holds", async () => {
  const { phone } = await startOnPhone({ services: ['Files'] })
  await (
    await import('./files')
  ).saveFile('../对账 单.csv', new Blob(['1,2'], { type: 'text/csv' }))
  expect(phone.callsOf('Files.write')).toEqual([
    ['externalData', '.._对账_单.csv', btoa('1,2'), 'text/csv'],
  ])
})

it('shows how far a video is, and refuses a second until the first is put away', async () => {
  const answers = { 'Downloads.download': 'never' } as const
  const { phone } = await startOnPhone({
    version: '9',
    services: ['Downloads', 'Dialogs'],
    answers,
  })
  const { saveVideoToAlbum } = await import('./video/saveVideo')
  const { dialogs } = await import('@/platform/windows')
  // Not awaited, because the download is scripted never to finish.
  void saveVideoToAlbum('first', 'a.mp4')
  phone.emit('Downloads.progress', { name: 'a.mp4', loaded: 500_000, total: 3_000_000 })
  // A total of 0 gives no percentage, so the text must stay at the earlier 500,000 of 3,000,000,
  // which is 16.67%.
  phone.emit('Downloads.progress', { name: 'a.mp4', loaded: 600_000, total: 0 })
  expect(dialogs[0]?.props).toMatchObject({
    state: { text: '正在下载中（500.00KB/3.00MB） 16.67%' },
  })

  // Can be awaited, as a refused call returns at once; its URL must be missing from the downloads
  // below.
  await saveVideoToAlbum('second')
  dialogs[0]?.answer()
  // Lets the code that waits for the dialog's answer run before the third call.
  await Promise.resolve()
  void saveVideoToAlbum('third')
  const urls = () => phone.callsOf('Downloads.download').map(([url]) => url)
  await vi.waitFor(() => expect(urls()).toEqual(['first', 'third']))
})

it("counts a push's day from five in the morning, also over the new year", async () => {
  const { isPush } = await import('./rememberedStates')
  // The order matters, since each call can affect the next answer: 04:59 still belongs to the day
  // before, and 05:00 starts a new one.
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

  // Without the scripted error the second attempt can go through. The status is emitted before the
  // await, while the installation is still running.
  delete phone.answers['HotUpdate.sync']
  const installing = appHotUpdateSilent('key')
  phone.emit('HotUpdate.status', 'UPDATE_INSTALLED')
  await installing
  expect(appHotUpdateObj.isNeedNotifyApplicationReady).toBe(true)
})
