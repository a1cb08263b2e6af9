import { setting } from '@/domain/company/settings'
import type { SaveTicket } from '@/foundation/core/http'
import { getClientBanlance } from '@/features/clients/api'
import { bookReceipt } from './receiptApi'
import { balanceFigure } from './rules/balance'
import type { MoneyRequest } from './types'
import { ACCOUNT_ITEM_ID } from '@/domain/accounts/types'

export const receiptByOrderOn = () => setting('receiptWholesaleAvailable')

/** Whom money is received from or paid to. Above 0 the balance is what is owed. */
export interface Party {
  id: number
  name: string
  /** Shown until it has been read anew. */
  balance?: number
}

/** How one kind of money entry differs from the others. The window and the correction serve all. */
export interface MoneyKind {
  name: string
  amountLabel: string
  discountLabel: string
  /** What the stored record is called. */
  typeTitle: string
  /** Where the money can also go back. */
  refund?: { name: string; amountLabel: string }
  /** The account item, where the user has no choice. */
  fixedItemId?: number
  /** The user's setting that keeps her last account item. */
  itemConfigKey?: string
  settlesOrders?: () => boolean
  /** Begins the device key of a save whose outcome is open. */
  saveKey: string
  describeBalance(balance?: number): { label: string; amount?: number; owed: boolean }
  getBalance(partyId: number): Promise<number>
  book(request: MoneyRequest, ticket: SaveTicket): Promise<unknown>
}

const ofClient = {
  saveKey: 'clientReceiptSaveKey',
  describeBalance: balanceFigure,
  getBalance: async (clientId: number) => (await getClientBanlance(clientId)).banlance,
  book: bookReceipt,
}

export const CLIENT_RECEIPT: MoneyKind = {
  ...ofClient,
  name: '收款',
  amountLabel: '本次收款',
  discountLabel: '优惠金额',
  typeTitle: '收款单',
  refund: { name: '退款', amountLabel: '本次退款' },
  itemConfigKey: 'clientDebt.accountItem',
  settlesOrders: receiptByOrderOn,
}

export const CLIENT_DEPOSIT: MoneyKind = {
  ...ofClient,
  name: '充值',
  amountLabel: '充值金额',
  discountLabel: '赠送金额',
  typeTitle: '充值明细',
  fixedItemId: ACCOUNT_ITEM_ID.deposit,
}
