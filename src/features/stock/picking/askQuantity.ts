import { ServerConfig } from '@/foundation/core/serverConfig'
import { openKeyBoard } from '@/foundation/widgets'
import { quantityText } from './rules/texts'
import type { PickedSku } from './types'

/** The answer may pass what is pending: the caller holds it there without a word. */
export const askQuantity = (title: string, sku: PickedSku, value: number, pending: number) =>
  openKeyBoard({
    title,
    value,
    emptied: 0,
    unit: sku.unitName,
    hint: quantityText('待拣', pending, sku),
    places: ServerConfig.quantityPrecision,
    takesOnBack: true,
  })
