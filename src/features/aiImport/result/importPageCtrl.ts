/*
 * Builds the state and the handlers of the page that shows what an import has read. The paper is
 * read into goods items, and the user then links each one to stored goods or leaves it as new, and
 * sees to its pictures. Items, order head and save are made in this order because the save works
 * on the other two. The handlers take an item as it was at the tap and write back by its key, so a
 * change made while a window was open is not overwritten by an older copy of the item.
 */
import { computed } from 'vue'
import type { Storehouse } from '@/domain/company/types'
import { wasOpenSingle } from '@/domain/goods/goodsEdit/devicePreferences'
import { pickSpu } from '@/domain/lines/pickers/items'
import { MAX_PICTURES } from '@/domain/goods/rules/draft/mediaList'
import { showGoodImage } from '@/domain/goods/showGoodImage'
import { addPictures, viewPictures } from '@/foundation/services'
import {
  defineWindow,
  go,
  showConfirm,
  toastShow,
  useLoad,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { showActions, showMenu } from '@/foundation/widgets'
import { getSpuGoodsDetails } from '../api'
import { CLASSIC, RULED } from '../roads'
import type { CompanyLists, ImportItem, ImportPicture, RelationType } from '../types'
import { useImportItems } from './useImportItems'
import { useAttributes } from './useAttributes'
import { useImportSave } from './useImportSave'
import { useOrderHead } from './useOrderHead'

/** Answers the goods item as the user has confirmed it. */
const openItemEdit = defineWindow(() => import('../itemEdit/ItemEdit.vue'))

/**
 * Both the menu and the label of the current choice come from this list, so a way of matching
 * added here appears in both.
 */
const RELATION_LIST: { value: RelationType; text: string }[] = [
  { value: 'goodsName', text: '按商品名称匹配' },
  { value: 'goodsSn', text: '按货号匹配' },
  { value: 'barCode', text: '按条码匹配' },
]

/**
 * This question and the next are put to the user only on a road that completes goods in the list;
 * see `isAgreed`.
 */
const LINK_QUESTION = '选择为补货需手动关联已有商品，若无对应的商品，可选择作为新商品处理。'
const UNLINK_QUESTION =
  '切换为新商品后，若需要再切换为历史补货商品，需要手动选择匹配本地商品，是否确认切换为新商品？'

const REGROUP_QUESTION = '更换匹配方式后会重新整理单据，已修改的内容将丢失，是否继续？'

export function useImportPage(lists: CompanyLists, storehouses: readonly Storehouse[]) {
  const screen = useScreen<'eventmenu.aiScanStoreInOrderDetails'>()
  const { thirdPartyImport: paper } = screen.params
  // The screen's name decides the road: this one name gives CLASSIC, and any other gives RULED.
  const road = String(screen.name) === 'eventmenu.aiScanStoreInOrderDetails' ? CLASSIC : RULED

  const goods = useImportItems(road, paper, lists)
  const head = useOrderHead(paper, storehouses)
  const save = useImportSave(road, paper, goods, head)
  const { items, change, relationType } = goods

  const matching = useLoad(async () => {
    await goods.readPaper()
    return true
  })
  // Not awaited, so the goods can appear before the supplier has been found.
  void head.findSupplier()

  // The paper is read anew only after a return that carries the mark of the rules page. The mark
  // is cleared first, or the next return from some other screen would read the paper again and
  // regroup the goods.
  screen.onReturn(() => {
    if (paper.fromPage !== 'updateRulePage') return
    paper.fromPage = ''
    void head.readPaper()
    return withSpinner(goods.readPaper())
  })
  // Leaving needs no question once the save is done or while there are no items. Otherwise the
  // user must confirm.
  screen.beforeLeave(
    async () =>
      save.isDone.value ||
      items.value.length === 0 ||
      showConfirm('导入未完成，是否退出？', { title: '温馨提示' }),
  )

  const updateRules = () =>
    go('eventmenu.aiScanStoreInOrderRuler', { thirdPartyImport: paper, isUpdate: true })

  // Closing the menu or choosing the current way again changes nothing. If the items have been
  // edited, the user must first agree to lose that work, and only then is the new way set and the
  // paper read again.
  async function chooseRelationType(tap: Event): Promise<void> {
    const entries = RELATION_LIST.map((one) => ({
      ...one,
      checked: one.value === relationType.value,
    }))
    const chosen = await showMenu(tap, entries)
    if (!chosen || chosen.value === relationType.value) return
    if (goods.isChanged() && !(await showConfirm(REGROUP_QUESTION))) return
    relationType.value = chosen.value
    await withSpinner(goods.readPaper())
  }

  // Goods that other items are linked to are passed along, so that two items do not end up on the
  // same stored goods. Items without a link add nothing to that list, as `?? []` drops them.
  async function pickGoods(item: ImportItem): Promise<void> {
    const spuId = item.relationGoodsSpuId
    const picked = await pickSpu({
      type: 'purchase',
      spuId,
      recordWidthId: head.supplier.value?.id,
      depotId: head.depot.value?.id,
      selectedSpuIds: items.value.flatMap(({ relationGoodsSpuId }) => relationGoodsSpuId ?? []),
      disabledTip: '已被其他商品关联，不可重复关联',
    })
    // `null` and `undefined` differ here: `null` on a linked item turns it into new goods, while
    // `undefined` leaves all as it was. Picking the goods that are linked already also changes
    // nothing.
    if (picked === null && item.goodsRelationType) return changeToNewGoods(item)
    if (!picked || picked.spuId === spuId) return
    const details = await withSpinner(getSpuGoodsDetails(picked, wasOpenSingle.value))
    if (details) goods.linkByHand(item.key, details)
  }

  // On a road that does not complete goods in the list this is true at once, without a question.
  const isAgreed = async (question: string) =>
    !road.completesInList || showConfirm(question, { buttons: ['取消', '确认'] })

  async function linkNewGoods(item: ImportItem): Promise<void> {
    if (await isAgreed(LINK_QUESTION)) await pickGoods(item)
  }

  async function changeToNewGoods({ key }: ImportItem): Promise<void> {
    if (await isAgreed(UNLINK_QUESTION)) await goods.unlink(key)
  }

  /** A linked item can also become new goods again. */
  function showSelectGoodsModal(item: ImportItem) {
    // New goods have an empty relation type. There is no link to replace or undo, so the picker
    // follows directly, after the question where one is due.
    if (!item.goodsRelationType) return linkNewGoods(item)
    return showActions(
      [
        { text: '换一个商品', run: () => pickGoods(item) },
        { text: '取消关联，作为新商品', run: () => changeToNewGoods(item) },
      ],
      { title: item.relationGoodsName },
    )
  }

  // Without an answer from the editor the item in the list stays as it was.
  async function openUpdateModal(item: ImportItem): Promise<void> {
    const edited = await openItemEdit({ item, road, goods })
    if (edited) goods.takeEdited(edited)
  }

  // `edit` gets the pictures the item has at that moment, not those of the item that was passed
  // in. This matters after an upload, during which the list may have changed.
  const setPictures = ({ key }: ImportItem, edit: (list: ImportPicture[]) => ImportPicture[]) =>
    change(key, (item) => ({ ...item, imgList: edit(item.imgList) }))

  async function uploadPhotoBatch(item: ImportItem): Promise<void> {
    // Only the room that is left is offered: an item with 2 pictures may get `MAX_PICTURES - 2`
    // more.
    const max = MAX_PICTURES - item.imgList.length
    const pictures = await addPictures({ module: 'goodsAlbum', max })
    setPictures(item, (list) => {
      const more = pictures.map(({ id, url }): ImportPicture => ({ imgId: id, url }))
      const all = [...list, ...more]
      // Type 1 marks the main picture. If none has it after the upload, the first in the list gets
      // it: an item without pictures that receives two has the first as its main one. An existing
      // main picture keeps its place.
      const hasMain = all.some(({ type }) => type === 1)
      return hasMain ? all : all.map((one, place) => (place === 0 ? { ...one, type: 1 } : one))
    })
  }

  function selPreview(item: ImportItem, picture: ImportPicture): void {
    if (picture.type === 'video' || picture.videoId) return toastShow('视频无法设置为主图')
    setPictures(item, (list) =>
      list.map((one) => {
        // The chosen picture gets type 1 and the former main one loses it, so that one main
        // picture remains. Other types are left alone.
        if (one.imgId === picture.imgId) return { ...one, type: 1 }
        return one.type === 1 ? { ...one, type: undefined } : one
      }),
    )
  }

  /** The company's goods have their pictures already; new ones get them here. */
  function showPictures(item: ImportItem) {
    // The item's own pictures come first, then those of the linked goods. With neither, a tap
    // starts an upload, but after the save there is nothing left to add them to, so a notice is
    // shown instead.
    const { imgList, relationGoodsSpuId: spuId, relationGoodsList } = item
    if (imgList.length > 0) return viewPictures({ urls: imgList.map(({ url }) => url) })
    if (spuId) return showGoodImage({ goodId: relationGoodsList[0]?.goodId }, { spuId })
    return save.isDone.value ? toastShow('此商品暂无图片') : uploadPhotoBatch(item)
  }

  const offerPicture = (item: ImportItem, picture: ImportPicture) =>
    showActions([
      { text: '查看大图', run: () => showPictures(item) },
      picture.type !== 1 && { text: '设为主图', run: () => selPreview(item, picture) },
      {
        text: '移除',
        run: () => setPictures(item, (list) => list.filter(({ imgId }) => imgId !== picture.imgId)),
      },
    ])

  // `attributes` is undefined on a road that does not complete goods in the list, so a caller must
  // check it before use.
  return {
    road,
    matching,
    goods,
    head,
    save,
    items,
    attributes: road.completesInList ? useAttributes(goods) : undefined,
    relationText: computed(
      () => RELATION_LIST.find(({ value }) => value === relationType.value)?.text,
    ),
    chooseRelationType,
    updateRules,
    showSelectGoodsModal,
    openUpdateModal,
    uploadPhotoBatch,
    offerPicture,
    showPictures,
  }
}
