/*
 * Describes the two kinds of work that the pick list can show, as two objects of the same shape.
 * The list code reads texts, statuses, loading, opening and printing from whichever object it is
 * given, so it needs few branches of its own. A difference between the two belongs here, as an
 * optional member where only one side has it.
 */
import { ORDER_STATE } from '@/domain/documents/types'
import { isPartlyPaid } from '@/domain/documents/rules/onlinePays'
import { batchPrint } from '@/domain/printing/batchPrint'
import { OrderType } from '@/foundation/core/constants/orderType'
import { goByName, withSpinner } from '@/foundation/platform'
import { industryRouter } from '@/foundation/session/industry/industryConfig'
import type { Option } from '@/foundation/widgets'
import { OUT } from '../../storeDocuments/doors'
import { openStoreOrder } from '../../storeDocuments/open'
import { STORE_STATUS } from '../../storeDocuments/types'
import { getOrderIndustryType, getSalesToPick, getStoreOutsToPick } from '../api'
import { SALE_STATES } from '../filterFields'
import { type PrintedOrder, printPickList } from '../printPickList'
import type { PickOrder, PickStage } from '../types'

interface SourceTab {
  text: string
  /** What the types of its display settings begin with. */
  prefix: string
  statuses: Option<number>[]
  /** What is asked for while the user has chosen no status. */
  anyStatus?: number
  /** What is chosen for her when she comes to the tab without one. */
  firstStatus?: number
  /**
   * Left out where a tab has nothing to print with, as on the pending tab of `SALES`; callers must
   * allow for that.
   */
  print?: (orders: PrintedOrder[]) => Promise<unknown>
}

/** All that differs between picking for store-out documents and picking for sale orders. */
export interface PickSource extends Record<PickStage, SourceTab> {
  title: string
  /**
   * Also decides which line id goes into a picking task (`relatedDtId` or `id`) and whether a
   * scanned code is looked up as a document.
   */
  hasStoreDocuments: boolean
  load: typeof getSalesToPick
  open: (order: PickOrder, stage: PickStage) => Promise<unknown>
}

/**
 * Splits the orders into a list of numbers and a map from number to line ids. The map holds one
 * entry per number, so a number given twice would keep only the line ids of its last entry.
 */
const printEach = (orderType: number) => (orders: PrintedOrder[]) =>
  batchPrint(
    orderType,
    orders.map(({ sn }) => sn),
    Object.fromEntries(orders.map(({ sn, lineIds }) => [sn, lineIds])),
  )

const { pending, partly, done, revoked, open } = STORE_STATUS

/**
 * The pending tab starts without a chosen status and then asks for `open`. The done tab starts
 * with `done` chosen, and has no `anyStatus` to fall back on once that is cleared.
 */
export const STORE_OUTS: PickSource = {
  title: '拣货出库',
  hasStoreDocuments: true,
  load: getStoreOutsToPick,
  pending: {
    text: '待出库',
    prefix: 'woutPick',
    statuses: [
      { value: pending, text: '待出库' },
      { value: partly, text: '部分出库' },
      { value: revoked, text: '已撤销' },
    ],
    anyStatus: open,
    print: printEach(OrderType.storeWoutOrder),
  },
  done: {
    text: '已出库',
    prefix: 'oPick',
    statuses: [
      { value: done, text: '已出库' },
      { value: revoked, text: '已撤销' },
    ],
    firstStatus: done,
    print: printEach(OrderType.storeOutOrder),
  },
  open: ({ sn, status = pending, oppositeId }, stage) =>
    openStoreOrder(OUT, { pendingSn: sn, doneSn: stage === 'done' ? sn : '', status, oppositeId }),
}

/**
 * Only a draft can still be edited. A draft that is partly paid goes to the payment screen instead
 * of the editor; one without a list of payments counts as having none.
 */
function screenOfSale({ state, saleCombinedPays = [] }: PickOrder): string {
  if (state !== ORDER_STATE.draft) return 'eventmenu.saleDetail'
  return isPartlyPaid(saleCombinedPays) ? 'eventmenu.salePartialPayment' : industryRouter.saleEdit
}

/**
 * Neither tab names a first status or an `anyStatus`, so without a choice of the user no status is
 * asked for.
 */
export const SALES: PickSource = {
  title: '销售出库',
  hasStoreDocuments: false,
  load: getSalesToPick,
  pending: { text: '待拣货', prefix: 'penddingPick', statuses: SALE_STATES },
  done: { text: '已拣货', prefix: 'pick', statuses: SALE_STATES, print: printPickList },
  async open(order) {
    // The target screen is given the industry type as a parameter, so it has to be fetched first;
    // if that fails, nothing is opened.
    const orderIndustryType = await withSpinner(getOrderIndustryType(order.orderSn))
    return goByName(screenOfSale(order), { ordersSn: order.orderSn, orderIndustryType })
  },
}
