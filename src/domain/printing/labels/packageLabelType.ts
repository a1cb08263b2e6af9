import { setting } from '@/domain/company/settings'
import { OrderType } from '@/foundation/core/constants/orderType'

/** With store-out documents, parcels belong to those and not to the sale. */
export const packageLabelType = () =>
  setting('woutOrWinStore') ? OrderType.packeLabelWoutOrWinStoreOrder : OrderType.packeLabelOrder
