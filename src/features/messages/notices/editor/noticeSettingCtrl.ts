/*
 * Backs the screen on which one notice is set up, saved or deleted. Loading puts in what the
 * screen before has chosen, lays the stored notice over it and then marks the form as saved, so
 * that later edits are what counts as unsaved. Saving turns the form into the notice to send,
 * checks it, drops stopped clients and goods, merges it with what the service holds by then, asks
 * the user and only then sends. The stored notice and its sendable copy are kept beside the form
 * for this merge.
 */
import { reactive, shallowRef } from 'vue'
import { failingWith, isRefused, momentOf } from '@/foundation/core/http'
import { setLog } from '@/foundation/core/log'
import {
  keepBoth,
  markStale,
  showAlert,
  showConfirm,
  toastHint,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
} from '@/foundation/platform'
import { pickDate, showActions, useUnsavedGuard } from '@/foundation/widgets'
import { FlashState } from '@/features/marketing/rules/flashSales'
import {
  deletePushEvent,
  findSpuIds,
  getActivityPushEvent,
  getOnePushEvent,
  getPushEventConfig,
  getPushEventList,
  saveOrUpdatePushEvent,
} from '../api'
import type { Notice } from '../types'
import { kindOf, noticeTypeOf } from '../../rules/noticeKinds'
import {
  delayProblems,
  deleteText,
  hourText,
  newNotice,
  type NoticeConfig,
  noticeProblem,
  pushTimeProblem,
  saveParams,
  setPushEventInfo,
  setSaveText,
} from '../../rules/notices'
import { showEntries } from '../lists/entryList'
import { toEntry } from '../noticeRows'
import { dropStopped } from './stoppedEntries'
import { useAudience } from './useAudience'
import { useSubject } from './useSubject'

/**
 * Typed as plain numbers so that `includes` takes whatever state the params carry.
 */
const BEFORE_THE_SALE: number[] = [FlashState.offline, FlashState.waiting]
/** In minutes. */
const LONGEST_DELAY = 24 * 60

/** Half of a colleague's choice with half of this user's would be neither. */
const CHOSEN_TOGETHER = [
  ['clientRange', 'clientRangeIdList'],
  ['fansRange', 'fansRangeIdList'],
  ['nowSend', 'pushTime'],
] as const

