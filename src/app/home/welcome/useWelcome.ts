import { onScopeDispose, shallowReactive, watch } from 'vue'
import { getInventoryAppLink } from '@/features/settings/offers'
import { companyKey } from '@/foundation/core/accountStore'
import { AppContext } from '@/foundation/core/appContext'
import { saveOrUpdateUserConfig, userConfigText } from '@/foundation/core/commonDataInterface'
import { unlessFailed } from '@/foundation/core/http'
import { localStore } from '@/foundation/core/keyValueStore'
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
import type { Instruction } from '../types'
import { firstLoginFunc } from './firstLogin'

const openGuide = defineWindow(() => import('./NewcomerGuide.vue'))
const openCompanyInformation = defineWindow(() => import('./CompanyInformationWindow.vue'))

const INDUSTRY_OWED = 'isFromRegisterAndShow'
const REMIND_AFTER_MS = 2000

const goToIndustry = (comName: string) =>
  go('eventmenu.industryInformation', { isFromRegister: true, comName })

/** Until she has saved her industry, every start leads a new owner back to it. */
async function askNewOwnerForIndustry() {
  const comName = AppContext.mainCompany?.comName ?? ''
  const saved = await unlessFailed(
    saveOrUpdateUserConfig(INDUSTRY_OWED, comName, { ignoreError: true }),
  )
  if (saved) await goToIndustry(comName)
  else toastShow('服务器开了个小差！')
}

async function remindOfIndustry() {
  const comName = userConfigText(INDUSTRY_OWED)
  if (comName !== undefined && comName !== 'false') await goToIndustry(comName)
}

function showGuide(instruction: Instruction) {
  rearmGuide('instruction')
  return showGuideOnce('instruction', () => openGuide({ instruction }))
}

/** A company that is still called by its owner's number has not told its name yet. */
async function showOtherInformationModal() {
  const isUnnamed = /^\d*$/.test(AppContext.mainCompany?.comName ?? '')
  const offeredKey = companyKey('isNotShowOtherInformationModal')
  if (!isUnnamed || (localStore.get(offeredKey) && !localStore.get('isDownloadApp'))) return
  if (!(await unlessFailed(getIsCompanyRegistrant()))) return
  localStore.set(offeredKey, 'true')
  await openCompanyInformation()
}

async function offerInventoryApp() {
  if (!localStore.get('registerInfoForJXC') || !AppContext.industryAttributeType) return
  localStore.remove('registerInfoForJXC')
  const link = await unlessFailed(getInventoryAppLink())
  const offer = 'Tavrel进销存为您的行业准备了更多功能，是否前往下载？'
  if (link && (await showConfirm(offer, { buttons: ['取消', '前往下载'] }))) await openLink(link)
}

/**
 * What home has to ask or tell a newcomer. One thing comes after the other, and only while nothing
 * covers home: none of it interrupts an order.
 */
export function useWelcome(): void {
  const screen = useScreen<'eventmenu.main'>()
  const waiting = shallowReactive<(() => Promise<unknown>)[]>([])
  let isRunning = false

  async function runWaiting() {
    if (isRunning) return
    isRunning = true
    while (screen.isOnTop.value && waiting.length > 0)
      await waiting.shift()?.().catch(reportFailure)
    isRunning = false
  }

  if (screen.params.isFromRegister) waiting.push(askNewOwnerForIndustry)
  else {
    const timer = setTimeout(() => waiting.push(remindOfIndustry), REMIND_AFTER_MS)
    onScopeDispose(() => clearTimeout(timer))
  }
  waiting.push(showOtherInformationModal, offerInventoryApp)

  screen.onEnter(async () => {
    const instruction = await firstLoginFunc()
    if (instruction) waiting.push(() => showGuide(instruction))
  })
  watch([screen.isOnTop, () => waiting.length], runWaiting, { immediate: true })
}
