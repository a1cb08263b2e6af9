import { onScopeDispose, type Ref, shallowReactive, watch } from 'vue'
import { getInventoryAppLink } from '@/features/settings/offers'
import { AppContext } from '@/foundation/core/appContext'
import { saveOrUpdateUserConfig, userConfigText } from '@/foundation/core/commonDataInterface'
import { unlessFailed } from '@/foundation/core/http'
import { remembered, tip } from '@/foundation/core/remembered'
import { maker } from '@/foundation/core/maker'
import {
  defineWindow,
  go,
  reportFailure,
  showConfirm,
  toastShow,
  useScreen,
} from '@/foundation/platform'
import { openLink } from '@/foundation/services/links/links'
import { getIsCompanyRegistrant } from '@/foundation/session/api'
import { rearmGuide, showGuideOnce } from '@/foundation/widgets'
import { getMainInstructionData } from '../api'
import { firstLoginFunc, isGuideOwed } from './firstLogin'

const openGuide = defineWindow(() => import('./NewcomerGuide.vue'))
const openCompanyInformation = defineWindow(() => import('./CompanyInformationWindow.vue'))

const INDUSTRY_OWED = 'isFromRegisterAndShow'
const REMIND_AFTER_MS = 2000

/** What has to ask the back end first answers with what it then shows: that waits for home again. */
type Step = () => Promise<Step | void>

async function goToIndustry(comName: string) {
  await go('eventmenu.industryInformation', { isFromRegister: true, comName })
}

/** Until she has saved her industry, every start leads a new owner back to it. */
async function askNewOwnerForIndustry(): Promise<Step | void> {
  const comName = AppContext.mainCompany?.comName ?? ''
  const saved = await unlessFailed(
    saveOrUpdateUserConfig(INDUSTRY_OWED, comName, { ignoreError: true }),
  )
  if (saved) return () => goToIndustry(comName)
  toastShow('服务器开了个小差！')
}

async function remindOfIndustry(): Promise<Step | void> {
  const comName = userConfigText(INDUSTRY_OWED)
  if (comName === undefined || comName === 'false') return
  await goToIndustry(comName)
  return () => showOtherInformationModal(true)
}

async function showOwedGuide(): Promise<Step | void> {
  if (!isGuideOwed.value) return
  const instruction = (await unlessFailed(getMainInstructionData())) || maker.userGroup
  return async () => {
    rearmGuide('instruction')
    await showGuideOnce('instruction', () => openGuide({ instruction }))
    isGuideOwed.value = undefined
  }
}

const isInformationDue = tip('isNotShowOtherInformationModal', { for: 'company', closed: 'true' })
/** While it holds anything, the information is asked for again. */
const isDownloadApp = remembered('isDownloadApp', { for: 'device' })

/**
 * Registration asks for no name, so a new company has the one that the cloud has made up. Later it is
 * known to have none of its own by being called by its owner's number.
 */
async function showOtherInformationModal(isNew: boolean): Promise<Step | void> {
  const isUnnamed = isNew || /^\d*$/.test(AppContext.mainCompany?.comName ?? '')
  if (!isUnnamed || (!isInformationDue.value && !isDownloadApp.value)) return
  if (!(await unlessFailed(getIsCompanyRegistrant()))) return
  return async () => {
    isInformationDue.value = false
    await openCompanyInformation()
  }
}

const registerInfoForJXC = remembered('registerInfoForJXC', { for: 'device' })

async function offerInventoryApp(): Promise<Step | void> {
  if (!registerInfoForJXC.value || !AppContext.industryAttributeType) return
  registerInfoForJXC.value = undefined
  const link = await unlessFailed(getInventoryAppLink())
  if (!link) return
  const offer = 'Tavrel进销存为您的行业准备了更多功能，是否前往下载？'
  return async () => {
    if (await showConfirm(offer, { buttons: ['取消', '前往下载'] })) await openLink(link)
  }
}

/**
 * What home has to ask or tell a newcomer. One thing comes after the other, and only while nothing
 * covers home: none of it interrupts an order. `isBusy` is also held by what else lays itself over home.
 */
export function useWelcome(isBusy: Ref<boolean>): void {
  const screen = useScreen<'eventmenu.main'>()
  const waiting = shallowReactive<Step[]>([])

  async function runWaiting() {
    if (isBusy.value || !screen.isOnTop.value || waiting.length === 0) return
    isBusy.value = true
    while (screen.isOnTop.value && waiting.length > 0) {
      const next = await waiting.shift()?.().catch(reportFailure)
      if (next) waiting.unshift(next)
    }
    isBusy.value = false
  }

  const isNew = !!screen.params.isFromRegister
  if (isNew) waiting.push(askNewOwnerForIndustry)
  else {
    const timer = setTimeout(() => waiting.push(remindOfIndustry), REMIND_AFTER_MS)
    onScopeDispose(() => clearTimeout(timer))
  }
  waiting.push(() => showOtherInformationModal(isNew), offerInventoryApp)

  screen.onEnter(() => {
    const asked = firstLoginFunc()
    // It has its place at once: however slow the answer, the reminder comes after it.
    waiting.push(() => asked.then(showOwedGuide))
  })
  watch([screen.isOnTop, isBusy, () => waiting.length], runWaiting, { immediate: true })
}
