/*
 * Runs the assistant's screen: one talk for each tab, the client or goods that a talk is about,
 * and the rules for asking. Tapped tips, typed texts, wishes for another reply and newly chosen
 * subjects all write into the talk's `requestParam` and end in `ask`, provided that the talk is
 * not disabled. `changePageTitle` stands before each tab with its checks and reads the history on
 * the first visit. The chosen subjects live in refs outside the talks, which look them up through
 * `subjectOf`.
 */
import { computed, nextTick, onScopeDispose, ref } from 'vue'
import { setting } from '@/domain/company/settings'
import { getUserAccResource } from '@/foundation/core/appContext'
import { isRecord } from '@/foundation/core/keyValueStore'
import { remembered } from '@/foundation/core/remembered'
import { setAliLog } from '@/foundation/core/log'
import { parseJson } from '@/foundation/core/text/texts'
import {
  defineWindow,
  go,
  keyboardHide,
  reportFailure,
  showAlert,
  toastShow,
  useScreen,
} from '@/foundation/platform'
import { getMyCounselorInfo, myCounselorInfo } from '@/foundation/services/adviser/consultant'
import { openLink, openLinkInIframe } from '@/foundation/services/links/links'
import { showMenu } from '@/foundation/widgets'
import type {
  AiChatMessage,
  AiQuestion,
  AssistantTabId,
  AssistantTip,
  TopTip,
} from '../assistantTypes'
import { addFirstCategory } from '../profile/agentProfile'
import { AI_ASSISTANT_PAGE_LIST } from '../rules/tabs'
import { matchingTip } from '../rules/tips'
import { openAiFullScreen } from '../video/players'
import { useSubjects } from './subjects'
import { useIndustry } from './useIndustry'
import { type Talk, useTalk } from './useTalk'

const openConsent = defineWindow(() => import('./ConsentWindow.vue'))

const lastTab = remembered('aiAssistantTab', { for: 'device', as: isRecord })
const ANOTHER_TEXT = '换文案'
const DOUBLE_TAP_MS = 500

