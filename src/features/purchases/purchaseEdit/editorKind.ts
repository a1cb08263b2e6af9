/*
 * Describes a purchase or a purchase return to the shared document editor: its words, pictures,
 * stock effect, and how it is saved and read back. Everything that differs between the two hangs
 * on isReturn.
 */
import { lastChoicesOf } from '@/domain/documents/editor/lastChoices'
import type { EditorKind } from '@/domain/documents/editor/types'
import { storedPictures } from '@/domain/documents/picturesApi'
import { getPurchase, PURCHASE_PICTURE_PATHS } from '../api'
import type { PurchaseKind } from '../kinds'
import { toSavedPurchase } from '../saveApi'

const PURCHASE_WORDS = {
  backupName: 'backUpPurchaseGoodsData',
  configPrefix: 'purchaseList',
  texts: { editor: '采购开单', draft: '采购草稿', action: '采购' },
}

const RETURN_WORDS = {
  backupName: 'backUpPurchaseReturnGoodsData',
  configPrefix: 'rejectPurchaseList',
  texts: { editor: '采购退货', draft: '采购退货草稿', action: '退货' },
}

export function editorKindOf(document: PurchaseKind) {
  const { backupName, configPrefix, texts } = document.isReturn ? RETURN_WORDS : PURCHASE_WORDS
  const kind: EditorKind = {
    document,
    backupName,
    picturesOf: ({ id }) => storedPictures(PURCHASE_PICTURE_PATHS, id),
    texts: {
      ...texts,
      noDepot: '您所在门店暂无归属仓库，请在仓库管理里边添加后再开单！',
      batchShort: '商品批次库存不足',
    },
    // Only a return takes goods from stock.
    takesStock: () => document.isReturn,
    toSaved: toSavedPurchase,
    // Reads the stored document afresh and hands over its order without the lines.
    getStanding: async (purchaseSn) => (await getPurchase(document, purchaseSn)).order,
  }
  const lastChoices = lastChoicesOf(configPrefix, '服务器开了个小差！')
  // Naming the document again gives it the type PurchaseKind here, whatever EditorKind declares
  // for it.
  return { ...kind, document, lastChoices }
}

/**
 * Derived from the function, so a field added to its result shows up here by itself.
 */
export type PurchaseEditorKind = ReturnType<typeof editorKindOf>
