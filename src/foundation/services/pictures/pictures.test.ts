/*
 * Follows pictures through picking, uploading and saving, on a phone with only the plugins that a
 * test names, plus toasts. `start` comes first in each test and answers dialogs by itself; the
 * service is imported afterwards. Some tests script the plugins' answers, others replace a
 * plugin's method or `fetch` to make one chosen picture fail, and the outcome is read from the
 * result, the recorded calls and the last toast.
 */
import { describe, expect, it, vi } from 'vitest'
import { watchEffect } from 'vue'
import type { FakePhoneOptions } from '@/foundation/plugins/phone/fakePhone'
import { startOnPhone } from '@/foundation/plugins/phone/startOnPhone'

/** Each dialog is answered at once, with the button of that place or by the back button. */
async function start(options: FakePhoneOptions, button?: number) {
  const started = await startOnPhone({ ...options, services: [...options.services, 'Toast'] })
  const { dialogs } = await import('@/foundation/platform/windows/windows')
  // Nothing is mounted that would close the progress box.
  watchEffect(() => dialogs[0]?.answer(button))
  const expectToast = (message: string) =>
    vi.waitFor(() => expect(started.phone.callsOf('Toast.show').pop()?.[0]).toBe(message))
  return { ...started, expectToast }
}

describe('picking', () => {
  const answers = {
    'ImagePicker.getPictures': { result: ['/DCIM/a.jpg', 'file:///b.jpg'] },
    'Camera.getPicture': { result: '/DCIM/a.jpg' },
  }

  it.each([
    ['android', 'ImagePicker', ['file:///DCIM/a.jpg', 'file:///b.jpg']],
    ['ios', 'ImagePicker', ['/DCIM/a.jpg', 'file:///b.jpg']],
    ['android', 'Camera', ['file:///DCIM/a.jpg']],
  ] as const)('answers readable addresses on %s with %s', async (platform, service, addresses) => {
    await start({ platform, services: [service], answers })
    const { openCameraRoll } = await import('./camera')
    expect(await openCameraRoll()).toEqual(addresses)
  })

  // Without a setting the quality is 50. `notCompress` beats a given quality, and 100 turns
  // compression off. A width is sent as both sides on Android and dropped on iOS, and a given
  // `allowEdit` overrules the stored "true".
  it.each([
    ['android', {}, { quality: 50, compress: true, allowEdit: true }],
    ['android', { notCompress: true, quality: 60 }, { quality: 100, compress: false }],
    ['android', { width: 1080, allowEdit: false }, { width: 1080, height: 1080, allowEdit: false }],
    ['ios', { width: 1080, quality: 60 }, { quality: 60, width: undefined }],
  ] as const)('on %s turns %j into %j', async (platform, options, sent) => {
    const { phone } = await start({ platform, services: ['ImagePicker'], answers })
    localStorage.setItem('allowEditGoodImg', 'true')
    await (await import('./camera')).openCameraRoll(options)
    const [asked] = phone.callsOf('ImagePicker.getPictures').flat()
    // `toMatchObject` wants an expected key to exist even if its value is undefined, so a width
    // that was not sent is filled in as undefined first.
    expect({ width: undefined, ...Object(asked) }).toMatchObject(sent)
  })

  // The columns are whether the permission is held, the answer to a request, the requests expected
  // and how often the picker opens. Only Android without the permission asks, and only a denial
  // there keeps the picker shut. The nesting reads as one call with one argument, a list.
  it.each([
    ['android', true, 'denied', [], 1],
    ['android', false, 'granted', [[['READ_MEDIA_IMAGES']]], 1],
    ['android', false, 'denied', [[['READ_MEDIA_IMAGES']]], 0],
    ['harmony', false, 'denied', [], 1],
  ] as const)('on %s, held: %s, then %s', async (platform, isHeld, answer, asked, opened) => {
    const { phone } = await start({
      platform,
      services: ['ImagePicker', 'Permissions'],
      answers: {
        ...answers,
        'Permissions.has': { result: isHeld },
        'Permissions.request': { result: answer },
      },
    })
    await (await import('./camera')).openCameraRoll()
    expect(phone.callsOf('Permissions.request')).toEqual(asked)
    expect(phone.callsOf('ImagePicker.getPictures')).toHaveLength(opened)
  })
})

