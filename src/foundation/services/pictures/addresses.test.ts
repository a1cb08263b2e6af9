/*
 * Checks the addresses that the picture helpers build, first without a watermark and then with one
 * that `loadWatermark` reads through a stubbed `fetch`. The watermark and the settings are shared
 * module state, so the session is ended before each test to keep one test's values out of the
 * next.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { endSession } from '@/foundation/core/appContext'
import { ServerConfig } from '@/foundation/core/serverConfig'
import {
  downPictureQuality,
  getAlbummType,
  getCompressPicture,
  getListPictureUrl,
  PLACEHOLDER_PICTURE,
} from './addresses'
import { getWatermarkStyle, handleDynamicWatermark, type PositionRecord } from './watermark'

const OWN = '/img/store/a.jpg'
const VIDEO = '/img/store/video/a.jpg'
const OUTSIDE = 'https://example.com/a.jpg'

/**
 * Every request gets this same reply. The list "1,2,3" turns the watermark on for showing, sharing
 * and downloading; a test passes "3" to have it on downloads alone.
 */
async function loadWatermark(
  watermarkStyleConfigList: PositionRecord[] = [],
  watermarkApplyConfig = '1,2,3',
) {
  const object = {
    watermarkApplyConfig,
    watermarkStyle: 'FIXED',
    styleNameMap: { albumxlarge: 'XL', albumsmall: 'S' },
    watermarkStyleConfigList,
  }
  vi.stubGlobal('fetch', async () => Response.json({ statusCode: 1, object }))
  await getWatermarkStyle()
}

beforeEach(endSession)

// The rows hold functions, not results, so that each address is built after `beforeEach` has run.
// In the last row the two question marks mark a link from a set: its "?2" is cut off, "?v=1"
// stays, and the style follows.
it.each<[() => string, string]>([
  [() => getListPictureUrl(''), PLACEHOLDER_PICTURE],
  [() => getListPictureUrl(OWN), `${OWN}@!goodalbum`],
  [() => getListPictureUrl(OWN, 300), `${OWN}?x-oss-process=image/resize,h_300`],
  [() => getListPictureUrl(`${OWN}@!small`), `${OWN}@!small`],
  [() => getListPictureUrl(OUTSIDE), OUTSIDE],
  [() => getAlbummType(VIDEO, 'albumxlarge'), VIDEO],
  [() => downPictureQuality(OWN), `${OWN}@!albumxlarge`],
  [() => getCompressPicture(OWN), `${OWN}@!downloadHDPic`],
  [() => getCompressPicture(`${OWN}?v=1?2`, 'share'), `${OWN}?v=1@!sharePic`],
])('without a watermark, %s', (address, expected) => {
  expect(address()).toBe(expected)
})

it('downloads the original when the user chose so', () => {
  // No download style belongs to 3, so the address gets no suffix.
  ServerConfig.businessConfigValue = { downPictureQuality: 3 }
  expect(downPictureQuality(OWN)).toBe(OWN)
})

describe('with a watermark', () => {
  // A style is spelled into the watermark's query only if it has a mapped name. "albumsmall" has
  // one and still stays without the watermark, and "unmapped" falls back to the plain style. The
  // setting "4" is not in the applied list, so nothing is drawn. In the last row the old query
  // gives way to the watermark's.
  it.each<[() => string, string]>([
    [() => getAlbummType(OWN, 'albumxlarge'), `${OWN}?FIXED,XL`],
    [() => getAlbummType(OWN, 'albumsmall'), `${OWN}@!albumsmall`],
    [() => getAlbummType(OWN, 'unmapped'), `${OWN}@!unmapped`],
    [() => getAlbummType(OWN, 'albumxlarge', { noWatermark: true }), `${OWN}@!albumxlarge`],
    [() => getAlbummType(OWN, undefined, { setting: '4' }), OWN],
    [() => downPictureQuality(OWN), `${OWN}?FIXED,XL`],
    [() => getCompressPicture(`${OWN}?old`, 'share'), `${OWN}?FIXED`],
  ])('%s', async (address, expected) => {
    await loadWatermark()
    expect(address()).toBe(expected)
  })

  it('stacks its lines from the bottom in a lower corner, and from the middle in the centre', async () => {
    const extraParameter = '{"showGoodsName":true}'
    const looks = { color: 'FFFFFF', shadow: 50, transparency: 80 }
    // The goods name is added as a second line. In the lower corner the word sits at y_0 and the
    // name above it at y_55, clear of the 50 high text. The centred one shifts by `voffset`
    // instead, and its broken JSON only means that it has no extra lines. "??>" shows the base64
    // made fit for an address: "Pz8+" becomes "Pz8-".
    await loadWatermark([
      { position: 'se', size: 50, watermarkWord: '新品', extraParameter, ...looks },
      { position: 'center', watermarkWord: '??>', extraParameter: '{' },
    ])
    expect(handleDynamicWatermark({ goodName: '衬衫' })).toBe(
      'x-oss-process=image' +
        '/watermark,text_6KGs6KGr,size_50,color_FFFFFF,shadow_50,t_80,g_se,y_55' +
        '/watermark,text_5paw5ZOB,size_50,color_FFFFFF,shadow_50,t_80,g_se,y_0' +
        '/watermark,text_Pz8-,size_50,g_center,voffset_-0',
    )
  })

  it('saves a download with its watermark alone where shares have none', async () => {
    await loadWatermark([{ position: 'se', watermarkWord: '店' }], '3')
    const download = downPictureQuality(OWN, { goods: { name: '衬衫' } })
    expect(download).toContain('watermark')
    // The address already spells out its processing, and a style appended to it would spoil that
    // query, so it must come back unchanged.
    expect(getCompressPicture(download)).toBe(download)
  })

  it('keeps it while only half of it can be read again, and not once there is none', async () => {
    await loadWatermark()
    // One of the two requests fails while the other brings an empty list. Half an answer must not
    // replace the watermark that is held.
    vi.stubGlobal('fetch', async (address: string) =>
      address.includes('getWatermarkStyle')
        ? new Response('', { status: 500 })
        : Response.json({ object: { watermarkStyleConfigList: [] } }),
    )
    await getWatermarkStyle()
    expect(getAlbummType(OWN)).toBe(`${OWN}?FIXED`)
    // Here both requests succeed without an object, which means that there is no watermark, so the
    // held one goes.
    vi.stubGlobal('fetch', async () => Response.json({ statusCode: 1 }))
    await getWatermarkStyle()
    expect(getAlbummType(OWN)).toBe(OWN)
  })

  it("forgets it with the company's session", async () => {
    await loadWatermark()
    endSession()
    expect(getAlbummType(OWN)).toBe(OWN)
  })
})
