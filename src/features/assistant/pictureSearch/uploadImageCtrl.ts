/*
 * Runs the screen on which goods are ticked and their pictures put into the index. Search key,
 * status, category, sort and filters together make up one query, which serves both the paged list
 * and the reading of all goods for "select all". Ticks belong to the list and are emptied when it
 * loads anew. An upload takes the ticked goods, checks which have pictures, sends those, and then
 * refreshes the list and tells how many were lacking.
 */
import { computed, ref, shallowRef, watch } from 'vue'
import { brandFilter, pickCategory, saleStateFilter } from '@/domain/goods/pickers'
import { nextSort } from '@/domain/goods/rules/goodsQuery'
import type { Brand } from '@/domain/goods/types'
import { createStepLog } from '@/foundation/core/log'
import { dateFormat } from '@/foundation/core/time/dates'
import { showAlert, toastHint, toastShow, useSave, withSpinner } from '@/foundation/platform'
import { scanCode, useScanner } from '@/foundation/services'
import { showOptions, useFilters, usePagedList, useTicks } from '@/foundation/widgets'
import { uploadNotice } from '../rules/pictureGoods'
import {
  checkGoodsImages,
  getImageGoods,
  refreshEsByGoodsSns,
  uploadGoodsImages,
} from './pictureApi'
import { IMAGE_STATUS, type ImageGoodsQuery, type PictureGoods } from './pictureTypes'

/**
 * Puts the pictures of these goods into the index, and answers how many goods have none. When either
 * step is refused, nothing has been uploaded.
 */
async function uploadImage(goodsSns: string[]): Promise<number> {
  const startedAt = dateFormat(Date.now(), 'yyyy-MM-dd hh:mm:ss')
  const log = createStepLog(`UPLOAD_IMAGE_FILE_ALI_LOG_KEY_${startedAt}`)
  log('检查商品图片', { count: goodsSns.length })
  const lacking = new Set(await checkGoodsImages(goodsSns))
  const pictured = goodsSns.filter((goodsSn) => !lacking.has(goodsSn))
  log('上传商品图片', { count: pictured.length, lacking: lacking.size })
  // The upload is skipped when no goods are left. For 10 goods of which 3 lack a picture, 7 are
  // sent; if 1 of them comes back, the answer is 3 + 1 = 4.
  const lost = pictured.length > 0 ? await uploadGoodsImages(pictured) : []
  log('上传完成', { lost: lost.length })
  return lacking.size + lost.length
}

const PAGE_SIZE = 25
/**
 * Larger pages keep "select all" to few calls: 2500 goods take 3 pages of 1000 instead of 100
 * pages of 25.
 */
const SELECT_ALL_PAGE_SIZE = 1000

const COLUMNS = [
  { sidx: '', text: '默认排序' },
  { sidx: 'name', text: '名称' },
  { sidx: 'tradePrice', text: '销售价' },
  { sidx: 'updateTime', text: '更新时间' },
]

const STATUSES: { value: ImageGoodsQuery['searchImageStatus']; text: string }[] = [
  { value: '', text: '全部状态' },
  { value: IMAGE_STATUS.none, text: '未上传' },
  { value: IMAGE_STATUS.indexed, text: '已上传' },
  { value: IMAGE_STATUS.uploading, text: '上传中' },
  { value: IMAGE_STATUS.removing, text: '移除中' },
]

/**
 * Undefined for goods not uploaded, as for an unknown or missing status, so these rows carry no
 * label.
 */
export const statusText = ({ searchImageStatus }: PictureGoods) =>
  STATUSES.find(({ value }) => value === searchImageStatus && value !== IMAGE_STATUS.none)?.text

interface Filters extends Pick<ImageGoodsQuery, 'specs' | 'remark' | 'isOnSale'> {
  bland?: Brand | null
}

