import { createHash } from 'node:crypto'
import { mkdirSync } from 'node:fs'
import path from 'node:path'
import { areas } from './areas'
import type { SeedOptions, Shops, ShopSize } from './frame/area'
import { Database } from './frame/database'
import { settingsSchema, writeSetting } from './frame/settings'

const schema = [settingsSchema, ...areas.map((area) => area.schema ?? '')].join('\n')

function furnish(db: Database, options: SeedOptions): void {
  db.exec(schema)
  for (const [key, value] of areas.flatMap((area) => Object.entries(area.settings ?? {}))) {
    writeSetting(db, key, value)
  }
  for (const area of areas) area.seed?.(db, options)
}

export function openShop(file: string, options: SeedOptions): Database {
  const db = new Database(file)
  if (!db.value('SELECT count(*) FROM sqlite_schema')) db.transaction(() => furnish(db, options))
  return db
}

/**
 * Opens both shops in a folder, or makes them. Trial data is not migrated: other tables or another
 * size get files of their own.
 */
export function openShops(folder: string, size: ShopSize = {}): Shops {
  mkdirSync(folder, { recursive: true })
  const version = createHash('sha256')
    .update(schema + JSON.stringify(size))
    .digest('hex')
  const file = (name: string) => path.join(folder, `${name}-${version.slice(0, 8)}.db`)
  return {
    web: openShop(file('web'), { ...size, isExperience: false }),
    experience: openShop(file('experience'), { isExperience: true }),
  }
}
