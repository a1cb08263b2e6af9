import type { BusinessConfig } from '@/foundation/core/serverConfig'
import type { Call } from '../frame/area'

/** What each unit costs the clients of each category, and those of none. */
const PRICES = `
  SELECT goodsUnits.goodsId, goodsUnits.unitId, categories.id AS clientItem,
    coalesce(price, salePrice) AS price
  FROM (SELECT id, priceStatus FROM clientItems UNION ALL SELECT NULL, 0) AS categories
  CROSS JOIN goodsUnits LEFT JOIN goodsClientPrices AS own ON priceStatus = 1
    AND own.goodsId = goodsUnits.goodsId AND own.unitId = goodsUnits.unitId
    AND clientItemId = categories.id`

/**
 * Runs a change of prices. As the user's personal settings say, clients who last paid more, or less, than
 * what the goods newly cost them lose that last price.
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

  const readPrices = () => db.all<Record<string, number | null>>(PRICES)
  const before = new Set(readPrices().map((unit) => JSON.stringify(unit)))
  const result = change()
  for (const unit of readPrices().filter((now) => !before.has(JSON.stringify(now)))) {
    db.run(
      `INSERT OR IGNORE INTO clearedLastPrices SELECT documentLines.id FROM documentLines
       JOIN documents ON documents.id = documentId JOIN clients ON clients.id = clientId
       WHERE goodsId = :goodsId AND unitId = :unitId AND clientItem IS :clientItem
         AND (:lower AND :price < price OR :higher AND :price > price)`,
      { ...unit, lower: !!lower, higher: !!higher },
    )
  }
  return result
}
