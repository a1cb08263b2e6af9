import { findScreen } from '@/foundation/platform'
import { subAppOf } from '../mountSubApp'

/** The pages of home-textile orders. They are the sale's own editor and detail. */
export const mountSecondApp = subAppOf({
  name: 'subApp',
  pages: {
    saleOrderEdit: () => findScreen('eventmenu.saleEdit')?.load(),
    saleOrderDetail: () => findScreen('eventmenu.saleDetail')?.load(),
  },
  paramsOf: ({ params }) => params,
})
