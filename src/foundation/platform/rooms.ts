import type { Interceptor } from './navigation'
import { registerScreens, type Screens } from './screens'

/**
 * What a room offers to the rest of the app, as the default export of its `room.ts`. A lower room
 * that wants offers from above adds a list by merging, and reads it with `offered`. Every `room.ts`
 * comes with the start, so it only names what it offers and loads that on demand.
 */
export interface Room {
  screens?: Screens
  /** They may send a visit elsewhere. */
  interceptors?: Interceptor[]
}

type Offers = Required<Omit<Room, 'screens'>>

const rooms: Room[] = []

export function registerRooms(added: Room[]): void {
  rooms.push(...added)
  for (const { screens } of added) registerScreens({ ...screens })
}

/** All that the rooms offer under this name. */
export function offered<Name extends keyof Offers>(name: Name): Offers[Name] {
  return rooms.flatMap((room): unknown[] => room[name] ?? []) as Offers[Name]
}
