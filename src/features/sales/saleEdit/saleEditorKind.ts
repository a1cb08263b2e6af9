/*
 * Tells the shared document editor what is particular to a sale: its texts, its backup name, that
 * it takes stock, and how replies, pictures and standing are obtained.
 */
import type { EditorKind } from '@/domain/documents/editor/types'
import { getOrderStanding, storedOrderPictures, type SaveOrderReply, toSavedOrder } from '../api'
import { SALE } from '../orderKinds'
import type { SavedOrder } from '../types'

export const SALE_EDITOR: EditorKind<SavedOrder> = {
  document: SALE,
  backupName: 'backUpGoodsData',
  picturesOf: ({ id }) => storedOrderPictures(id),
  texts: {
    editor: '销售开单',
    draft: '销售草稿',
    action: '出售',
    noDepot: '无有效仓库，请检查所属门店是有分配仓库',
  },
  takesStock: () => true,
  toSaved: (reply) => toSavedOrder(reply as SaveOrderReply),
  getStanding: getOrderStanding,
}
