import { OrderType } from '@/foundation/core/constants/orderType'
import type { Area } from '../../frame/area'
import { refuse } from '../../frame/replies'
import { orderEndpoints } from './orders'
import { marketplaceSchema } from './schema'
import { seedMarketplace } from './seed'
import { shopEndpoints } from './shops'

/** The company's shops on marketplaces. In the cloud they live on a server of their own. */
export const marketplaceArea: Area = {
  schema: marketplaceSchema,
  resets: [{ businessRecord: ['eshopOrders'], goods: ['eshopGoodsMaps'] }],
  seed: seedMarketplace,
  endpoints: [...shopEndpoints, ...orderEndpoints],
  prints: [
    {
      orderType: OrderType.ehsopLogisticsOrder,
      name: '电商平台订单',
      isServerBuilt: false,
      fields: { remark: '备注', date: '日期' },
      // The app brings these sheets along, and lays them out itself.
      layOut: () => refuse('电商快递单不支持云打印'),
    },
  ],
}
