/*
 * Finds the goods, or the lines of one order, and hands them out as a paged list. The fields and
 * filters can be edited freely, but the list reads them only through asked, which is renewed when
 * a search starts and then answers every page alike. Raising searches makes the list load anew, so
 * asked and scannedCode have to be set before it. A scanned code narrows the search without going
 * into the text field.
 */
import { ref, watch } from 'vue'
import { getStockStorehouses } from '@/domain/company/api'
import type { Storehouse } from '@/domain/company/types'
import { getCategoryList } from '@/domain/goods/api/dictionaries'
import { pickBrand, pickCategory } from '@/domain/goods/pickers'
import { getUserAccResource } from '@/foundation/core/appContext'
import { getCategoryChildIds } from '@/foundation/core/collections/categories'
import { toastShow } from '@/foundation/platform'
import { scanCode, useScanner } from '@/foundation/services'
import {
  chooseOne,
  type FilterField,
  useFilters,
  usePagedList,
  type WithGaps,
} from '@/foundation/widgets'
import { getLabelGoods } from '../api'

export const LIST_MODEL = { order: 0, goods: 1 } as const

type Named = { id: number; name: string }

interface Filters {
  storeHouse?: Named
  category?: Named | null
  bland?: Named | null
  isOnSale?: number
  noBarCode: boolean
  noStoreNumber: boolean
}

const nameOf = ({ name }: Named) => name

const pickStockStorehouse = (current?: Named) =>
  chooseOne<Storehouse>({
    title: '选择仓库',
    items: getStockStorehouses,
    key: ({ id }) => id,
    text: nameOf,
    selected: current?.id,
  })

