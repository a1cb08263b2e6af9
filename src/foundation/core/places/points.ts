/** A place on the earth, in degrees. */
export interface Point {
  lng: number
  lat: number
}

/** As records hold it: a number, a decimal text, or empty. */
export type Coordinate = number | string | null | undefined

/** Nothing where a coordinate is missing, 0 or no number. */
export function pointOf(lng: Coordinate, lat: Coordinate): Point | undefined {
  const point = { lng: Number(lng), lat: Number(lat) }
  const isOnEarth = Math.abs(point.lng) <= 180 && Math.abs(point.lat) <= 90
  return isOnEarth && point.lng && point.lat ? point : undefined
}

const EARTH_RADIUS = 6_378_137

const radians = (degrees: number) => (degrees * Math.PI) / 180

/** In metres, as the crow flies. */
export function distanceBetween(a: Point, b: Point): number {
  const squaredHalf = (degrees: number) => Math.sin(radians(degrees) / 2) ** 2
  const narrowing = Math.cos(radians(a.lat)) * Math.cos(radians(b.lat))
  const haversine = squaredHalf(b.lat - a.lat) + narrowing * squaredHalf(b.lng - a.lng)
  return 2 * EARTH_RADIUS * Math.asin(Math.sqrt(haversine))
}
