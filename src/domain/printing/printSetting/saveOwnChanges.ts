import type { SaveTicket } from '@/foundation/core/http'
import { keepBothInParts } from '@/foundation/platform'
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
  const now = stored ? formOf(stored) : edited
  const { lay, layTicks, ask } = keepBothInParts()
  // Each field is ticked by itself. Where they are not told again, nobody is known to have changed them.
  const told = stored?.selectColumnNames === undefined ? edited : now
  const columns = layTicks(
    opened,
    chosenColumnsOf(told),
    chosenColumnsOf(opened),
    chosenColumnsOf(edited),
  )
  const selectColumnNames = edited.selectColumnNames === undefined ? undefined : columns.join(',')
  const whole = lay({ ...now, selectColumnNames }, opened, { ...edited, selectColumnNames })
  await ask()
  const { id, optimisticLockVersion } = stored ?? edited
  return saveTemplate({ ...whole, id, optimisticLockVersion }, ticket)
}
