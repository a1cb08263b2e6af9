/*
 * Checks the path from stored area ids to a spelled address, from a map service's reply to an area
 * and a description, and from points to map app links, their launch and the search for the phone's
 * position. Most cases compare plain values; launching runs against a simulated phone, and
 * positioning against fake time and a failing network.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { effectScope } from 'vue'
import { cityOnce, getAddressName, missingAreaLevel } from '@/foundation/core/places/addressTexts'
import { loadAreas } from '@/foundation/core/places/areas'
import { distanceBetween } from '@/foundation/core/places/points'
import { startOnPhone } from '@/foundation/plugins/phone/startOnPhone'
import { MAP_APPS, MAP_TYPE } from './mapLinks'
import { areaOfPlace, makeFormattedAddress } from './places'
import { usePositioning } from './position'

// The positioning cases fake the clock, `navigator` and `fetch`, so each must hand the real ones
// back before the next case starts.
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

// 339999 is no known county, so the city 330100 decides and brings its province along; the
// province id 1 is ignored. With no known level, the street text stands alone.
it.each([
  [{ provinceId: 1, cityId: 330100, countyId: 339999, address: '1号' }, '浙江省杭州市1号'],
  [{ countyId: '330106' }, '浙江省杭州市西湖区'],
  [{ provinceId: 1, address: '1号' }, '1号'],
])('spells %j from the lowest level that is known', async (address, text) => {
  expect(await getAddressName(address)).toBe(text)
})

it('saves no address without its area when the table of areas cannot be had', async () => {
  // Modules are reset so that the import below loads the table anew. `doMock` is not hoisted, so
  // the table imported at the top stays intact.
  vi.resetModules()
  vi.doMock('@vant/area-data', () => Promise.reject(new Error('offline')))
  const fresh = await import('@/foundation/core/places/addressTexts')
  const place = { countyId: 330106, address: '1号' }
  // Saving must fail here, since the stored text would lack its area. Merely showing the address
  // may go on without it.
  await expect(fresh.spellAddress(place)).rejects.toThrow()
  expect(await fresh.getAddressName(place)).toBe('1号')
  expect(await fresh.spellAddress({ countyId: '', address: '1号' })).toBe('1号')
  vi.doUnmock('@vant/area-data')
})

it('writes a city that is its own province once', async () => {
  const stored = await getAddressName({ countyId: 310115, address: '1号' })
  expect(cityOnce(stored)).toBe('上海市浦东新区1号')
  expect(cityOnce('上海市 上海市 浦东新区')).toBe('上海市 浦东新区')
  expect(cityOnce('吉林省吉林市龙潭区')).toBe('吉林省吉林市龙潭区')
})

// An empty choice and an unknown id raise no complaint. 330000 needs a city and a county, whereas
// 710000 is complete alone and 441900 is complete as a city.
it.each([
  [[], undefined],
  [[330000], '地区城市不能为空'],
  [[330000, 330100, ''], '地区区县不能为空'],
  [[330000, 330100, 330106], undefined],
  [[1], undefined],
  [[710000], undefined],
  [[440000, 441900], undefined],
])('finds the area %j to lack %s', async (ids, problem) => {
  expect(missingAreaLevel(await loadAreas(), ids)).toBe(problem)
})

it('takes the area of a place from our own table', async () => {
  // The last six digits count, so 156330199 is read as 330199. That county is unknown, the city
  // 330100 is found, and its own province 330000 replaces the contradicting 110000 of the reply.
  const place = { county_code: '156330199', city_code: '156330100', province_code: '156110000' }
  expect(areaOfPlace(await loadAreas(), place)).toEqual({
    provinceId: 330000,
    cityId: 330100,
    countyId: '',
  })
})

// A landmark beats an address, and an address beats a road. The second place has a distance but no
// direction, so both are left out.
it.each([
  [
    { town: '翠苑', poi: '市场', poi_distance: 5, poi_position: '西北', road: '路' },
    '翠苑市场西北约5米',
  ],
  [{ street: '街', address: '4号', address_distance: 9, road: '路' }, '街4号'],
  [{ town: null }, ''],
])('describes the place %j', (place, text) => {
  expect(makeFormattedAddress(place)).toBe(text)
})

it('measures a degree at the equator, and less further north', () => {
  const eastwards = (lat: number) => distanceBetween({ lng: 120, lat }, { lng: 121, lat })
  expect([eastwards(0), eastwards(60)].map(Math.round)).toEqual([111_319, 55_659])
})

/**
 * The name holds both signs that could break a link: `&` would begin a new parameter, and a comma
 * would split Apple's `daddr`, where it becomes a space.
 */
