import { getUserAccResource } from '@/foundation/core/appContext'
import { ifFound, RequestError } from '@/foundation/core/http'
import { showAlert, toastShow } from '@/foundation/platform'
import { askerOf, getUnitsOf, type LineHost } from '@/domain/lines/goodsDetails'
import { unitKeyOf } from '@/domain/lines/rules/lines'
import type { LinePolicy } from '@/domain/lines/rules/policy'
import { hasFinerFigures, type SavedFigures } from '@/domain/lines/rules/savedLines'
import type { GoodsUnitRow, OrderLine } from '@/domain/lines/rules/types'
import type { Storehouse } from '@/domain/company/types'
import type { DocumentKind } from '../kinds'
import { ORDER_STATE, type OrderState } from '../types'
import type { Backup } from './backup'
import type { LastChoices } from './lastChoices'
import type { SavedDocument } from './types'

/**
 * Puts saved, copied or restored lines into the store, with today's stock and list prices of their
 * goods. The other units of those goods come with them, and take the prices of whatever party is set.
 */
export async function loadLines(host: LineHost, lines: readonly OrderLine[]): Promise<void> {
  const goods = new Map(lines.map(({ goodId, goodsSn }) => [goodsSn, { goodId, goodsSn }]))
  // The lines stay whatever became of their goods, and must not keep the document shut.
  const units = await getUnitsOf([...goods.values()], askerOf(host), { mayLackAll: true })
  const keyOf = ({ goodsSn, unitId }: GoodsUnitRow) => `${unitKeyOf(unitId)} ${goodsSn}`
  const today = new Map(units.map((unit) => [keyOf(unit), unit]))
  host.store.load(
    lines.map((line) => {
      const unit = today.get(keyOf(line))
      if (!unit) return line
      const { unitId, tradePrice, remark: goodsRemark } = unit
      return { ...unit, ...line, unitId, tradePrice, goodsRemark }
    }),
  )
  host.store.refreshStock(units.filter((unit) => unit.main))
  host.store.addGoods(units)
}

/** Quantities are cut and amounts rounded when a document opens again, which nobody must pass over. */
export function tellOfFinerFigures(figures: SavedFigures, policy: LinePolicy): void {
  if (hasFinerFigures(figures, policy)) toastShow('数量或金额已按现行小数位调整，保存前请核对')
}

/** A colleague may have completed or revoked the draft since it was listed. */
export function requireDraft(state: OrderState, { texts: { name, list } }: DocumentKind): void {
  if (state === ORDER_STATE.draft) return
  throw new RequestError('refused', { message: `该${name}已不是草稿，请在${list}中查看` })
}

/**
 * The document that a backup holds changes to, unless it has been deleted or saved again since. Whoever
 * may not view it goes on with what the backup tells of it, and the save finds out.
 */
export async function loadUnchanged<Loaded extends { order: SavedDocument }>(
  { rights }: DocumentKind,
  saved: SavedDocument,
  load: (ordersSn: string) => Promise<Loaded>,
): Promise<Loaded | { order: SavedDocument } | undefined> {
  if (!getUserAccResource(rights.view)) return { order: saved }
  const loaded = await ifFound(load(saved.ordersSn))
  return loaded?.order.optimisticLockVersion === saved.optimisticLockVersion ? loaded : undefined
}

interface Located {
  header: { depotId?: number }
  saved?: { depotId?: number; state?: number }
}

/**
 * The warehouse to open it in. A draft whose own is gone moves to no other unasked. For a copy another one takes
 * its place, which may be another shop's, whose money and goods it then moves.
 */
export function depotOf(
  { header, saved }: Located,
  offered: readonly Storehouse[],
  lastChoices: Pick<LastChoices, 'getLastDepot'>,
) {
  const isOffered = offered.some(({ id }) => id === header.depotId)
  const keepsDepot = isOffered || saved?.state === ORDER_STATE.sold
  const otherDepot = saved?.depotId ? undefined : lastChoices.getLastDepot(offered)
  if (!keepsDepot && header.depotId && otherDepot) {
    void showAlert(`原单据的仓库已不可用，改为【${otherDepot.name}】。请核对后再提交。`)
  }
  return { keepsDepot, depotId: keepsDepot ? header.depotId : otherDepot?.id }
}

/** A new document is for today now, unless its date was chosen. */
export const restoredHeader = ({ header, saved }: Backup, now: number): Backup['header'] =>
  header.followsClock && !saved ? { ...header, businessTime: now } : header