export function useUploadImage() {
  const searchKey = ref('')
  const searchImageStatus = ref<ImageGoodsQuery['searchImageStatus']>('')
  const category = shallowRef<{ id: number; name: string } | null>(null)
  const sort = shallowRef({ sidx: '', sord: '' })
  const filters = useFilters<Filters>(
    () => ({ specs: '', remark: '', isOnSale: '' }),
    () => [
      brandFilter('bland'),
      { kind: 'text', key: 'specs', label: '规格' },
      { kind: 'text', key: 'remark', label: '备注' },
      saleStateFilter,
    ],
  )

  const query = (): ImageGoodsQuery => ({
    ...filters.values.value,
    ...sort.value,
    searchKey: searchKey.value,
    searchImageStatus: searchImageStatus.value,
    categoryId: category.value?.id,
  })
  const list = usePagedList({
    query,
    load: (page, asked) => getImageGoods(asked, page, PAGE_SIZE),
    // The same goods number can stand in the list once for each unit, so the number alone would
    // not tell rows apart.
    key: ({ goodsSn, unitId }) => `${goodsSn} ${unitId}`,
  })
  const ticks = useTicks(list)
  // With the sync flush the ticks go in the same moment as loading turns to 'first', not in a
  // later batch, so no code in between sees ticks from the former list.
  watch(list.loading, (work) => work === 'first' && ticks.set([]), { flush: 'sync' })

  /** Goods whose pictures are on their way, in or out, have to wait for that. */
  const maySelect = computed(
    () =>
      searchImageStatus.value !== IMAGE_STATUS.uploading &&
      searchImageStatus.value !== IMAGE_STATUS.removing,
  )

  async function selectGoodItem(goods: PictureGoods) {
    if (!maySelect.value) return
    ticks.toggle(goods)
    // Runs after ticking and unticking alike. A refusal is only shown; the tick stays as it was
    // set.
    const refusal = await refreshEsByGoodsSns([goods.goodsSn])
    if (refusal) toastShow(refusal)
  }

  async function getAllGoods(): Promise<PictureGoods[]> {
    // The query is taken once, so a filter changed during the reading cannot mix two selections.
    const asked = query()
    const all: PictureGoods[] = []
    // Here total is the number of the last page. It starts at 1 so that the first page is read,
    // and each reply then corrects it: 3 leads to pages 1, 2 and 3, and 0 ends after the first.
    for (let page = 1, total = 1; page <= total; page++) {
      const reply = await getImageGoods(asked, page, SELECT_ALL_PAGE_SIZE)
      all.push(...reply.rows)
      total = reply.total
    }
    return all
  }

  async function allGoodsClick() {
    // The ticks are set only after all pages are in, so a failed reading leaves them unchanged.
    ticks.set(ticks.isAll.value ? [] : await withSpinner(getAllGoods()))
  }

  const { saving, run } = useSave()
  const upload = () =>
    run(async () => {
      const goodsSns = ticks.selected.value.map(({ goodsSn }) => goodsSn)
      if (goodsSns.length === 0) return toastHint('请选择商品！')
      const lacking = await withSpinner(uploadImage(goodsSns))
      // Not awaited, so the notice need not wait for the list.
      void list.refresh()
      return showAlert(uploadNotice(goodsSns.length, lacking))
    })

  const scanner = useScanner((code) => (searchKey.value = code))

  return {
    list,
    filters,
    searchKey,
    columns: COLUMNS,
    sort,
    getSortList: (sidx: string) => (sort.value = nextSort(sort.value, sidx)),
    category,
    async chooseCategory() {
      const picked = await pickCategory({ selectedId: category.value?.id, isShowAllItem: true })
      // Null is a choice too and clears the category; only undefined keeps the old one.
      if (picked !== undefined) category.value = picked
    },
    status: computed(() => STATUSES.find(({ value }) => value === searchImageStatus.value)),
    openImageStatusPopoverPopover: (tap: Event) =>
      showOptions(
        tap,
        STATUSES,
        searchImageStatus.value,
        (status) => (searchImageStatus.value = status),
      ),
    maySelect,
    selection: { ...ticks, toggleAll: allGoodsClick },
    selectGoodItem,
    saving,
    upload,
    async scanWithCamera() {
      const code = await scanCode()
      if (code) scanner.take(code)
    },
  }
}
