/*
 * Decides whether to invite the user to the album's report, and leads there if she agrees. The
 * time of the next invitation is kept in her user configuration under one key, so each run reads
 * it, compares it with the clock and moves it on.
 */
import { AppContext, getUserAccResource } from '@/foundation/core/appContext'
import { getAllUserConfig, saveOrUpdateUserConfig } from '@/foundation/core/commonDataInterface'
import { unlessFailed } from '@/foundation/core/http'
import { setAliLog } from '@/foundation/core/log'
import { dateFormat, getOffsetDayBegin } from '@/foundation/core/time/dates'
import { currentState, go, showConfirm, toastShow } from '@/foundation/platform'
import { wantsAlbumReport } from './api'

const NEXT_TIME = 'albumReportNewsTime'
const INVITATION =
  '点击查看过去7天商品云相册动态报表，了解浏览量最高的客户和动态，了解客户兴趣并精准推荐'

/**
 * Stores the beginning of a day, not the present hour, so the next invitation is not tied to the
 * time of this one. A failed save is only announced; the older time then stays in force.
 */
async function postponeByAWeek() {
  const time = getOffsetDayBegin(Date.now(), 7).getTime()
  const saved = await unlessFailed(saveOrUpdateUserConfig(NEXT_TIME, time, { ignoreError: true }))
  if (!saved) toastShow('服务器开了个小差！')
}

function log(step: 'show' | 'confirmShow') {
  const cid = AppContext.mainUserConfig?.cid
  setAliLog(currentState() ?? '', `AblumReport_${step}_${cid}_${dateFormat(Date.now())}`)
}

/** Invites to the album's report once a week. The first run only starts the week. */
export async function showReportPushTips(isStillWanted: () => boolean): Promise<void> {
  if (!getUserAccResource('shopPostReportView')) return
  // The user's configuration is read only if the pushes are wanted. If either read fails, the run
  // ends here without postponing anything.
  const documents =
    (await unlessFailed(wantsAlbumReport())) && (await unlessFailed(getAllUserConfig()))
  if (!documents) return
  const due = documents.find(({ configKey }) => configKey === NEXT_TIME)
  if (!due) return postponeByAWeek()
  // Written as a negated "less than" so that an unreadable time, which becomes NaN, also ends the
  // run. Whether the tab is still in front is asked only now, because she may have left during the
  // requests.
  if (!(Number(due.configValue) < Date.now()) || !isStillWanted()) return

  log('show')
  // Postponed before she answers, so a refusal counts for the week too. The dialog does not wait
  // for the save.
  void postponeByAWeek()
  if (!(await showConfirm(INVITATION, { title: '报表统计消息', buttons: ['取消', '查看'] }))) return
  log('confirmShow')
  await go('eventmenu.ablumReportListByPost', { searchParams: { timePeriod: 'thisWeek' } })
}
