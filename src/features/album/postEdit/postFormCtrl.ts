/*
 * Drives the form for a new or existing post: its text, visibility, goods, saving and menu. The
 * form edits the post in place, while a copy from the start and the stored status tell what has
 * changed. Saving merges an existing post with a fresh one from the server, then leaves the screen
 * before the caller is told and sharing begins. A post without an id is new, and it has neither
 * republishing nor deletion in its menu.
 */
import { computed, nextTick, reactive, ref } from 'vue'
import { getClientItems } from '@/domain/goods/api/clientItems'
import { deepCopy } from '@/foundation/core/collections/records'
import {
  keepBothWithin,
  markStale,
  toastHint,
  toastShow,
  useSave,
  useScreen,
  whileHere,
} from '@/foundation/platform'
import { chooseMany, showActions, showMenu, useUnsavedGuard } from '@/foundation/widgets'
import { getOneShopPost, savePost } from '../api'
import { downloadPost } from '../media/mediaActions'
import { deleteDynamic, markPostsStale, reOpenDynamic } from '../postActions'
import { VISIBLE_LEVELS, withinLimit } from '../rules/posts'
import { sharePost } from '../share/sheet'
import type { PostGoods, PostInfo } from '../types'

export function usePostForm(start: PostInfo) {
  const { params, back } = useScreen<'eventmenu.brdShopPhotoAlbumGalleryEditDynamic'>()
  const { onSaved, share = sharePost } = params
  // The copy must be deep, because the reactive post below writes through to the start object.
  const opened = deepCopy(start)
  const post = reactive(start)
  const { id } = post.postVO
  // The status as the server has it. The unsaved check compares against it: republishing moves
  // both from 0 to 1, so the comparison stays true, while the switch moves only the post's and
  // counts as a change.
  const storedStatus = ref(post.postVO.status)
  // Publishing again is stored at once, and is no unsaved change.
  const { markSaved } = useUnsavedGuard(() => ({
    ...post,
    postVO: { ...post.postVO, status: post.postVO.status === storedStatus.value },
  }))
  const { saving, run } = useSave()

  const content = computed({
    get: () => post.postVO.content,
    set(typed) {
      // The box must first be told of all that was typed, or it would keep showing the rest.
      post.postVO.content = typed
      // The cut waits a tick, so that the box first receives the full text and then sees a
      // different, shorter value.
      void nextTick(() => (post.postVO.content = withinLimit(post.postVO.content)))
    },
  })

  const isShowToCustom = computed({
    get: () => post.postVO.status === 1,
    set: (isShown) => (post.postVO.status = isShown ? 1 : 0),
  })

  const visibility = computed(() => {
    const { visibleLevel } = post.postVO
    const names = post.shopPostVisableClientItemVOList.map((item) => item.clientItemName)
    // Level 2 shows the chosen names, such as A，B; without names it falls back to the level's own
    // text. The level is also the position in VISIBLE_LEVELS, so that list must stay in level
    // order.
    return (visibleLevel === 2 && names.join('，')) || VISIBLE_LEVELS[visibleLevel ?? 0].text
  })

  /** Without a category the level is the one before, unless that needs categories itself. */
  async function chooseClientItems() {
    const chosen = await chooseMany({
      title: '客户分类',
      items: getClientItems,
      key: (item) => item.id,
      text: (item) => item.name,
      selected: post.shopPostVisableClientItemVOList.map((item) => item.clientItemId),
    })
    // Closing the chooser changes nothing, unlike confirming an empty choice, which clears the
    // categories.
    if (!chosen) return
    post.shopPostVisableClientItemVOList = chosen.map((item) => ({
      clientItemId: item.id,
      clientItemName: item.name,
    }))
    if (chosen.length > 0) post.postVO.visibleLevel = 2
    else if (post.postVO.visibleLevel === 2) post.postVO.visibleLevel = 0
  }

  const changeControlView = () =>
    showActions(
      VISIBLE_LEVELS.map(({ level, ...texts }) => ({
        ...texts,
        checked: level === (post.postVO.visibleLevel ?? 0),
        // Level 2 is not set here: chooseClientItems sets it only once a category has been chosen.
        run: () => (level === 2 ? chooseClientItems() : (post.postVO.visibleLevel = level)),
      })),
      { title: '谁可以看' },
    )

  async function leave() {
    // Must come before going back, or the guard would still see unsaved changes.
    markSaved()
    await back()
  }

  /** A colleague may have changed the post since it was opened. */
  async function toStore(): Promise<PostInfo> {
    if (!id) return post
    // The opened copy is the common ground that tells the user's edits from changes made on the
    // server since.
    return keepBothWithin(['postVO'], await whileHere(getOneShopPost(id)), opened, post)
  }

  async function save({ isShowShare = false } = {}) {
    if (post.postAlbumVOList.length + post.shopPostVideoVOList.length === 0) {
      return toastHint('请先添加图片或视频')
    }
    const savedId = await run(async (ticket) => {
      // The merge runs inside the save, just before sending, so that it works on the latest stored
      // post.
      const saved = await savePost(await toStore(), ticket)
      toastShow(id ? '保存成功' : '发布成功', { duration: 'short' })
      markPostsStale()
      if (!id) markStale('newAlbumPost')
      await leave()
      await onSaved?.()
      return saved
    })
    // Sharing needs the id that the save returned, so a save without one shares nothing.
    if (savedId && isShowShare) await share(savedId)
  }

  const openMenu = (tap: MouseEvent) =>
    showMenu(tap, [
      {
        text: '下载到手机',
        icon: 'down',
        run: () => downloadPost(post.postAlbumVOList, post.shopPostVideoVOList),
      },
      !!id &&
        storedStatus.value === 0 && {
          text: '重新发布',
          icon: 'guide-o',
          right: 'goodsManEdit',
          async run() {
            await reOpenDynamic(id)
            // All three copies move together: the form shows the new status, the merge does not
            // take it for an edit, and this entry leaves the menu. A refusal throws above and
            // leaves them as they were.
            post.postVO.status = opened.postVO.status = storedStatus.value = 1
          },
        },
      !!id && {
        text: '删除',
        icon: 'delete-o',
        danger: true,
        right: 'goodsManEdit',
        // Deleting leaves through the same path as saving, so edits to the deleted post raise no
        // question.
        run: async () => (await deleteDynamic(id)) && leave(),
      },
    ])

  return {
    post,
    content,
    isShowToCustom,
    visibility,
    saving,
    changeControlView,
    save,
    openMenu,
    removeGoods: ({ goodsSn }: PostGoods) =>
      (post.postGoodsVOList = post.postGoodsVOList.filter((goods) => goods.goodsSn !== goodsSn)),
  }
}
