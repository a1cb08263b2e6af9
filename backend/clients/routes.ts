/*
 * Stores delivery routes, which clients lie on which route, and one map position for a client.
 * Routes are entries with unique names and a version that grows with each update. A client's
 * routes and position are replaced as a whole, and both writes follow the same path: return early
 * if nothing changes, check the rights, delete, insert.
 */
import type { ClientExtra, ClientRoute, LogisticsRoute } from '@/features/clients/routes/types'
import { pointOf } from '@/foundation/core/places/points'
import { readClient } from '../books/clients'
import { CLIENTS } from '../books/seed/fixed'
import { endpoint, requireRight, type Area, type Call } from '../frame/area'
import type { Database } from '../frame/database'
import { deleteEntry, findEntry, isNameFree, storeEntry, type NameTable } from '../frame/names'
import { seededRandom } from '../frame/random'
import { checkLockVersion, ok, paging, rowsPage, sliceOf } from '../frame/replies'

/**
 * A client may lie on several routes but only once on each, while `clientPositions` has room for
 * one row per client. The cascades remove both kinds of row with the client, and the bindings with
 * their route.
 */
const schema = `
  CREATE TABLE logisticsRoutes (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    name TEXT NOT NULL UNIQUE,
    status INTEGER NOT NULL DEFAULT 1,
    optimisticLockVersion INTEGER NOT NULL DEFAULT 0
  );
  CREATE TABLE clientRoutes (
    clientId INTEGER NOT NULL REFERENCES clients ON DELETE CASCADE,
    routeId INTEGER NOT NULL REFERENCES logisticsRoutes ON DELETE CASCADE,
    UNIQUE (clientId, routeId)
  );
  CREATE TABLE clientPositions (
    clientId INTEGER PRIMARY KEY REFERENCES clients ON DELETE CASCADE,
    longitude REAL NOT NULL,
    latitude REAL NOT NULL
  );
`

/** Its clients do not hold a route up: they are taken off it. */
const ROUTE_NAMES: NameTable = {
  table: 'logisticsRoutes',
  noun: '线路',
  maxLength: 30,
  usedBy: 'SELECT :id IS NULL',
}

/** The debtor is on `west`, the regular client on `north`, the member on both. */
export const ROUTES = {
  west: { id: 1, name: '城西线', status: 1 },
  north: { id: 2, name: '城北线', status: 1 },
  south: { id: 3, name: '滨江线', status: 1 },
  stopped: { id: 4, name: '春节临时线', status: 0 },
}

/**
 * Routes go in before `place` runs, as the bindings refer to them.
 */
function seed(db: Database): void {
  const { west, north, south } = ROUTES
  for (const route of Object.values(ROUTES)) db.insert('logisticsRoutes', route)
  function place(clientId: number, longitude: number, latitude: number, ...on: { id: number }[]) {
    db.insert('clientPositions', { clientId, longitude, latitude })
    for (const { id } of on) db.insert('clientRoutes', { clientId, routeId: id })
  }
  place(CLIENTS.debtor.id, 120.1251, 30.2789, west)
  place(CLIENTS.regular.id, 120.1472, 30.3201, north)
  place(CLIENTS.member.id, 120.1043, 30.2905, west, north)

  const random = seededRandom(41)
  // Works in ten-thousandths of a degree, so results have four decimals. An offset of 400 turns
  // 120.13 into 1201700 / 10000 = 120.17.
  const near = (degrees: number) => Math.round(degrees * 1e4 + random.integer(-400, 400)) / 1e4
  const others = 'SELECT id FROM clients WHERE id > ?'
  // Starts after the last of the ids placed by hand, since a second position for a client would
  // break the primary key.
  for (const { id } of db.all<{ id: number }>(others, CLIENTS.stopped.id)) {
    if (random.chance(0.6)) place(id, near(120.13), near(30.28), random.pick([west, north, south]))
  }
}

/**
 * The rowid order is the order of binding, which the bind endpoint compares with the list it is
 * sent.
 */
const routesOf = (db: Database, clientId: number) =>
  db.all<ClientRoute>(
    `SELECT id AS logisticsRouteId, name AS logisticsRouteName
     FROM clientRoutes JOIN logisticsRoutes ON id = routeId
     WHERE clientId = ? ORDER BY clientRoutes.rowid`,
    clientId,
  )

const positionOf = (db: Database, clientId: number) =>
  db.get<ClientExtra>(
    'SELECT longitude, latitude FROM clientPositions WHERE clientId = ?',
    clientId,
  )

/** These requests follow a new client's save, so whoever may add clients may fill in a blank. */
function requireRightToWrite({ user }: Call, isStored: boolean): void {
  // Filling a blank passes with either right. Once something is stored, `clientAdd` no longer
  // helps and `clientEdit` is required.
  if (isStored || !user.can('clientAdd')) requireRight(user, 'clientEdit')
}

