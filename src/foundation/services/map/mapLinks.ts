/*
 * Writes the links that open a point, a name or a route in one of three map apps. A caller picks
 * the app from `MAP_APPS` by its type and says whether the phone runs iOS; the result is a string,
 * and launching it is left to the caller. Values pass through `link`, which encodes them, while
 * `nameOf` first clears names that share a value with other fields.
 */
import { maker } from '@/foundation/core/maker'
import type { Coordinate } from '@/foundation/core/places/points'

export const MAP_TYPE = { AMAP: 1, BAIDU: 2, APPLE: 3 } as const
export type MapType = (typeof MAP_TYPE)[keyof typeof MAP_TYPE]

/** Its coordinates go into a link as they are, whatever system the map app expects. */
export interface NamedPoint {
  lng?: Coordinate
  lat?: Coordinate
  name?: string
}

export interface Travel {
  /** Amap: 1 when it has to offset the coordinates itself. */
  dev?: 0 | 1
  /** Amap: 0 driving, 1 public transport, 2 walking, 3 riding. */
  t?: number
  /** Baidu. */
  mode?: 'driving' | 'truck' | 'neweng' | 'walking' | 'riding'
  /** Apple: driving, walking or public transport. */
  dirflg?: 'd' | 'w' | 'r'
}

export interface Route extends Travel {
  /**
   * In the order of travel, without the destination, which has its own field.
   */
  waypoints: readonly NamedPoint[]
  startingPoint?: NamedPoint
  destinationPoint?: NamedPoint
}

interface MapApp {
  name: string
  /**
   * Absent for Apple, whose link is then launched without a package.
   */
  packageName?: string
  toPoint(point: NamedPoint & Travel, isIOS: boolean): string
  toName(name: string, isIOS: boolean): string
  along(route: Route, isIOS: boolean): string
}

type Query = Record<string, Coordinate | string[]>

/** A list repeats its key, and what is undefined is left out. Commas stay readable. */
function link(address: string, query: Query): string {
  // Null becomes an empty value, so its key stays in the link.
  const encode = (value: Coordinate) => encodeURIComponent(value ?? '').replace(/%2C/g, ',')
  // `daddr: ['a', 'b']` becomes `daddr=a&daddr=b`, and an empty list leaves no trace.
  const pairs = Object.entries(query).flatMap(([key, value]) =>
    value === undefined ? [] : [value].flat().map((each) => `${key}=${encode(each)}`),
  )
  return `${address}?${pairs.join('&')}`
}

/** The map apps split their values at these signs. */
const nameOf = (point?: NamedPoint) => (point?.name ?? '').replace(/[,|]/g, ' ')

const amapLink = (isIOS: boolean, action: string, query: Query) =>
  link(`${isIOS ? 'iosamap' : 'androidamap'}://${action}`, {
    sourceApplication: maker.appName,
    ...query,
  })

const amap: MapApp = {
  name: '高德地图',
  packageName: 'com.autonavi.minimap',
  // The name fills a parameter of its own, so encoding is enough and its commas may stay.
  toPoint: ({ name = '', lat, lng, dev = 0 }, isIOS) =>
    amapLink(isIOS, 'navi', {
      poiname: name,
      poiid: isIOS ? '' : undefined,
      lat,
      lon: lng,
      dev,
      style: 2,
    }),
  toName: (name, isIOS) => amapLink(isIOS, 'poi', { [isIOS ? 'name' : 'keywords']: name, dev: 0 }),
  // The three lists are matched by position: longitudes 1 and 3 give `1|3`, and an unnamed point
  // keeps an empty slot. A bar left in a name would shift the names after it.
  along: ({ startingPoint: from, destinationPoint: to, waypoints, dev = 0, t = 0 }, isIOS) =>
    link(isIOS ? 'iosamap://path' : 'amapuri://route/plan/', {
      sourceApplication: maker.appName,
      ...(from && { slat: from.lat, slon: from.lng, sname: nameOf(from) }),
      ...(to && { dlat: to.lat, dlon: to.lng, dname: nameOf(to) }),
      dev,
      t,
      vian: waypoints.length,
      vialons: waypoints.map(({ lng }) => lng).join('|'),
      vialats: waypoints.map(({ lat }) => lat).join('|'),
      vianames: waypoints.map(nameOf).join('|'),
    }),
}

const baiduLink = (action: string, query: Query) =>
  link(`baidumap://map/${action}`, { ...query, src: maker.bundleId })

/**
 * Gives `name:A&B 店|latlng:30.2,120.1`, latitude first. Without a point it is undefined, and
 * `link` then drops the parameter.
 */
const baiduPlace = (point?: NamedPoint) =>
  point && `name:${nameOf(point)}|latlng:${point.lat},${point.lng}`

const baidu: MapApp = {
  name: '百度地图',
  packageName: 'com.baidu.BaiduMap',
  toPoint: ({ name = '', lat, lng }) =>
    baiduLink('navi', {
      query: name,
      location: `${lat},${lng}`,
      coord_type: 'bd09ll',
      type: 'BLK',
    }),
  toName: (address) => baiduLink('geocoder', { address }),
  // Way points travel as JSON, whose quoting keeps names apart, so these are not cleared by
  // `nameOf`.
  along: ({ startingPoint, destinationPoint, waypoints, mode = 'driving' }) =>
    baiduLink('direction', {
      origin: baiduPlace(startingPoint),
      destination: baiduPlace(destinationPoint),
      coord_type: 'bd09ll',
      mode,
      viaPoints: JSON.stringify({
        viaPoints: waypoints.map(({ name = '', lat, lng }) => ({ name, lat, lng })),
      }),
    }),
}

const APPLE_MAPS = 'https://maps.apple.com/'
/**
 * `join` puts commas between name, latitude and longitude, so the name itself must hold none.
 */
const applePlace = (point: NamedPoint) => [nameOf(point), point.lat, point.lng].join()

/**
 * Numbers count from 1, both in the error and in the name given to an unnamed point. The error
 * text reaches the user.
 */
function appleWaypoint(point: NamedPoint, index: number): string {
  if (!point.lat || !point.lng) throw new Error(`途经点${index + 1}必须包含纬度和经度`)
  return applePlace({ ...point, name: point.name || `途经点 ${index + 1}` })
}

const apple: MapApp = {
  name: '苹果地图',
  toPoint: ({ dirflg = 'd', ...point }) => link(APPLE_MAPS, { daddr: applePlace(point), dirflg }),
  toName: (q) => link(APPLE_MAPS, { q }),
  // Stops repeat `daddr` in order with the destination last. `startingPoint` is not used; `saddr`
  // is sent empty.
  along: ({ waypoints, destinationPoint: to, dirflg = 'd' }) =>
    link(APPLE_MAPS, {
      saddr: '',
      daddr: [...waypoints.map(appleWaypoint), ...(to ? [applePlace(to)] : [])],
      dirflg,
    }),
}

export const MAP_APPS: Record<MapType, MapApp> = {
  [MAP_TYPE.AMAP]: amap,
  [MAP_TYPE.BAIDU]: baidu,
  [MAP_TYPE.APPLE]: apple,
}