const shop = { name: 'A&B,店', lng: 120.1, lat: 30.2 }
const { AMAP, BAIDU, APPLE } = MAP_TYPE

it.each([
  [
    AMAP,
    true,
    'iosamap://navi?sourceApplication=Corvio&poiname=A%26B,%E5%BA%97&poiid=&lat=30.2&lon=120.1&dev=0&style=2',
  ],
  [
    BAIDU,
    false,
    'baidumap://map/navi?query=A%26B,%E5%BA%97&location=30.2,120.1&coord_type=bd09ll&type=BLK&src=com.tavrel.corvio',
  ],
  [APPLE, true, 'https://maps.apple.com/?daddr=A%26B%20%E5%BA%97,30.2,120.1&dirflg=d'],
])('writes the link of map app %i so that a name adds nothing to it', (mapType, isIOS, link) => {
  expect(MAP_APPS[mapType].toPoint(shop, isIOS)).toBe(link)
})

it('numbers the unnamed way points of an Apple route, and stops at one without a position', () => {
  const waypoints = [
    { lng: 1, lat: 2 },
    { lng: 3, lat: 4 },
  ]
  const link = MAP_APPS[APPLE].along({ waypoints, destinationPoint: shop }, true)
  expect(new URL(link).searchParams.getAll('daddr')).toEqual([
    '途经点 1,2,1',
    '途经点 2,4,3',
    'A&B 店,30.2,120.1',
  ])
  // The first point passes and the second has no longitude, so the message counts it as 2, not by
  // its index 1.
  expect(() => MAP_APPS[APPLE].along({ waypoints: [shop, { lat: 4 }] }, true)).toThrow(
    '途经点2必须包含纬度和经度',
  )
})

it('hands Android the package with the link, and says when the map app is missing', async () => {
  const { phone } = await startOnPhone({ platform: 'android', services: ['AppLauncher', 'Toast'] })
  const { navigateTo, navigateMultiWay } = await import('./navigation')
  const toasts = () => phone.callsOf('Toast.show').map(([text]) => text)

  phone.answers['AppLauncher.canLaunch'] = { result: false }
  navigateTo(shop)
  await expect.poll(toasts).toEqual(['检测到未安装高德地图，请先安装高德地图'])

  phone.answers['AppLauncher.canLaunch'] = { result: true }
  navigateMultiWay({ waypoints: [shop], mapType: BAIDU })
  await expect.poll(toasts).toContain('正在打开百度地图')
  // One start for two requests: the missing app got a toast and was never launched.
  expect(phone.callsOf('AppLauncher.start')).toEqual([
    [{ packageName: 'com.baidu.BaiduMap', link: expect.stringContaining('viaPoints=') }],
  ])
})

// Attempts run at once and then each second. Twenty failures are reached after 19 seconds; a
// window of 2500 ms sees those at 0, 1000 and 2000.
it.each([
  ['after twenty failures', 60_000, 20],
  ['with its window', 2500, 3],
])('gives up locating %s', async (_when, windowLife, attempts) => {
  vi.useFakeTimers()
  // Without `geolocation` each attempt falls through to the network lookup, so the calls of
  // `fetch` count the attempts.
  vi.stubGlobal('navigator', {})
  const request = vi.fn(() => Promise.reject(new Error()))
  vi.stubGlobal('fetch', request)
  const scope = effectScope()
  const position = scope.run(() => usePositioning().getCurrentPosition())

  await vi.advanceTimersByTimeAsync(windowLife)
  scope.stop()
  // A further minute shows that no timer outlives the scope.
  await vi.advanceTimersByTimeAsync(60_000)

  expect(await position).toBeUndefined()
  expect(request).toHaveBeenCalledTimes(attempts)
})