export function useNoticeSetting() {
  const screen = useScreen<'eventmenu.noticeSetting'>()
  const { params } = screen
  const noticeType = noticeTypeOf(params.type)
  const kind = kindOf(noticeType)
  const noticeConfig = reactive(newNotice(noticeType, Date.now()))
  /** The notice that is being changed. */
  const stored = shallowRef<Partial<Notice>>()
  /** The same as it would be sent back. */
  let opened: Notice | undefined
  /** The form as it opened without the stored settings, which the service would not tell. */
  let unread: NoticeConfig | undefined
  const given = params.flashSaleParams ?? params.couponParams
  const beforehand = params.sendSelectFlashLists ?? params.sendSelectDiscountList
  const endTime = params.flashSaleParams?.endTime ?? params.couponParams?.endTime
  /** Before a flash sale begins there is nothing to buy yet. */
  const isOnlyTimed = BEFORE_THE_SALE.includes(params.flashSaleParams?.state ?? 0)

  const { markSaved } = useUnsavedGuard(() => noticeConfig)
  const saving = useSave()
  const deleting = useSave()
  // A stored coupon notice keeps its name when other coupons are chosen. This is asked through a
  // function because `stored` is still empty here and is filled by the load.
  const subject = useSubject(
    noticeType,
    noticeConfig,
    () => noticeType === 'coupon' && !!stored.value,
  )

  /** What the screen before has chosen. */
  async function takeGiven() {
    const { spuIdsArr, goodsSnArr, accountParams, couponParams } = params
    // The proposed time must not lie after the end of the activity. With a proposal of 18:00 and
    // an end at 15:00 the form opens with 15:00.
    if (endTime) noticeConfig.pushTime = Math.min(noticeConfig.pushTime, endTime)
    if (given) {
      // The flag decides the proposed audience later on: with 1 `getAllClientItems` chooses all
      // clients, with 0 it asks for the categories.
      const allMemberItem = couponParams?.clientTypeStatus === 1 ? 1 : 0
      noticeConfig.activities = [{ activityId: given.id, activityName: given.name, allMemberItem }]
    } else if (beforehand) noticeConfig.activities = [...beforehand]
    // An activity with an empty name leaves the default name in place, hence `||` after the `??`.
    if (given || beforehand)
      noticeConfig.pushName =
        (given?.name ?? beforehand?.[0]?.activityName) || noticeConfig.pushName
    // The spread comes last, so a `pushFlag` in the account params wins over the 1.
    if (accountParams) setPushEventInfo(noticeConfig, { pushFlag: 1, ...accountParams })
    if (spuIdsArr?.length) noticeConfig.selectGoodsSns = spuIdsArr.map(String)
    else if (goodsSnArr?.length) {
      // The form holds goods by `spuId` as text, so goods numbers have to be looked up first. This
      // is the slow way, taken only when no ids were handed over.
      noticeConfig.selectGoodsSns = (await findSpuIds(goodsSnArr)).map(String)
    }
  }

  async function findStored(): Promise<Partial<Notice> | undefined> {
    // Kinds with a `config` path have their settings read from there. The others have a notice for
    // each activity, or one that the list has handed over in the params.
    if (!kind.config) {
      if (!given) return params.noticeItem
      return getActivityPushEvent({ activityId: given.id, businessType: kind.businessType })
    }
    try {
      return await getPushEventConfig(kind.config)
    } catch (error) {
      // Only a refusal opens the screen without the stored settings; other failures fail the load.
      // The copy is what `readUnread` later compares with to find the fields that were entered.
      if (!isRefused(error)) throw error
      unread = { ...noticeConfig }
      return undefined
    }
  }

  // Fills a form from a notice and answers what saving it unchanged would send. The opened and the
  // latest notice both pass through here, so they differ only where their content does and not
  // through the conversion.
  function fill(form: NoticeConfig, notice: Partial<Notice>): Notice {
    // Loading takes 0 for no hour, but it is also how midnight is stored.
    if (notice.cronTime === 0) form.sendTime = hourText(0)
    setPushEventInfo(form, notice)
    return saveParams(noticeType, form, notice)
  }

  // Sets both sides of the later comparison together. Without a notice both become undefined, and
  // `toStore` then sends the edit as it is.
  function take(notice?: Partial<Notice>) {
    opened = notice && fill(noticeConfig, notice)
    stored.value = notice
  }

  // Reads the notice from where it can be found now: by its path for settings, by its id for a
  // single notice. A notice without an id gives nothing to merge with.
  function readAgain(): Promise<Partial<Notice> | undefined> {
    if (kind.config) return getPushEventConfig(kind.config)
    const id = stored.value?.id
    return id ? getOnePushEvent(id) : Promise.resolve(undefined)
  }

  /** A colleague may have changed the notice since it was opened. */
  async function toStore(edited: Notice): Promise<Notice> {
    // Nothing is read again when nothing was opened, as for a new notice.
    const now = opened && (await whileHere(readAgain()))
    if (!now || !opened) return edited
    // What is not told again has not been switched off.
    const { pushFlag, nowSend } = stored.value ?? {}
    // The order matters: the old `pushFlag` and `nowSend` stand only where the new reply lacks
    // them, and a value in the reply wins.
    const told = { pushFlag, nowSend, ...now }
    // The latest state goes into a fresh form, so that what the user sees and has entered is not
    // touched.
    const latest = fill(newNotice(noticeType, Date.now()), told)
    // `opened` is the common base: a field that differs from it in `edited` was changed here, one
    // that differs in `latest` was changed by someone else.
    return keepBoth(latest, opened, edited, CHOSEN_TOGETHER)
  }

  // The choice of the screen before goes in first, because stored values are to lie over it and
  // the `unread` copy has to contain it. `markSaved` comes last, or the values filled in here
  // would pass for edits.
  const load = useLoad(async () => {
    await takeGiven()
    const notice = await findStored()
    take(notice)
    // Only a new coupon notice gets a proposed audience; a stored one brings its own.
    if (!notice && noticeType === 'coupon' && given) await subject.getAllClientItems()
    if (isOnlyTimed) noticeConfig.nowSend = false
    markSaved()
    return noticeConfig
  })

  /** A save would wipe settings that were never read, so they are read now. What was entered stays. */
  async function readUnread(path: string, opened: NoticeConfig) {
    const notice = await getPushEventConfig(path).catch(
      failingWith('读取不到已有的通知设置，现在不能保存，请稍后重试'),
    )
    // Has to be gathered before `take` writes over the form. Values are compared by identity, so a
    // list counts as entered once it was replaced by another one.
    const entered = Object.entries(noticeConfig).filter(
      ([field, value]) => value !== opened[field as keyof NoticeConfig],
    )
    take(notice)
    // Entered fields go back over the stored ones. If only the name was changed, the name stays
    // and the rest is what the service holds.
    Object.assign(noticeConfig, Object.fromEntries(entered))
    // Cleared only after the settings have been read, so that a save after a failed read tries
    // again.
    unread = undefined
  }

  async function setPushTime() {
    const { pushTime } = noticeConfig
    const chosen = await pickDate({ title: '通知时间', date: pushTime, mode: 'datetime' })
    if (!chosen) return
    const now = Date.now()
    const problem = pushTimeProblem(chosen.getTime(), { now, endTime })
    // A refused time is replaced by the present one, and the message follows.
    noticeConfig.pushTime = problem ? now : chosen.getTime()
    if (problem) toastShow(problem)
  }

  /** Answers whether the delay will do. */
  async function checkInputDelayTime(): Promise<boolean> {
    const problems = delayProblems(Number(noticeConfig.delayTime), LONGEST_DELAY)
    // A delay with a problem falls back to 0. Otherwise the input becomes a number here, before
    // `save` builds the notice from the form.
    noticeConfig.delayTime = problems.length > 0 ? 0 : Number(noticeConfig.delayTime)
    for (const problem of problems) await showAlert(problem)
    return problems.length === 0
  }

  const save = () =>
    saving.run(async (ticket) => {
      // Comes before everything else, since the steps below build on `stored` and on the form that
      // this fills.
      if (kind.config && unread) await whileHere(readUnread(kind.config, unread))
      if (noticeConfig.isDelayedNotice && !(await checkInputDelayTime())) return
      const notice = saveParams(noticeType, noticeConfig, stored.value)
      const problem = noticeProblem(noticeType, notice, { now: Date.now(), endTime })
      if (problem) return toastHint(problem)
      // The clients and goods were taken out of the form, but `notice` was built before that and
      // still names them. The save ends here, and the user starts it again with the shorter lists.
      if (!(await dropStopped(noticeConfig, notice))) return
      // Merged before the question is asked, so that the user confirms what will really be sent,
      // with the changes of others in it.
      const latest = await toStore(notice)
      if (!(await showConfirm(setSaveText(noticeType, latest)))) return
      // Such a notice has no switch: what she sends is on.
      if (kind.isContainNowSendType) latest.pushFlag = 1
      // The form's own time is that of a notice that waits.
      if (latest.nowSend) latest.pushTime = momentOf(ticket)
      const message = await saveOrUpdatePushEvent(latest, ticket)
      // Comes before `back`, since leaving with an unsaved form is what the guard watches for.
      markSaved()
      markStale('notices')
      toastShow(message || '保存成功', { duration: 'short' })
      await screen.back()
    })

  const deleteNotice = (id: number) =>
    deleting.run(async (ticket) => {
      if (!(await showConfirm(deleteText(noticeConfig), { danger: true }))) return
      await deletePushEvent(id, ticket)
      markSaved()
      markStale('notices')
      toastShow('删除成功', { duration: 'short' })
      await screen.back()
    })

  async function openNoticeRecordModal() {
    setLog(screen.name, kind.recordLog, kind.recordLogRemark)
    // The type of the stored notice goes before that of its kind, which serves while nothing is
    // stored.
    const businessType = stored.value?.businessType ?? kind.businessType
    await showEntries({
      title: '通知记录',
      async load(page) {
        const { rows, total } = await getPushEventList(page, { businessType })
        return { rows: rows.map((row) => toEntry(row, noticeType === 'saleOrder')), total }
      },
      emptyText: '还没有发送过通知',
    })
  }

  function openMore() {
    // Deleting is offered only for kinds that can be sent at once and only once a notice is
    // stored. Otherwise the second entry below is `false`.
    const id = kind.isContainNowSendType && stored.value?.id
    return showActions([
      { text: '通知记录', run: openNoticeRecordModal },
      !!id && { text: '删除通知', danger: true, run: () => deleteNotice(id) },
    ])
  }

  return {
    noticeType,
    kind,
    noticeConfig,
    load,
    openMore,
    save,
    saving: saving.saving,
    setPushTime,
    checkInputDelayTime,
    subject,
    audience: useAudience(noticeType, noticeConfig),
    /** The notice is for one flash sale or discount, which the screen before has chosen. */
    activeNameShow: !!params.flashSaleParams || !!beforehand,
    isOnlyTimed,
  }
}

export type NoticeSetting = ReturnType<typeof useNoticeSetting>
