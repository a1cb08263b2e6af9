import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readdirSync, statSync } from 'node:fs'
import path from 'node:path'
import { areas } from './areas'
import type { Founding, SeedOptions, Shops, ShopSize } from './frame/area'
import { Database } from './frame/database'
import { settingsSchema, writeSetting } from './frame/settings'
import { sampleFounding } from './session/seed'

const schema = [settingsSchema, ...areas.map((area) => area.schema ?? '')].join('\n')

const SMALL_SIZE: ShopSize = { orders: 30 }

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

/** A registered company's file lies beside that of `web`, and is of the same version. */
export function foundShop(shops: Shops, founding: Founding): void {
  const name = `company${founding.company.id}` as const
  const db = new Database(shops.web.file.replace(/web(?=-\w+\.db$)/, name))
  db.transaction(() => furnish(db, founding))
  shops[name] = db
}

/** Trial data is not migrated: other tables or another size get files of their own. */
function fileEnding(size: ShopSize): string {
  const version = createHash('sha256').update(schema + JSON.stringify(size))
  return `-${version.digest('hex').slice(0, 8)}.db`
}

/** Opens the shops in a folder, or makes them. */
export function openShops(folder: string, size: ShopSize = {}): Shops {
  mkdirSync(folder, { recursive: true })
  const ending = fileEnding(size)
  const file = (name: string) => path.join(folder, name + ending)
  const shops: Shops = {
    web: openShop(file('web'), { ...size, shop: 'web' }),
    experience: openShop(file('experience'), { shop: 'experience' }),
    retail: openShop(file('retail'), { ...SMALL_SIZE, shop: 'retail' }),
    warehouse: openShop(file('warehouse'), { ...SMALL_SIZE, shop: 'warehouse' }),
  }
  for (const found of readdirSync(folder).sort()) {
    const name = `company${Number(/^company(\d+)-/.exec(found)?.[1])}` as const
    // An empty file is what a registration leaves when it breaks off.
    const isShop = found === name + ending && statSync(file(name)).size > 0
    if (isShop) shops[name] = new Database(file(name))
  }
  return shops
}

/** Whether the folder holds shops, but none that this version can open. */
export function holdsOnlyOtherShops(folder: string, size: ShopSize): boolean {
  const files = existsSync(folder) ? readdirSync(folder).filter((name) => name.endsWith('.db')) : []
  return files.length > 0 && !files.some((name) => name.endsWith(fileEnding(size)))
}
