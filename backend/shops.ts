import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync } from 'node:fs'
import path from 'node:path'
import { areas } from './areas'
import type { Founding, SeedOptions, Shops, ShopSize } from './frame/area'
import { Database } from './frame/database'
import { settingsSchema, writeSetting } from './frame/settings'
import { sampleFounding } from './session/seed'

const schema = [settingsSchema, ...areas.map((area) => area.schema ?? '')].join('\n')

const RETAIL_SIZE: ShopSize = { orders: 30 }

/** Without `samples` the shop is as empty as one that has just been registered. */
function furnish(db: Database, founding: Founding, samples?: SeedOptions): void {
  db.exec(schema)
  for (const [key, value] of areas.flatMap((area) => Object.entries(area.settings ?? {}))) {
    writeSetting(db, key, value)
  }
  for (const area of areas) {
    area.furnish?.(db, founding)
    if (samples) area.seed?.(db, samples)
  }
}

export function openShop(file: string, options: SeedOptions): Database {
  const db = new Database(file)
  if (!db.value('SELECT count(*) FROM sqlite_schema')) {
    db.transaction(() => furnish(db, sampleFounding(options.shop), options))
  }
  return db
}

/** Trial data is not migrated: other tables or another size get files of their own. */
function fileEnding(size: ShopSize): string {
  const version = createHash('sha256').update(schema + JSON.stringify(size))
  return `-${version.digest('hex').slice(0, 8)}.db`
}

/** Opens the shops in a folder, or makes them. */
export function openShops(folder: string, size: ShopSize = {}): Shops {
  mkdirSync(folder, { recursive: true })
  const file = (name: string) => path.join(folder, name + fileEnding(size))
  return {
    web: openShop(file('web'), { ...size, shop: 'web' }),
    experience: openShop(file('experience'), { shop: 'experience' }),
    retail: openShop(file('retail'), { ...RETAIL_SIZE, shop: 'retail' }),
  }
}

/** Whether the folder holds shops, but none that this version can open. */
export function holdsOnlyOtherShops(folder: string, size: ShopSize): boolean {
  const files = existsSync(folder) ? readdirSync(folder).filter((name) => name.endsWith('.db')) : []
  return files.length > 0 && !files.some((name) => name.endsWith(fileEnding(size)))
}
