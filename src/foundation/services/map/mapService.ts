import { mapService } from '@/foundation/core/domains'
import type { Sent } from '@/foundation/core/http/sent'
import { pointOf, type Coordinate, type Point } from '@/foundation/core/places/points'
import type { Place, PlaceDetails } from './places'

const TIMEOUT_MS = 6000

/** Not through `diraServices`: the service is not ours, and is to get none of our headers. */
async function ask<Reply>(request: string): Promise<Sent<Reply>> {
  const address = `${mapService.host}${request}tk=${encodeURIComponent(mapService.key)}`
  const response = await new Promise<Response>((resolve, reject) => {
    const giveUp = () => reject(new Error('网络请求错误'))
    const timer = setTimeout(giveUp, TIMEOUT_MS)
    void fetch(address, { credentials: 'omit' })
      .then(resolve, giveUp)
      .then(() => clearTimeout(timer))
  })
  if (response.status !== 200) throw new Error(`请求失败，状态码: ${response.status}`)
  try {
    return Object(await response.json())
  } catch (error) {
    throw new Error(`解析响应失败: ${String(error)}`, { cause: error })
  }
}

const asParameter = (query: object) => encodeURIComponent(JSON.stringify(query))

/** The first ten places with these words, anywhere in the world. None when the service fails. */
export async function mapSearch(keyWord: string): Promise<Place[]> {
  const postStr = asParameter({
    keyWord: keyWord.trim(),
    level: 12,
    mapBound: '-180,-90,180,90',
    queryType: 1,
    start: 0,
    count: 10,
  })
  try {
    const { pois } = await ask<{ pois: Place[] }>(`/v2/search?postStr=${postStr}&type=query&`)
    return (pois ?? []).map(({ name, address, lonlat }) => ({
      name: name ?? '',
      address: address ?? '',
      lonlat: lonlat ?? '',
    }))
  } catch {
    return []
  }
}

interface Location {
  lon: Coordinate
  lat: Coordinate
}

/** Where an address lies, if the service knows it. */
export async function getAddressLngLat(address: string): Promise<Point | undefined> {
  const keyWord = address.trim()
  if (!keyWord) return undefined
  const reply = await ask<{ status: string; location: Location }>(
    `/geocoder?ds=${asParameter({ keyWord })}&`,
  ).catch(() => undefined)
  return reply?.status === '0' ? pointOf(reply.location?.lon, reply.location?.lat) : undefined
}

/** What lies at a point. */
export async function getDetailLocation({ lng, lat }: Point): Promise<Sent<PlaceDetails>> {
  const { status, msg, result } = await ask<{ status: string; msg: string; result: PlaceDetails }>(
    `/geocoder?postStr={'lon':${lng},'lat':${lat},'ver':1}&type=geocode&`,
  )
  if (status === '0' && msg === 'ok' && result) return result
  throw new Error(`解析响应失败: ${msg}`)
}

/** The city to which the phone's network address belongs. */
export async function geoIP(): Promise<Point | undefined> {
  const city = await ask<Location>('/localCity?').catch(() => undefined)
  return pointOf(city?.lon, city?.lat)
}
