/*
 * Lets the user choose a freight template, with the current one marked.
 */
import { chooseOne } from '@/foundation/widgets'
import { getFreightChoices } from '../freightApi'
import type { DeliveryFeeTemplet } from '../types'

export const pickFreight = (current?: DeliveryFeeTemplet | null) =>
  chooseOne({
    title: '运费模板',
    items: getFreightChoices,
    // A template without an id gets the key 0.
    key: (templet) => templet.id ?? 0,
    text: (templet) => templet.templetName,
    selected: current?.id,
  })
