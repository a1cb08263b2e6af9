/*
 * Holds the state of the media library screen and joins its parts: keyword and filters form the
 * query, the query feeds the paged list, and the batch actions work on what is ticked in that
 * list. The same code serves two screens, told apart by the screen's name. The ticking form drops
 * keyword, period and type, and does not log its entry.
 */
import { computed, ref } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { setAliLog } from '@/foundation/core/log'
import { go, useScreen } from '@/foundation/platform'
import { isShowScannerMode } from '@/foundation/plugins/deviceFacts'
import { type OpenPeriod, showActions, showMenu, useFilters } from '@/foundation/widgets'
import { HELP_MENU } from '../helpMenu'
import { uploadToAlbum } from '../media/mediaActions'
import { PERIOD_FILTER, timesOf } from '../media/periodFilter'
import { REFER_FILTERS, type ReferFilters } from '../media/referFilters'
import { useMediaList } from '../media/useMediaList'
import type { AlbumMedia, MediaQuery } from '../types'
import { viewDay } from './libraryViewer'
import { useBatch } from './useBatch'

const MAX_UPLOADS = 50

type Filters = ReferFilters & Pick<MediaQuery, 'type'> & { period?: OpenPeriod }

const TYPES = [
  { value: 'image', text: '图片' },
  { value: 'video', text: '视频' },
] as const

/**
 * The first entry becomes false in scanner mode, which leaves the camera out.
 */
const choosePhoto = () =>
  showActions([
    !isShowScannerMode() && { text: '拍 照', run: () => uploadToAlbum('camera', 1) },
    { text: '从相册选择单张', run: () => uploadToAlbum('album', 1) },
    { text: '从相册中选择多张', run: () => uploadToAlbum('album', MAX_UPLOADS) },
    { text: '上传视频', run: () => go('eventmenu.brdShopPhotoAlbumGalleryVideoEdit') },
  ])

/** The library, and its plainer form in which items are always being ticked. */
export function useLibrary() {
  const screen = useScreen()
  const isBatchScreen = screen.name === 'eventmenu.brdShopPhotoAlbumGalleryEdit'
  const keyword = ref('')
  const filters = useFilters<Filters>(
    () => ({}),
    () => [
      !isBatchScreen && { ...PERIOD_FILTER, label: '上传时间' },
      !isBatchScreen && { kind: 'chips', key: 'type', label: '类型', options: TYPES },
      ...REFER_FILTERS,
    ],
  )
  const list = useMediaList(() => {
    // The period is taken out because the query wants beginTime and endTime, which timesOf derives
    // from it. On the ticking screen there is neither period nor keyword to send.
    const { period, ...others } = filters.values.value
    return isBatchScreen ? others : { ...others, ...timesOf(period), goodsInfo: keyword.value }
  })
  const batch = useBatch(list)
  // True throughout on the ticking screen, and elsewhere only while a selection is active.
  const isTicking = computed(() => isBatchScreen || batch.selection.isActive.value)

  if (!isBatchScreen) screen.onEnter(() => setAliLog('See', 'enter_ablum_gallery'))

  return {
    isBatchScreen,
    mayEdit: getUserAccResource('goodsManEdit'),
    keyword,
    filters,
    isNarrowed: computed(() => keyword.value !== '' || filters.count.value > 0),
    list,
    batch,
    isTicking,
    choosePhoto,
    // The ticking state is read at the tap, so pictures opened while ticking come without actions.
    view: (day: AlbumMedia[], item: AlbumMedia) => viewDay(day, item, isTicking.value),
    openMoreListOptionPopover: (tap: MouseEvent) => showMenu(tap, HELP_MENU),
  }
}
