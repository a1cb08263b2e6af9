/*
 * Runs whichever of the four view reports the screen's name stands for. Period, client and post
 * are separate refs, which `search` joins into the query of the paged list. A menu entry replaces
 * this screen by another report and hands it the same search, narrowed by a tapped row if there is
 * one; that report begins from these parameters. Rows of single views open their post instead.
 */
import { computed, shallowRef } from 'vue'
import { pickClient } from '@/features/clients/pickers/clients'
import { AppContext } from '@/foundation/core/appContext'
import { checkRight, defineWindow, go, useScreen } from '@/foundation/platform'
import { type Period, showActions, showMenu, usePagedList } from '@/foundation/widgets'
import { SIDES, sideOf } from './sides'
import type { ViewRow, ViewSearch } from './types'
import { periodOf } from './viewPeriod'
import { getViews } from './viewReportApi'

const openPostPicker = defineWindow(() => import('./PostPickerWindow.vue'))

const changeOrDrop = (tap: Event, change: () => unknown, drop: () => unknown) =>
  showMenu(tap, [
    { text: '换一个', run: change },
    { text: '不限', run: drop },
  ])

export function useViewReport() {
  const screen = useScreen<'eventmenu.ablumReportListByTime'>()
  const side = sideOf(screen.name)
  const { title, leadsTo, key, narrow } = SIDES[side]
  const { searchParams = {} } = screen.params

  const period = shallowRef<Period | undefined>(periodOf(searchParams))
  const { clientId, clientName, shopPostId, shopPostContent } = searchParams
  const client = shallowRef<Pick<ViewSearch, 'clientId' | 'clientName'>>({ clientId, clientName })
  const post = shallowRef<Pick<ViewSearch, 'shopPostId' | 'shopPostContent'>>({
    shopPostId,
    shopPostContent,
  })

  // The name is `all` where no period is set, because the next report would read an empty name as
  // this month. With a period it is empty, and the two bounds speak for themselves.
  const search = computed<ViewSearch>(() => ({
    beginTime: period.value?.begin,
    endTime: period.value?.end,
    timePeriod: period.value ? '' : 'all',
    ...client.value,
    ...post.value,
  }))
  const list = usePagedList({
    query: () => ({ ...search.value, side }),
    load: getViews,
    key: (row) => key?.(row),
  })
  screen.onStale(['albumPosts', 'clients'], list.reload)

  /** A report that sums by client or by post keeps the one that it was narrowed to. */
  function clearQueryCondition() {
    // Goes back to this month, the default of `periodOf`, and not to an open period.
    period.value = periodOf({})
    if (side !== 'client') client.value = {}
    if (side !== 'post') post.value = {}
  }

  async function chooseClient() {
    const chosen = await pickClient({ selectedId: client.value.clientId })
    if (chosen) client.value = { clientId: chosen.val, clientName: chosen.text }
  }

  async function choosePost() {
    const chosen = await openPostPicker()
    // A post without a text still needs a label, or the filter would have nothing to show for it.
    if (chosen) post.value = { shopPostId: chosen.id, shopPostContent: chosen.content || '已选择' }
  }

  const openClientChoice = (tap: Event) =>
    client.value.clientId
      ? changeOrDrop(tap, chooseClient, () => (client.value = {}))
      : chooseClient()

  const openPostChoice = (tap: Event) =>
    post.value.shopPostId ? changeOrDrop(tap, choosePost, () => (post.value = {})) : choosePost()

  /** The same question, from another side; with a row, narrowed to what it stands for. */
  const showActionsheet = (row?: ViewRow) =>
    showActions(
      leadsTo.map((next) => ({
        text: SIDES[next].entry,
        run: () => {
          // The row comes last and wins: on a report of March, the row of 2024-03-10 swaps the
          // month's bounds for those of that day, while client and post stay.
          const searchParams = { ...search.value, ...(row && narrow?.(row)) }
          return screen.replaceByName(SIDES[next].state, { searchParams })
        },
      })),
    )

  const goDetail = ({ shopPostId: id }: ViewRow) =>
    id ? go('eventmenu.brdShopPhotoAlbumGalleryEditDynamic', { postObj: { id } }) : undefined

  /** A row that does not say what it stands for would lead to the views of all. */
  function open(row: ViewRow) {
    // Must come before the test of the key, since single views have none and would otherwise not
    // open.
    if (side === 'detail') return goDetail(row)
    // A client id of 0 counts as unnamed here, like an absent one.
    return key?.(row) ? showActionsheet(row) : undefined
  }

  return {
    side,
    title,
    period,
    client,
    post,
    list,
    clearQueryCondition,
    openClientChoice,
    openPostChoice,
    showActionsheet,
    open,
    goClientDetail: ({ clientId: id }: ViewRow) =>
      checkRight('clientView') && id ? go(AppContext.clientDetailState, { id }) : undefined,
    goToAblumNews: () => go('eventmenu.brdShopPhotoAlbumNews'),
  }
}
