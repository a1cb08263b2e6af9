import type { LastChoices } from '@/domain/documents/editor/lastChoices'
import { RequestError } from '@/foundation/core/http'
import { isStopped } from '@/foundation/core/numbers/flags'
import { findSupplier, toSupplierChoice } from './api'
import type { SupplierChoice } from './types'

/** The supplier as a new order takes him. Nothing for one who is disabled or deleted. */
export async function getOrderSupplier(id: number): Promise<SupplierChoice | undefined> {
  const supplier = await findSupplier(id)
  return supplier && !isStopped(supplier) ? toSupplierChoice(supplier) : undefined
}

/** From whom the user bought last. While his record cannot be read, he is as he was then. */
export async function getLastSupplier(lastChoices: LastChoices) {
  const remembered = lastChoices.getLastSupplier()
  if (!remembered) return undefined
  try {
    return await getOrderSupplier(remembered.id)
  } catch (error) {
    if (!(error instanceof RequestError)) throw error
    return toSupplierChoice(remembered)
  }
}
