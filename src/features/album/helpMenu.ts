/*
 * Shared closing entries for the album's menus: help document and feedback form, each logged
 * before it opens.
 */
import { setAliLog } from '@/foundation/core/log'
import { dateFormat } from '@/foundation/core/time/dates'
import { currentState, go } from '@/foundation/platform'
import { openHelpDocument } from '@/foundation/services/links/links'
import type { MenuItem } from '@/foundation/widgets'

/**
 * The screen's name is the log's subject and the day is part of the step, as in
 * HELP_GOODS_ALBUM_2024/05/03.
 */
const log = (step: string) =>
  setAliLog(currentState() ?? '', `${step}_${dateFormat(Date.now(), 'yyyy/MM/dd')}`)

/** The end of the album's menus. */
export const HELP_MENU: MenuItem[] = [
  {
    text: '使用帮助',
    icon: 'question-o',
    run() {
      log('HELP_GOODS_ALBUM')
      return openHelpDocument('HELP_GOODS_ALBUM')
    },
  },
  {
    text: '意见反馈',
    icon: 'comment-o',
    run() {
      log('click_eventmenu.feedback')
      return go('eventmenu.feedback')
    },
  },
]