export function useAiAssistant() {
  const screen = useScreen<'eventmenu.aiAssistant'>()
  const subjects = useSubjects()
  const { checkedClientObj, checkedGoodsObj, checkedImage } = subjects

  // `onChange` must not run during this very call: `selected` is declared further down, and
  // reading it before that throws.
  const industry = useIndustry({
    onChange: () => (selected.value.requestParam.taskId = undefined),
    isShown: () => screen.isShown.value,
  })

  // Tells a talk what its text is about. It is a function, so each call sees the present choice;
  // tabs other than client care and selling points get an empty object, as do selling points
  // without goods.
  function subjectOf(id: AssistantTabId) {
    if (id === 'IMCustomer') {
      const { clientId, clientName } = checkedClientObj.value ?? {}
      return { clientId, clientName, title: clientName && `写给${clientName}` }
    }
    if (id !== 'IMSellPoint' || !checkedGoodsObj.value) return {}
    const { goodId, name, goodsSn } = checkedGoodsObj.value
    const urlList = checkedImage.value ? [checkedImage.value.url] : []
    return { businessId: goodId, name, goodsSn, urlList, title: name }
  }

  const talks = AI_ASSISTANT_PAGE_LIST.map((tab) => useTalk(tab, industry, () => subjectOf(tab.id)))
  const [first] = talks as [Talk, ...Talk[]]
  const tabId = ref<AssistantTabId>(first.id)
  const selected = computed(() => talks.find(({ id }) => id === tabId.value) ?? first)
  // An id that matches no tab, such as an absent remembered one, gives the first talk.
  const talkOf = (id?: unknown) => talks.find((talk) => talk.id === id) ?? first

  const logVisit = (event: string) => setAliLog(screen.name, `${event}_${selected.value.id}`)

  /** What stands between the user and a tab. */
  function refusalOf({ id }: Talk): 'right' | 'consent' | undefined {
    // The other tabs need neither right nor consent. Client care needs both, and a missing right
    // is named first; selling points need the consent only.
    if (id !== 'IMCustomer' && id !== 'IMSellPoint') return undefined
    const mayCare = getUserAccResource('clientView')
    if (id === 'IMCustomer' && !mayCare) return 'right'
    return setting('aiAnalysisAuthorization') ? undefined : 'consent'
  }

  /** The strip has marked what was tapped, and notices only a change. */
  async function turnTo(id: AssistantTabId) {
    // Without this wait, the change to the tapped tab and back would fall into one update, and the
    // strip would see none.
    await nextTick()
    tabId.value = id
  }

  /** Goes to the first tab instead, unless the missing consent is given. */
  async function refuse(refusal: 'right' | 'consent'): Promise<void> {
    await turnTo(first.id)
    if (refusal === 'right') toastShow('权限不足，请联系贵公司负责人进行授权！')
    const customer = talkOf('IMCustomer')
    const isGiven = refusal === 'consent' && (await openConsent())
    await (isGiven ? changePageTitle(customer, customer.getList) : changePageTitle(first))
  }

  /** Shows a tab. `then` follows its first reading of the history. */
  async function changePageTitle(talk: Talk, then?: () => unknown): Promise<void> {
    const before = tabId.value
    // Set before the checks, so that the strip's mark can be taken back visibly and `logVisit`
    // names the new tab.
    tabId.value = talk.id
    if (talk.tips.canClick === false) {
      await turnTo(before)
      return showAlert('该功能暂未开放')
    }
    const refusal = refusalOf(talk)
    if (refusal) return refuse(refusal)
    logVisit('IMAssistant_Visit')
    if (talk.isInit) return
    // Marked before the wait, so that a return to the tab while its history loads does not read it
    // twice.
    talk.isInit = true
    if (await talk.getHistory()) void then?.()
  }

  const isSubjectMissing = ({ id }: Talk) =>
    (id === 'IMCustomer' && !checkedClientObj.value) ||
    (id === 'IMSellPoint' && !checkedGoodsObj.value)

  let askedAt = 0
  function ask(talk: Talk) {
    // Taken before the request, so that the time runs from the tap and not from the reply.
    askedAt = Date.now()
    return talk.getList()
  }

  /** Says nothing to the second half of a double tap, whose first half has asked. */
  function askToWait(text = '请等待对话结束', isNewQuestion = false) {
    // A tap 200 ms after a question is passed over, one after 800 ms gets the notice. With
    // `isNewQuestion` the notice comes at once, since there is text that the user meant to send.
    if (!isNewQuestion && Date.now() - askedAt < DOUBLE_TAP_MS) return
    keyboardHide()
    void showAlert(text)
  }

  async function clickTips(talk: Talk, tip: AssistantTip, shown = tip.value) {
    if (talk.isDisabled) return askToWait()
    const { value, valueV2, defaultGuideType } = tip
    // `valueV2` is what is asked if the tip has one. `shown` goes along as `beautifyQuery`: the
    // tip's own text, or the words that the user typed to match it.
    const question = { query: valueV2 || value, beautifyQuery: shown, defaultGuideType }
    // The question waits in the picker's call and is asked after the choice; if nothing is chosen,
    // it is dropped.
    if (isSubjectMissing(talk)) return chooseFor(talk, question)
    Object.assign(talk.requestParam, question)
    await ask(talk)
  }

  function problemOf(talk: Talk): string | undefined {
    if (!talk.inputContent.trim()) return '请输入提问内容后再发送'
    // Only client care insists on its subject for typed text. On selling points a free question
    // goes out without goods, but one that matches a tip leads to the picker through `clickTips`.
    if (talk.id === 'IMCustomer' && !checkedClientObj.value) return '先选择客户后再发送'
    return undefined
  }

  async function inputQuery(talk: Talk) {
    if (talk.isDisabled) return askToWait('请等待对话结束后再输入', !!talk.inputContent)
    const problem = problemOf(talk)
    if (problem) {
      keyboardHide()
      return showAlert(problem)
    }
    logVisit('IMAAssistant_SendMessage')
    const text = talk.inputContent.trim()
    // Emptied before the sending, so the field is free for the next text while the reply comes.
    talk.inputContent = ''
    const tip = matchingTip(talk.tips.beforeIMTips ?? [], text)
    // Asked as the tip, with its fuller question and guide type, instead of as free text.
    if (tip) return clickTips(talk, tip, text)
    // `requestParam` lasts from question to question, so the empty guide type removes that of an
    // earlier tip.
    Object.assign(talk.requestParam, { query: text, beautifyQuery: text, defaultGuideType: '' })
    await ask(talk)
  }

  /** A new subject has a new text written at once, by the question that has waited for it. */
  async function chooseSubject(
    talk: Talk,
    choose: () => Promise<boolean>,
    question?: Partial<AiQuestion>,
  ) {
    // Checked before the picker opens, so that the subject cannot change under a running reply.
    if (talk.isDisabled) return askToWait()
    if (!(await choose())) return
    // Comes before the question is written in, so that nothing it resets can touch that question.
    talk.startAnew()
    // Without a question this changes nothing, and the talk asks with what `startAnew` has left.
    Object.assign(talk.requestParam, question)
    await ask(talk)
  }

  const chooseFor = (talk: Talk, question?: Partial<AiQuestion>) =>
    chooseSubject(
      talk,
      talk.id === 'IMCustomer' ? subjects.openClientModal : subjects.openGoodsModal,
      question,
    )

  const changeImage = (talk: Talk, reply: AiChatMessage) =>
    chooseSubject(talk, () => subjects.openImageGalleryModal(reply))

  async function changeReply(talk: Talk, wish: string) {
    if (talk.isDisabled) return askToWait()
    if (isSubjectMissing(talk)) return chooseFor(talk)
    // The short label is sent as a full request, while `beautifyQuery` keeps the label. The guide
    // type is left alone, so the wish applies to the kind of text asked for before.
    const query = wish === ANOTHER_TEXT ? '帮我再重新生成新文案，风格需要有点变化' : wish
    Object.assign(talk.requestParam, { query, beautifyQuery: wish })
    await ask(talk)
  }

  async function clickTopTip({ link, openLinkType, iframeTitle, phoneUrl }: TopTip) {
    // A tip without a type opens in a frame.
    switch (openLinkType || 'iframe') {
      case 'iframe':
        return openLinkInIframe(iframeTitle || 'AI引流助手', link)
      case 'inApp':
        return openLink(link, true)
      case 'outApp':
        return openLink(link)
      case 'video':
        return openAiFullScreen({ videoLink: link, phoneUrl })
    }
  }

  /** Takes the client or the goods that the screen was opened with. Answers whether there are any. */
  function takeSubject({ id }: Talk): boolean {
    const { client, goods } = screen.params
    // Each of the two tabs reads its own parameter; anything that does not give an object counts
    // as no subject.
    const sent = parseJson(id === 'IMCustomer' ? client : goods)
    if (!isRecord(sent)) return false
    if (id === 'IMCustomer' && sent.clientId) {
      const { clientId, clientName } = sent
      checkedClientObj.value = { clientId: Number(clientId), clientName: String(clientName ?? '') }
      return true
    }
    if (id === 'IMSellPoint' && sent.goodsId) {
      const { goodsId, goodsName, goodsSn } = sent
      const chosen = { goodId: Number(goodsId), name: String(goodsName), goodsSn: String(goodsSn) }
      subjects.changeGoods(chosen)
      // Not awaited, so the tab opens without waiting for the picture.
      void subjects.showCover(chosen)
      return true
    }
    return false
  }

  async function onLoadChangePageTitle() {
    const { tabId: number = 0, inputContent } = screen.params
    // The parameter counts from 1: 4 gives `talks[3]`. The default 0 looks up index -1, finds
    // nothing, and so leads to the tab remembered on this device.
    const talk = talks[number - 1]
    if (!talk) return changePageTitle(talkOf(lastTab.value?.id))
    if (inputContent) {
      // It stays in the field when it cannot be asked.
      talk.inputContent = inputContent
      // Sent only if the field still holds it, so that words typed while the history loaded are
      // not sent unasked.
      return changePageTitle(talk, () => talk.inputContent === inputContent && inputQuery(talk))
    }
    // The subject is taken before the tab is shown, so it is in place when `getList` follows the
    // history.
    return changePageTitle(talk, takeSubject(talk) ? talk.getList : undefined)
  }

  /** What the assistant knows of the shop. Nothing of it holds a conversation up. */
  async function getToKnowShop() {
    // Each step reports its own failure, so that neither makes the `Promise.all` in `start`
    // reject.
    const isNewlyNamed = await addFirstCategory().catch(reportFailure)
    if (!isNewlyNamed) await industry.generateSuffix().catch(reportFailure)
  }

  async function start() {
    void getMyCounselorInfo({})
    await Promise.all([onLoadChangePageTitle(), getToKnowShop()])
    // Waits for both the first tab and the shop's profile, whichever takes longer.
    await industry.getUserIndustryConfig()
  }
  void start()
  screen.onStale('agentProfile', industry.generateSuffix)
  // Written once, on leaving, so it holds the tab that was open last.
  onScopeDispose(() => (lastTab.value = { id: tabId.value }))

  // Built at each tap, so the adviser's entry appears as soon as `getMyCounselorInfo` has brought
  // a name.
  const openMenu = (tap: Event) =>
    showMenu(tap, [
      { text: '行业设置', run: industry.showIndustryConfigModal },
      { text: '店铺资料', run: () => go('eventmenu.aiAssistantSetting') },
      ...(myCounselorInfo.value.counselorName
        ? [{ text: '专属顾问', run: () => go('eventmenu.exclusiveConsultant') }]
        : []),
    ])

  return {
    talks,
    tabId,
    selected,
    checkedClientObj,
    checkedGoodsObj,
    checkedImage,
    aiAssistantNameSuffix: industry.aiAssistantNameSuffix,
    profileNames: industry.profileNames,
    changePageTitle,
    clickTips,
    inputQuery,
    chooseFor,
    changeImage,
    changeReply,
    clickTopTip,
    openMenu,
    ANOTHER_TEXT,
  }
}

/**
 * Derived from the returned object, so a member added there needs no second declaration.
 */
export type AiAssistant = ReturnType<typeof useAiAssistant>
