/*
 * Opens the baskets of the retail till with the machinery of the wholesale sale editor. Both ways
 * in pass the same plan, which swaps in the till's line policy and drops the default client.
 */
import { getOrderType } from '@/foundation/core/constants/goodsPicker'
import { setting } from '@/domain/company/settings'
import type { Backup } from '@/domain/documents/editor/backup'
import { CLASSIC, CLIENT_PARTY, type LinePolicy } from '@/domain/lines/rules/policy'
import { saleLinePolicy } from '../linePolicy'
import { openClientBackup, openClientOrder, type OpeningPlan } from '../editing/orderOpening'
import type { SaleEditParams } from '../additions'
import { linesOfCopy } from '../rules/orderLines'
import { SALE_OPENING } from '../saleEdit/opening'
import { SALE_EDITOR } from '../saleEdit/saleEditorKind'
import type { SaleBackup, SaleOpening } from '../saleEdit/types'

/**
 * Both levels are spread into new objects, so the draft text changes here while `SALE_EDITOR`
 * keeps its own.
 */
export const CHECKOUT = { ...SALE_EDITOR, texts: { ...SALE_EDITOR.texts, draft: '挂单' } }

/**
 * Built anew on each call, so the settings are read at opening. Later entries win: `CLASSIC` over
 * the sale's policy, the till's own over both.
 */
const policy = (): LinePolicy => ({
  ...saleLinePolicy(),
  ...CLASSIC,
  stopsAtStock: !setting('saleNegativeStore'),
  picker: { ...CLASSIC.picker, startsByItem: true, picturePath: 'saleEdit' },
  source: { party: CLIENT_PARTY, orderType: getOrderType('eventmenu.saleEditForRetail') },
})

/** Whatever client the company's sales start with, the next one at the till is a walk-in. */
const PLAN: OpeningPlan = { ...SALE_OPENING, policy, getDefaultClient: undefined }

/**
 * Copied lines count only without `params.ordersSn`; a saved order brings its own.
 */
export const openBasket = (params: SaleEditParams) =>
  openClientOrder(PLAN, params, linesOfCopy(params.copyOrder?.goodsGroup ?? [], policy()))

export const restoreBasket = (backup: Backup<SaleBackup>, opened: SaleOpening) =>
  openClientBackup(PLAN, backup, opened)
