import type { Coordinate } from '@/foundation/core/places/points'

/** A delivery round, to which clients belong. */
export interface LogisticsRoute {
  id: number
  name: string
  /** 1 in use, 0 stopped. */
  status?: number
  optimisticLockVersion?: number
}

export type ChosenRoute = Pick<LogisticsRoute, 'id' | 'name'>

/** A route as a client holds it. */
export interface ClientRoute {
  logisticsRouteId: number
  logisticsRouteName: string
}

/** Where a client is on the map. */
export interface ClientExtra {
  longitude?: Coordinate
  latitude?: Coordinate
}
