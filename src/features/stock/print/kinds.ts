/*
 * Lists the stock documents that can be printed, with how each is loaded, sampled and counted. The
 * loaders import the layout code on demand and pass on the layout function they get from it. An
 * entry without `loadDocument` has no layout of its own here.
 */
import type { PrintKind } from '@/domain/printing/kinds'
import { OrderType } from '@/foundation/core/constants/orderType'

/**
 * Repeated calls share one module, since a dynamic import is evaluated once.
 */
const papers = () => import('./index')

/** Pending store-out documents and pick lists are always laid out by the server. */
export const STOCK_PRINTS: PrintKind[] = [
  {
    orderType: OrderType.transferOrder,
    loadDocument: async (sn) => (await papers()).loadTransfer(sn),
    loadSample: async () => (await papers()).transferSample,
    countPath: '/admin/inner/storehouse/storeTransferOrder/addPrintCounts.ac',
    hasAutoPrint: true,
  },
  {
    orderType: OrderType.storeInOrder,
    loadDocument: async (sn) => (await papers()).loadStoreIn(sn),
    loadSample: async () => (await papers()).storeInSample,
  },
  {
    orderType: OrderType.storeOutOrder,
    loadDocument: async (sn) => (await papers()).loadStoreOut(sn),
    // Called, unlike the other samples, because it has to fetch its order before there is a
    // layout.
    loadSample: async () => (await papers()).loadStoreOutSample(),
    countPath: '/admin/inner/storehouse/wout/addPrintCounts.ac',
  },
  {
    orderType: OrderType.storeWoutOrder,
    loadSample: async () => (await papers()).pendingOutSample,
    countPath: '/admin/inner/storehouse/wout/addPrintCounts.ac',
  },
  { orderType: OrderType.pickGoodsOrder },
]