/**
 * Adds a route when `stored` is left out, else changes that one. A new route starts at version 0,
 * and one stored at version 3 is written back as 4. Any status but 0, a missing one included,
 * enables the route.
 */
function storeRoute({ db, input }: Call, stored?: LogisticsRoute) {
  storeEntry(
    db,
    ROUTE_NAMES,
    { id: stored?.id, name: input.text('name') },
    {
      status: input.number('status') === 0 ? 0 : 1,
      optimisticLockVersion: stored ? (stored.optimisticLockVersion ?? 0) + 1 : 0,
    },
  )
  return ok()
}

const PATH = '/admin/inner/client/logisticsRoute'

const endpoints = [
  endpoint(`${PATH}/queryLogisticsRouteList.ac`, 'logisticsRouteView', ({ db, input }) => {
    // An empty name matches every route, because SQLite's `instr` finds the empty text at position
    // 1. Enabled routes come first.
    const routes = db.all<LogisticsRoute>(
      `SELECT * FROM logisticsRoutes
       WHERE instr(name, :name) ORDER BY status DESC, id DESC`,
      { name: input.text('name').trim() },
    )
    const asked = paging(input.number('page'), input.number('pageSize'))
    // All matches are read and then sliced, so `records` counts the matches on every page, not the
    // rows of this one.
    return { ...rowsPage(sliceOf(routes, asked), routes.length, asked), records: routes.length }
  }),

  endpoint(`${PATH}/checkLogisticsRouteExists.ac`, 'logisticsRouteView', ({ db, input }) =>
    ok(!isNameFree(db, ROUTE_NAMES, { name: input.text('name') })),
  ),

  endpoint(`${PATH}/saveLogisticsRoute.ac`, 'logisticsRouteView', (call) => storeRoute(call)),

  endpoint(`${PATH}/updateLogisticsRoute.ac`, 'logisticsRouteView', (call) => {
    const { db, input } = call
    const stored = findEntry<Required<LogisticsRoute>>(db, ROUTE_NAMES, input.requiredNumber('id'))
    // Of two editors who both loaded version 3, the first save stores 4, and the second still
    // sends 3 against it.
    checkLockVersion(stored.optimisticLockVersion, input.number('optimisticLockVersion'))
    return storeRoute(call, stored)
  }),

  endpoint(`${PATH}/deleteLogisticsRouteById.ac`, 'logisticsRouteDelete', ({ db, input }) => {
    deleteEntry(db, ROUTE_NAMES, input.requiredNumber('id'))
    return ok()
  }),

  endpoint(`${PATH}/getClientLogisticsRouteList.ac`, ({ db, input }) =>
    ok(routesOf(db, input.requiredNumber('clientId'))),
  ),

  endpoint(`${PATH}/bindClientLogisticsRoute.ac`, (call) => {
    const { db, input, user } = call
    const clientId = readClient(db, input.requiredNumber('clientId')).id
    const ids = input.list('logisticsRouteIds').map(Number)
    const before = routesOf(db, clientId).map(({ logisticsRouteId }) => logisticsRouteId)
    // Comes before the checks of rights, so that a user without them can save a client whose
    // routes are unchanged. Order counts: 2,1 differs from a stored 1,2 and is written anew.
    if (ids.join() === before.join()) return ok()
    requireRight(user, 'logisticsRouteView')
    requireRightToWrite(call, before.length > 0)
    db.run('DELETE FROM clientRoutes WHERE clientId = ?', clientId)
    // The set drops repeated ids, which would break the unique pair of client and route.
    for (const id of new Set(ids)) {
      const routeId = findEntry<LogisticsRoute>(db, ROUTE_NAMES, id).id
      db.insert('clientRoutes', { clientId, routeId })
    }
    return ok()
  }),

  endpoint('/admin/inner/client/extra/getClientExtraByClientId.ac', ({ db, input }) =>
    ok(positionOf(db, input.requiredNumber('clientId'))),
  ),

  endpoint('/admin/inner/client/extra/saveClientExtra.ac', (call) => {
    const { db, input } = call
    const clientId = readClient(db, input.requiredNumber('clientId')).id
    const point = pointOf(input.number('longitude'), input.number('latitude'))
    const before = positionOf(db, clientId)
    // Without a point and without a stored position, both sides are undefined, which also counts
    // as no change.
    if (point?.lng === before?.longitude && point?.lat === before?.latitude) return ok()
    requireRightToWrite(call, !!before)
    db.run('DELETE FROM clientPositions WHERE clientId = ?', clientId)
    // When `pointOf` gives no point, the old position is already deleted and the client is left
    // without one.
    if (point) db.insert('clientPositions', { clientId, longitude: point.lng, latitude: point.lat })
    return ok()
  }),
]

/** Where clients are on the map, and the delivery routes that they lie on. */
export const routesArea: Area = { schema, seed, endpoints }
