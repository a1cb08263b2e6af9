/*
 * Describes the return editor as the sale editor with its own document kind, backup name, texts
 * and state request, where only lines sold in exchange take stock.
 */
import type { EditorKind } from '@/domain/documents/editor/types'
import { getOrderState } from '../api'
import { SALE_RETURN } from '../orderKinds'
import { isSold } from '../rules/exchange'
import { SALE_EDITOR } from '../saleEdit/saleEditorKind'
import type { SavedOrder } from '../types'

export const RETURN_EDITOR: EditorKind<SavedOrder> = {
  ...SALE_EDITOR,
  document: SALE_RETURN,
  backupName: 'backUpSaleReturnGoodsData',
  texts: { ...SALE_EDITOR.texts, editor: '销售退货', draft: '退货草稿', action: '退货' },
  takesStock: isSold,
  getState: (ordersSn) => getOrderState(ordersSn, SALE_RETURN.itemType),
}
