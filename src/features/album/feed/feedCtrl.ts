/*
 * Drives the album feed: a paged list of posts narrowed by keyword, filters and the screen's
 * parameters, with yesterday's view figures beside it. The list calls `search` for its query, so
 * keyword and filters are read at that moment. Actions on a post wait for the back end and then
 * adjust just that row, while stale marks from other screens refresh or reload the list. `share`
 * is also passed to the editing screens, so a post saved there is shared in the same way as from
 * here.
 */
import { computed, ref } from 'vue'
import { gotoWatermarkSetting } from '@/domain/company/watermarkSettings'
import { notingOnce } from '@/features/clients/contactNotes'
import { getUserAccResource } from '@/foundation/core/appContext'
import { saveOrUpdateUserConfig, userConfigText } from '@/foundation/core/commonDataInterface'
import { unlessFailed } from '@/foundation/core/http'
import { setAliLog, umengOnEventWithLabel } from '@/foundation/core/log'
import { go, toastShow, useScreen } from '@/foundation/platform'
import {
  type OpenPeriod,
  presetPeriod,
  showActions,
  showMenu,
  useFilters,
  usePagedList,
} from '@/foundation/widgets'
import { getAlbumViews, getShopPostList } from '../api'
import { HELP_MENU } from '../helpMenu'
import { downloadPost } from '../media/mediaActions'
import { PERIOD_FILTER, timesOf } from '../media/periodFilter'
import { closeDynamic, deleteDynamic, reOpenDynamic } from '../postActions'
import { sharePost } from '../share/sheet'
import type { PostQuery, PostRow } from '../types'
import { useViewFigures } from '../useViewFigures'
import { goMiniprogram, shareMiniProgramBySearch } from './feedSharing'
import { useWatermarkHint } from './useWatermarkHint'

const FIRST_VISIT = 'isfirstEnterAblumLog'

interface Filters {
  status?: 0 | 1
  videoStatus?: 0 | 1
  period?: OpenPeriod
}

const STATUSES = [
  { value: 1, text: '展示中' },
  { value: 0, text: '已关闭' },
] as const

const VIDEO_STATUSES = [
  { value: 1, text: '有视频' },
  { value: 0, text: '无视频' },
] as const

async function logEntry(): Promise<void> {
  setAliLog('See', 'enter_ablum_list')
  umengOnEventWithLabel('enter_ablum_list', '进入商品相册（动态）')
  // Any stored value, even false, marks an earlier visit. The save below writes false for just
  // that purpose, so the first-visit event is not sent again.
  if (userConfigText(FIRST_VISIT) !== undefined) return
  umengOnEventWithLabel('enter_ablum_list_first', '成功分享动态（微信好友、群、朋友圈）')
  const saved = await unlessFailed(
    saveOrUpdateUserConfig(FIRST_VISIT, false, { ignoreError: true }),
  )
  if (!saved) toastShow('服务器开了个小差！')
}

const showMoreMenu = (tap: MouseEvent) =>
  showMenu(tap, [
    { text: '图片库', icon: 'photo-o', run: () => go('eventmenu.brdShopPhotoAlbumGalleryDetail') },
    { text: '批量管理', icon: 'passed', run: () => go('eventmenu.brdShopPhotoAlbumGalleryEdit') },
    { text: '店铺海报', icon: 'shop-o', run: () => go('eventmenu.brdShopPhotoAlbum') },
    { text: '进入小程序', icon: 'miniprogram-o', run: goMiniprogram },
    { text: '相册设置', icon: 'setting-o', run: () => go('eventmenu.brdShopPhotoAlbumSetting') },
    { text: '水印设置', icon: 'brush-o', run: gotoWatermarkSetting },
    ...HELP_MENU,
  ])

