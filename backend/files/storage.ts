/*
 * Reports how much of a shop's storage is used and how much it has, counting the bytes of stored
 * pictures and videos against a quota row.
 */
import type { StorageSpace } from '@/foundation/services/pictures/types'
import { endpoint, type Area } from '../frame/area'
import type { Database } from '../frame/database'
import { ok } from '../frame/replies'

export const MEGABYTE = 1024 * 1024

/**
 * SQLite's total() gives 0 for an empty table, where sum() would give NULL and make the whole
 * addition NULL.
 */
const USED = `
  SELECT (SELECT total(length(bytes)) FROM pictures) + (SELECT total(length(bytes)) FROM videos)`

export const storageOf = (db: Database): StorageSpace => ({
  usedSize: db.value<number>(USED) ?? 0,
  totalSize: db.value<number>('SELECT bytes FROM storageQuota') ?? 0,
})

export const storageArea: Area = {
  schema: 'CREATE TABLE storageQuota (bytes INTEGER NOT NULL);',
  // The quota is written in bytes: 1024 × 1,048,576 = 1,073,741,824.
  furnish: (db) => void db.insert('storageQuota', { bytes: 1024 * MEGABYTE }),
  endpoints: [endpoint('/admin/file/storage/getStorageSpace.ac', ({ db }) => ok(storageOf(db)))],
}
