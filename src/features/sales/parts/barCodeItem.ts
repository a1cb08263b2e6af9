import { getUserAccResource } from '@/foundation/core/appContext'
import { go } from '@/foundation/platform'

/** The menu entry for the labels of an order's goods. */
export const barCodeItem = (ordersSn: string) =>
  getUserAccResource('goodsManPrint') && {
    text: '条码打印',
    icon: 'label-o',
    run: () => go('eventmenu.printBarCode', { ordersSn }),
  }