export function useFeed() {
  const screen = useScreen<'eventmenu.brdShopPhotoAlbumNews'>()
  const { serachKey, serachKeyImgId, serachKeyVideoId, serachKeyGoodsSn } = screen.params
  const keyword = ref(serachKey ?? '')
  const filters = useFilters<Filters>(
    () => ({}),
    () => [
      { ...PERIOD_FILTER, label: '发布时间' },
      { kind: 'chips', key: 'status', label: '状态', options: STATUSES },
      { kind: 'chips', key: 'videoStatus', label: '视频', options: VIDEO_STATUSES },
    ],
  )

  function search(): PostQuery {
    // Defaults apply only to undefined, so status 0 for closed posts reaches the query as 0 and is
    // not mistaken for an unset filter.
    const { status = null, videoStatus = null, period } = filters.values.value
    const { beginTime = null, endTime = null } = timesOf(period)
    return {
      searchContent: keyword.value || null,
      status,
      videoStatus,
      beginTime,
      endTime,
      imgId: serachKeyImgId ?? null,
      videoId: serachKeyVideoId ?? null,
      goodsSn: serachKeyGoodsSn ?? null,
    }
  }

  const list = usePagedList({ query: search, load: getShopPostList, key: (post) => post.id })
  // A new post calls `refresh` because it appears at the top; changes to posts or goods call
  // `reload`.
  screen.onStale('newAlbumPost', list.refresh)
  screen.onStale(['albumPosts', 'goods'], list.reload)

  // Worked out at each call, so a feed left open past midnight asks for the right day.
  const yesterday = () => {
    const { begin, end } = presetPeriod('yesterday')
    return { beginTime: begin, endTime: end }
  }
  const showViews = () =>
    go('eventmenu.ablumReportListByTime', {
      searchParams: { ...yesterday(), timePeriod: 'yesterday' },
    })
  // Both figures open the report for the same day they were counted for.
  const views = useViewFigures('昨日', () => getAlbumViews(yesterday()), {
    postViewCount: showViews,
    viewClientCount: showViews,
  })
  // Fetches the figures again when the user comes back from another screen.
  screen.onReturn(views.reload)
  screen.onEnter(logEntry)

  /** A row that came without its id can only be looked at. */
  const ofPost =
    (act: (id: number) => unknown) =>
    ({ id }: PostRow) =>
      id && act(id)

  // Made once per feed, so sharing several posts from it shares one note-taker.
  const noteSharing = notingOnce(screen.params.isFromClientMasketingCenter, '分享商品云相册动态')
  function share(id: number) {
    setAliLog('Click', `share_ablum_post_list,postId=${id}`)
    // Not awaited, so writing the note does not delay the share sheet.
    void noteSharing()
    return sharePost(id)
  }

  function goToAlbumGalleryRelease() {
    setAliLog('Click', 'release_ablum')
    return go('eventmenu.brdShopPhotoAlbumGalleryRelease', { share })
  }

  const reopen = ofPost(async (id) => {
    await reOpenDynamic(id)
    // Reached only if reopening did not throw, so the row does not show a state the back end
    // refused.
    list.update(id, { status: 1 })
  })

  // The row changes only on a truthy result from `closeDynamic`; otherwise it stays as it was.
  // Removal below follows the same rule.
  const close = ofPost(async (id) => (await closeDynamic(id)) && list.update(id, { status: 0 }))
  const remove = ofPost(async (id) => (await deleteDynamic(id)) && list.remove(id))

  // A post without a status is treated as open and still offers closing; only status 0 hides that
  // entry.
  const openPostMenu = (post: PostRow) =>
    showActions([
      {
        text: '下载到手机',
        run: () => downloadPost(post.shopPostAlbumVOList, post.shopPostVideoVOList),
      },
      post.status !== 0 && {
        text: '关闭动态',
        right: 'goodsManEdit',
        run: () => close(post),
      },
      { text: '删除', danger: true, right: 'goodsManEdit', run: () => remove(post) },
    ])

  const { hasHint, hideHint } = useWatermarkHint()
  // Opening the menu also dismisses the watermark hint, whose setting is one of the menu's
  // entries.
  function openMoreListOptionPopover(tap: MouseEvent) {
    hideHint()
    return showMoreMenu(tap)
  }

  // Any of the three parameters makes this a list of related posts. It changes the title and
  // counts as narrowed even with no keyword or filter set.
  const isAboutOne = [serachKeyImgId, serachKeyVideoId, serachKeyGoodsSn].some(Boolean)
  return {
    title: isAboutOne ? '相关动态' : '商品云相册',
    mayEdit: getUserAccResource('goodsManEdit'),
    keyword,
    filters,
    isNarrowed: computed(() => isAboutOne || keyword.value !== '' || filters.count.value > 0),
    list,
    figures: views.figures,
    hasHint,
    hideHint,
    goDetail: ofPost((id) =>
      go('eventmenu.brdShopPhotoAlbumGalleryEditDynamic', { postObj: { id }, share }),
    ),
    // Uses the first loaded row, which is undefined while the list is empty.
    shareAlbum: () => shareMiniProgramBySearch(keyword.value, list.rows.value[0]),
    goodsShare: ofPost(share),
    reopen,
    openPostMenu,
    goToAlbumGalleryRelease,
    openMoreListOptionPopover,
  }
}