/** The goods, or the lines of one order, that labels can be printed for. */
export function useLabelSearch({ goodsSn, ordersSn }: { goodsSn?: string; ordersSn?: string }) {
  const seesStock = getUserAccResource('goodsStoredView')
  const listModel = ref<number>(ordersSn ? LIST_MODEL.order : LIST_MODEL.goods)
  const searchText = ref(goodsSn ?? '')
  const orderNumber = ref(ordersSn ?? '')
  // Known only once firstCondition has run. The filter defaults read it at each reset, so a later
  // reset returns to this storehouse too.
  let firstStorehouse: Named | undefined

  // The order tab offers only the barcode switch. Goods without a barcode are hidden at first,
  // except when the screen was opened with an order number, where all its lines should show.
  const filters = useFilters<Filters>(
    () => ({ storeHouse: firstStorehouse, noBarCode: !ordersSn, noStoreNumber: false }),
    () => [
      ...(listModel.value === LIST_MODEL.order
        ? []
        : ([
            seesStock && {
              kind: 'picker',
              key: 'storeHouse',
              label: '仓库',
              pick: pickStockStorehouse,
              text: nameOf,
            },
            {
              kind: 'picker',
              key: 'category',
              label: '分类',
              text: nameOf,
              pick: (current?: Named | null) =>
                pickCategory({ selectedId: current?.id, isShowAllItem: true }),
            },
            {
              kind: 'picker',
              key: 'bland',
              label: '品牌',
              text: nameOf,
              pick: (current?: Named | null) =>
                pickBrand({ selectedId: current?.id, isShowAllItem: true }),
            },
            {
              kind: 'chips',
              key: 'isOnSale',
              label: '商品状态',
              options: [
                { value: 1, text: '启用' },
                { value: 2, text: '停用' },
              ],
            },
            seesStock && { kind: 'switch', key: 'noStoreNumber', label: '不显示无库存商品' },
          ] satisfies WithGaps<FilterField<Filters>>)),
      { kind: 'switch', key: 'noBarCode', label: '不显示无条码商品' },
    ],
  )

  async function conditionOf() {
    const { storeHouse, category, bland, isOnSale, noBarCode, noStoreNumber } = filters.values.value
    const shared = { listModel: listModel.value, existsBarcode: noBarCode ? 1 : undefined }
    // For an order, its number and the barcode switch are the whole condition. The presence of
    // ordersSn also tells load and orderInfo which tab the rows belong to.
    if (listModel.value === LIST_MODEL.order) return { ...shared, ordersSn: orderNumber.value }
    // The one text field is sent as barcode, goods number and name alike. An empty field becomes
    // undefined in all three.
    const text = searchText.value || undefined
    return {
      ...shared,
      barCode: text,
      goodsSn: text,
      name: text,
      ...(seesStock && {
        storehouseId: storeHouse?.id ?? '',
        zeroNumber: noStoreNumber ? 1 : undefined,
      }),
      categoryIdsStr: category ? getCategoryChildIds(await getCategoryList(), category.id) : '',
      blandId: bland?.id ?? '',
      isOnSale: isOnSale ?? '',
    }
  }

  // The order counts: the storehouse must be known before the reset makes it the default, and the
  // condition is read after that. If the storehouses cannot be loaded, the search goes on without
  // one.
  async function firstCondition() {
    if (seesStock) [firstStorehouse] = await getStockStorehouses().catch(() => [])
    filters.reset()
    return conditionOf()
  }

  /** What the rows were asked with. What has been typed since does not count. */
  let asked: () => Promise<Awaited<ReturnType<typeof conditionOf>>> = once(firstCondition)
  let scannedCode: string | undefined
  // Serves as the list's query. Its value means nothing beyond being different, so that the same
  // condition can be searched again.
  const searches = ref(0)

  const list = usePagedList({
    query: () => searches.value,
    async load(page) {
      // Taken before the first wait, since another scan or search may change it while the
      // condition is being read.
      const code = scannedCode
      const condition = await asked()
      // Without an order number there is nothing to ask for, so the list is empty and no request
      // is sent.
      if ('ordersSn' in condition && !condition.ordersSn) return { rows: [], total: 0 }
      // A scanned code replaces the barcode of the condition and leaves its other fields as they
      // are.
      const found = await getLabelGoods({ ...condition, ...(code && { barCode: code }), page })
      if (code && found.rows.length === 0) toastShow(`找不到条码为${code}的商品`)
      return found
    },
    key: (row) => row.id,
  })

  function search() {
    // The new condition must be in place before searches goes up, because the load that follows
    // reads it. An earlier scan no longer narrows the rows.
    asked = once(conditionOf)
    scannedCode = undefined
    searches.value++
  }
  // Also without an order's number: the other tab's rows would show their stock as quantities.
  watch(listModel, search)

  const lacksNumber = () => listModel.value === LIST_MODEL.order && !orderNumber.value
  const getList = () => (lacksNumber() ? toastShow('请输入单号') : search())

  useScanner((code) => {
    if (lacksNumber()) return toastShow('请输入单号')
    // The order counts whose number is in the field, also when nobody has searched for it yet.
    if (listModel.value === LIST_MODEL.order) asked = once(conditionOf)
    // On the goods tab asked is left alone, so a scan looks within the last search and not within
    // what has been typed since.
    scannedCode = code
    searches.value++
  })

  async function scanWithCamera() {
    const field = listModel.value === LIST_MODEL.order ? orderNumber : searchText
    // Fills the field without searching. A scan that yields nothing leaves the text as it is, and
    // the field was picked before the wait, so switching tabs meanwhile does not redirect the
    // code.
    field.value = (await scanCode()) ?? field.value
  }

  // Takes the order number from the condition the rows were asked with, so the labels stay with
  // the order on show even when another number has been typed. For goods there is no order, and
  // the result is undefined.
  async function orderInfo() {
    const condition = await asked()
    if (!('ordersSn' in condition)) return undefined
    const storehouseId = filters.values.value.storeHouse?.id
    return { ordersSn: condition.ordersSn, storehouseId, needSerialNo: false }
  }

  return {
    list,
    searches,
    listModel,
    searchText,
    orderNumber,
    getList,
    scanWithCamera,
    orderInfo,
    filters: {
      count: filters.count,
      // Confirmed filters take effect at once through getList, which still asks for an order
      // number where it is missing. Closing without confirming starts no search.
      async open() {
        const isConfirmed = await filters.open()
        if (isConfirmed) getList()
        return isConfirmed
      },
    },
  }
}

/** Keeps the first answer, but not a failure. */
function once<Value>(read: () => Promise<Value>): () => Promise<Value> {
  // Set only after read has succeeded. A failure leaves it undefined, so the next call reads again
  // and a failed page can be retried.
  let value: Value | undefined
  return async () => (value ??= await read())
}
