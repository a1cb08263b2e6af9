/*
 * Answers place searches, turns texts into positions and positions into addresses, and serves map
 * tiles, all from one table of known places. Both a text that names a place and a bare point go
 * through byDistanceFrom, which ranks the whole table, and REACH decides what still counts as
 * near. Failed lookups are told by a status in the reply.
 */
import { pointOf, type Point } from '@/foundation/core/places/points'
import { openEndpoint, type Area } from '../../frame/area'
import { byDistanceFrom, HOME, PLACES, type KnownPlace } from './places'
import { drawTile } from './tiles'

/** Metres. Further from every known place, a point has no address. */
const REACH = 50_000

const addressOf = ({ area, street }: KnownPlace) => area + street

/** The place that a longer text speaks of. */
const namedIn = (text: string) =>
  PLACES.find(({ name, street }) => text.includes(name) || text.includes(street))

/**
 * A text that contains a full name or street, such as 文三路268号, gives the places around it, nearest
 * first and itself included. A bare name or a fragment is matched against address and name
 * instead, so 文三路 finds two places in table order. An empty text finds nothing.
 */
function search(keyWord: string): KnownPlace[] {
  const matches = PLACES.filter((place) => (addressOf(place) + place.name).includes(keyWord))
  const centre = namedIn(keyWord)
  if (!centre || keyWord === centre.name) return keyWord ? matches : []
  return byDistanceFrom(centre).flatMap(({ place, distance }) => (distance < REACH ? place : []))
}

function describe(point: Point) {
  const [nearest] = byDistanceFrom(point)
  if (!nearest || nearest.distance > REACH) return { formatted_address: '', addressComponent: {} }
  const { name, town, street, countyCode, lng, lat } = nearest.place
  const distance = Math.round(nearest.distance)
  // Tells how the point lies as seen from the place; equal values count as east and north.
  const direction = (point.lng < lng ? '西' : '东') + (point.lat < lat ? '南' : '北')
  // The service puts the country's number before each code.
  const code = (digits: number) => `156${countyCode.slice(0, digits).padEnd(6, '0')}`
  // County 330106 gives the codes 156330106, 156330100 for its city and 156330000 for its
  // province.
  return {
    formatted_address:
      addressOf(nearest.place) + name + (distance ? `${direction}约${distance}米` : ''),
    addressComponent: {
      town,
      poi: name,
      poi_distance: distance,
      poi_position: direction,
      address: street,
      address_distance: distance,
      address_position: direction,
      county_code: code(6),
      city_code: code(4),
      province_code: code(2),
    },
  }
}

const endpoints = [
  openEndpoint('/map/v2/search', ({ input }) => {
    const { keyWord, count } = input.json<{ keyWord?: string; count?: number }>(
      { keyWord: 'text', count: 'number' },
      'postStr',
    )
    const pois = search(keyWord ?? '').map((place) => ({
      name: place.name,
      address: addressOf(place),
      lonlat: `${place.lng},${place.lat}`,
    }))
    return { pois: pois.slice(0, count ?? 10) }
  }),

  openEndpoint('/map/geocoder', ({ input }) => {
    // With ds a text becomes a position; without it, postStr holds a position to describe.
    if (input.text('ds')) {
      const place = namedIn(
        input.json<{ keyWord?: string }>({ keyWord: 'text' }, 'ds').keyWord ?? '',
      )
      return place
        ? { status: '0', location: { lon: place.lng, lat: place.lat } }
        : { status: '101', msg: '无结果' }
    }
    // Keys in single quotes are not JSON, so a pattern picks out the numbers. It needs lat right
    // after lon and a comma after lat.
    const [, lng, lat] = /'lon':([^,]+),'lat':([^,]+),/.exec(input.text('postStr')) ?? []
    const point = pointOf(lng, lat)
    return point
      ? { status: '0', msg: 'ok', result: describe(point) }
      : { status: '1', msg: '参数错误' }
  }),

  openEndpoint('/map/localCity', () => ({ lon: HOME.lng, lat: HOME.lat })),
]

/** The map service, over a short table of places. It needs neither key nor internet. */
export const mapArea: Area = {
  endpoints,
  mount(app) {
    app.get('/map/tiles/:z{\\d+}/:x{\\d+}/:y{\\d+}', (context) => {
      const { z, x, y } = context.req.param()
      const tile = drawTile(Number(z), Number(x), Number(y))
      return context.body(tile, 200, { 'Content-Type': 'image/svg+xml' })
    })
  },
}