it('uploads the rest when one picture is too large and one is lost, and says so', async () => {
  const { pluginProxy, expectToast } = await start({ services: [] })
  // One byte above 10 MiB, the smallest size that is too large.
  const sizeOf = (address: string) => (address === 'large' ? 10 * 1024 * 1024 + 1 : 1)
  pluginProxy.files.read = async (address) => new Blob([new Uint8Array(sizeOf(address))])
  vi.stubGlobal('fetch', async (address: string) => {
    if (address.includes('lost')) throw new TypeError()
    return Response.json({ statusCode: 1, object: { id: 5, host: 'https://store.example' } })
  })
  const { uploadPictures } = await import('./upload')
  const observer = {
    onStart: vi.fn(),
    onTooLarge: vi.fn(),
    onFormRequest: vi.fn(),
    onBatchEnd: vi.fn(),
  }
  const uploaded = await uploadPictures(['large', 'lost', 'fine'], 'goodsAlbum', { observer })
  expect(uploaded).toMatchObject([{ id: 5 }])
  expect(observer.onTooLarge).toHaveBeenCalledOnce()
  // The large picture counts among the failed as well: 2 failed are "large" and "lost", 1 of them
  // large.
  expect(observer.onBatchEnd).toHaveBeenCalledWith({ uploaded: 1, failed: 2, large: 1 })
  await expectToast('图片上传成功:1张，上传失败:2张，其中1张图片大于10M。')
})

// Button 2 sends the failed pictures again, and button 1 settles for those that arrived. The ids
// keep the order of the pictures, though "b" arrives last in the first row.
it.each([
  [2, [1, 2, 3], ['a', 'b', 'c', 'b', 'c', 'b']],
  [1, [1], ['a', 'b', 'c']],
])('a tap on button %i after the line went down ends with %j', async (button, ids, sent) => {
  const { pluginProxy } = await start({ services: [] }, button)
  pluginProxy.files.read = async () => new Blob(['picture'])
  // The failures to come, in order: a request fails only if its name is first here, and is then
  // struck off. With button 2, b and c fail, then b fails again while c passes, and the third
  // round brings b through.
  const lost = ['b', 'c', 'b']
  const asked: string[] = []
  vi.stubGlobal('fetch', async (address: string) => {
    const name = /fileName=(.)\.jpg/.exec(address)?.[1]
    if (name) {
      asked.push(name)
      if (name === lost[0]) throw new TypeError(lost.shift())
    }
    // A request without a file name is answered with the id of the picture named last. That holds
    // only while pictures are sent one at a time.
    const id = ['a', 'b', 'c'].indexOf(asked[asked.length - 1] ?? '') + 1
    return Response.json({ statusCode: 1, object: { id, host: 'https://store.example' } })
  })
  const { uploadPictures } = await import('./upload')
  const uploaded = await uploadPictures(['a', 'b', 'c'], 'goodsAlbum')
  expect(uploaded.map(({ id }) => id)).toEqual(ids)
  expect(asked).toEqual(sent)
})

// An outside link may carry the "file:" scheme, and following it would send a private file from
// the device to the store. It must be dropped before anything is read.
it("never uploads one of the phone's files for an outside link", async () => {
  const { phone } = await start({ services: ['Files'] })
  await (await import('./upload')).uploadOutsidePictures(['file:///secret.jpg'], 'goodsAlbum')
  expect(phone.callsOf('Files.read')).toEqual([])
})

// An ordinary failure does not stop the rest, so all three are tried and the counts are told. A
// missing permission ends the run at the second picture, with its own message and no counts.
it.each([
  [undefined, true, 3, '图片下载成功！'],
  ['timeout', false, 3, '图片下载失败！已保存2张，1张未保存'],
  ['noPermission', false, 2, '请允许访问您设备上的照片、媒体内容和文件！'],
])('saves three pictures of which the second meets %s', async (reason, isDone, tries, message) => {
  const { pluginProxy, expectToast } = await start({ services: [] })
  const { PluginError } = await import('@/foundation/plugins')
  const saveImage = vi.fn(async (url: string) => {
    if (reason && url === 'b') throw new PluginError(reason)
  })
  pluginProxy.album = { saveImage }
  expect(await (await import('./album')).saveImageToAlbum(['a', 'b', 'c'])).toBe(isDone)
  expect(saveImage).toHaveBeenCalledTimes(tries)
  await expectToast(message)
})
