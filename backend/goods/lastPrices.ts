import type { BusinessConfig } from '@/foundation/core/serverConfig'
import type { Call } from '../frame/area'

const PRICES = `SELECT goodsId, unitId, salePrice FROM goodsUnits`

/**
 * Runs a change of sale prices. As the user's personal settings say, clients who last paid more, or
 * less, than a changed price lose that last price.
 */
export function clearingLastPrices<Result>(
  { db, user }: Pick<Call, 'db' | 'user'>,
  change: () => Result,
): Result {
  const stored = db.value<string>(
    `SELECT configValue FROM userConfig
     WHERE userId = ? AND configKey = 'businessConfig' AND json_valid(configValue)`,
    user.id,
  )
  const config: BusinessConfig = JSON.parse(stored ?? '{}') ?? {}
  const { lowerToClearLastPrice: lower, higherToClearLastPrice: higher } = config
  if (!config.defaultLastPrice || !(lower || higher)) return change()

  const readPrices = () => db.all<Record<string, number>>(PRICES)
  const before = new Set(readPrices().map((unit) => JSON.stringify(unit)))
  const result = change()
  for (const unit of readPrices().filter((now) => !before.has(JSON.stringify(now)))) {
    db.run(
      `INSERT OR IGNORE INTO clearedLastPrices SELECT id FROM documentLines
       WHERE goodsId = :goodsId AND unitId = :unitId
         AND (:lower AND :salePrice < price OR :higher AND :salePrice > price)`,
      { ...unit, lower: !!lower, higher: !!higher },
    )
  }
  return result
}
