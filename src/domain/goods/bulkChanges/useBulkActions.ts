/*
 * Provides the actions for the ticked goods: enabling, stopping, deleting, changing categories and
 * prices, and a menu that adds the notice and publishing entries. The actions read the shared
 * `selected` ref when they run, not when the menu is built. They ask before they send, and call
 * onDone only after success, so a refused or cancelled action leaves the caller's ticks as they
 * were.
 */
import { type Ref, ref } from 'vue'
import { unlessFailed } from '@/foundation/core/http'
import {
  defineWindow,
  showAlert,
  showConfirm,
  toastShow,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { getWechatPlatformAuthorizedInfo } from '@/foundation/services/sharing/officialAccount'
import { type MenuItem, showActions } from '@/foundation/widgets'
import { type BatchAction, batchOperation, batchUpdateGoodsCategory } from '../api/list'
import { openGoodsNotice } from '../goodsNotice'
import { type BatchGoods, UNCLASSIFIED } from '../types/list'
import { pickCategories } from '../pickers'
import type { Named } from '../rules/goodsQuery'
import { useBulkPublishing } from './useBulkPublishing'

/** The menu's entry that tells customers of the ticked goods. */
function useNoticeEntry(selected: Readonly<Ref<BatchGoods[]>>) {
  /** Nothing before that is known. */
  const isAuthorized = ref<boolean>()
  useScreen().onEnter(async () => {
    isAuthorized.value = await unlessFailed(getWechatPlatformAuthorizedInfo())
  })

  // The entry is built anew whenever the menu opens, so its note follows the latest answer. Only
  // an explicit false brings the note; while the answer is undefined nothing is claimed.
  return (): MenuItem => ({
    text: '批量微信通知',
    note: isAuthorized.value === false ? '马上授权>' : undefined,
    run: () => openGoodsNotice({ goodsSnArr: selected.value.map(({ goodsSn }) => goodsSn) }),
  })
}

const MAX_CATEGORY_CHANGES = 1000

/**
 * The keys are the actions sent to batchOperation. The verb serves in the question as well as on
 * the confirming button.
 */
const ACTIONS = {
  goodsStop: {
    verb: '停用',
    warning: '停用后不能再开单。',
    done: '已停用所选商品',
    failed: '停用选中商品失败',
  },
  goodsEnable: { verb: '启用', warning: '', done: '已启用所选商品', failed: '启用选中商品失败' },
  goodsDelete: {
    verb: '删除',
    warning: '删除后无法恢复；已开单的商品不能删除，只能停用。',
    done: '已删除所选商品',
    failed: '删除选中商品失败',
  },
}

const openPriceWindow = defineWindow(() => import('./BulkPriceWindow.vue'))

/** What can be done to all ticked goods at once. */
export function useBulkActions(selected: Readonly<Ref<BatchGoods[]>>, onDone: () => unknown) {
  // Each action has its own ticket, so that the open attempt of one never answers for another.
  const saves = { goodsStop: useSave(), goodsEnable: useSave(), goodsDelete: useSave() }
  const categorySave = useSave()
  const priceSave = useSave()
  const publishing = useBulkPublishing(selected, onDone)
  const noticeEntry = useNoticeEntry(selected)
  let lastCategories: Named[] = []

  // Besides answering, it shows the complaint itself, so callers simply stop on false.
  function hasSelection(complaint = '请选择商品进行操作'): boolean {
    if (selected.value.length === 0) toastShow(complaint)
    return selected.value.length > 0
  }

  const apply = (action: BatchAction) =>
    saves[action].run(async (ticket) => {
      const { verb, warning, done, failed } = ACTIONS[action]
      const question = `确定${verb}所选的${selected.value.length}个商品？${warning}`
      const danger = action === 'goodsDelete'
      if (!(await showConfirm(question, { buttons: ['取消', verb], danger }))) return
      const { statusCode } = await withSpinner(batchOperation(action, selected.value, ticket))
      // The goods stay ticked after a refusal, because onDone is not reached, and the user can try
      // again.
      if (statusCode !== 1) return toastShow(failed)
      toastShow(done)
      onDone()
    })

  async function chooseCategories(): Promise<Named[] | undefined> {
    const chosen = await pickCategories({ selected: lastCategories })
    // An empty choice and a cancelled one differ: an empty list brings the alert and then the
    // picker again, while undefined ends the change.
    if (chosen?.length === 0) return showAlert('请选择商品分类').then(chooseCategories)
    // Kept even if the later confirmation is declined, so that the picker opens with the same
    // categories next time. A successful change empties it.
    lastCategories = chosen ?? lastCategories
    return chosen
  }

  // Both category entries share these checks and the request; they differ only in `choose`, which
  // runs after the checks. Exactly 1000 goods still pass, 1001 do not.
  const changeCategories = (choose: () => Promise<Named[] | undefined>) =>
    categorySave.run(async () => {
      if (!hasSelection()) return
      if (selected.value.length > MAX_CATEGORY_CHANGES) {
        return showAlert(`操作商品数过多,请分批操作,每次最多操作${MAX_CATEGORY_CHANGES}个商品`)
      }
      const categories = (await choose()) ?? []
      const categoryIds = categories.map(({ id }) => id)
      const [categoryId] = categoryIds
      // A cancelled choice has become an empty list and ends here. The comparison is with
      // undefined, so that an id of 0 would still count as a category.
      if (categoryId === undefined) return
      const question = `将会清空已有分类并替换为「${categories.map(({ name }) => name).join('、')}」？`
      if (!(await showConfirm(question, { buttons: ['取消', '确认修改'] }))) return

      // The first chosen category is sent separately as well: ids 7 and 9 give categoryId 7 and
      // categoryIds [7, 9] for each goods.
      const changes = selected.value.map(({ id }) => ({ id, categoryId, categoryIds }))
      const { statusCode, content } = await withSpinner(batchUpdateGoodsCategory(changes))
      if (statusCode !== 1) return showAlert(['商品分类修改失败', content].filter(Boolean).join())
      lastCategories = []
      onDone()
      await showAlert('商品分类修改成功')
    })

  async function changePrices() {
    if (!hasSelection('请选择合适的商品')) return
    // A window closed without a truthy result leaves the ticks and the list untouched.
    if (await openPriceWindow({ goods: selected.value, save: priceSave })) onDone()
  }

  async function showMore() {
    if (!hasSelection()) return
    // It has the shape of a picker's result, so clearing the categories takes the same path as
    // changing them.
    const unclassified = () => Promise.resolve([{ id: UNCLASSIFIED, name: '未分类' }])
    await showActions(
      [
        noticeEntry(),
        ...publishing,
        { text: '修改分类', run: () => changeCategories(chooseCategories) },
        { text: '设为未分类', run: () => changeCategories(unclassified) },
        { text: '启用', run: () => apply('goodsEnable') },
        { text: '停用', run: () => apply('goodsStop') },
        { text: '删除', danger: true, run: () => apply('goodsDelete') },
      ],
      { title: `已选${selected.value.length}个商品` },
    )
  }

  return { hasSelection, changePrices, showMore }
}
