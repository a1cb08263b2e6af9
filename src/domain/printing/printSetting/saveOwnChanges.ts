import { withOwnTicks } from '@/foundation/core/collections/records'
import type { SaveTicket } from '@/foundation/core/http'
import { keepBoth } from '@/foundation/platform'
import { getTemplate, saveTemplate } from '../api'
import { chosenColumnsOf } from '../layout/template'
import type { PrintTemplate } from '../types'

/**
 * Saves a template with what this user has changed since she opened it, over what a colleague may have
 * made of it meanwhile. `formOf` gives a stored one as the screen would send it.
 */
export async function saveOwnChanges(
  edited: PrintTemplate,
  opened: Partial<PrintTemplate>,
  formOf: (stored: PrintTemplate) => PrintTemplate,
  ticket: SaveTicket,
): Promise<PrintTemplate> {
  const stored = await getTemplate(edited.orderType, { isCached: false })
  if (!stored) return saveTemplate(edited, ticket)
  const now = formOf(stored)
  // Each field is ticked by itself. Where they are not told again, nobody is known to have changed them.
  const selectColumnNames =
    edited.selectColumnNames === undefined || stored.selectColumnNames === undefined
      ? edited.selectColumnNames
      : withOwnTicks(chosenColumnsOf(now), chosenColumnsOf(opened), chosenColumnsOf(edited)).join(
          ',',
        )
  const whole = await keepBoth({ ...now, selectColumnNames }, opened, {
    ...edited,
    selectColumnNames,
  })
  const { id, optimisticLockVersion } = stored
  return saveTemplate({ ...whole, id, optimisticLockVersion }, ticket)
}
