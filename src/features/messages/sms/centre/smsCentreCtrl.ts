import { reactive, ref, type Ref, shallowRef, watch } from 'vue'
import { unlessFailed } from '@/foundation/core/http'
import { isOn } from '@/foundation/core/numbers/flags'
import { useLoad, useScreen } from '@/foundation/platform'
import { useUnsavedGuard } from '@/foundation/widgets'
import { getOpenStatusOfCategory, getSmsAccountInfo, getVariateList } from '../api'
import type { SmsAccount, SmsModule, UserCategory } from '../types'
import type { KeptSearch } from '../records/sendRecordsCtrl'
import { useSendTime } from './campaign/useSendTime'
import { useRecipients } from './recipients/useRecipients'

/** When and where the company is warned of a low balance, as it is being changed. */
function useWarning(account: Readonly<Ref<SmsAccount | undefined>>) {
  const edited = reactive({ alertRemainTimes: '', emergencyMobile: '' })
  const { markSaved } = useUnsavedGuard(() => edited)
  // What was typed outlasts a fresh balance.
  watch(
    [() => account.value?.alertRemainTimes, () => account.value?.emergencyMobile],
    ([alertRemainTimes, emergencyMobile]) => {
      edited.alertRemainTimes = String(alertRemainTimes ?? '')
      edited.emergencyMobile = emergencyMobile ?? ''
      markSaved()
    },
  )
  return { edited, markSaved }
}

export type SmsTab = 'smsCb' | 'activityMt' | 'smartSd' | 'templatesMg'

export const SMS_TABS: { value: SmsTab; text: string }[] = [
  { value: 'smsCb', text: '短信账户' },
  { value: 'activityMt', text: '活动营销' },
  { value: 'smartSd', text: '智能发送' },
  { value: 'templatesMg', text: '模板管理' },
]

/** What the service offers, with what the company has switched on of it. */
async function loadCatalogue() {
  const [document, categories = []] = await Promise.all([
    getVariateList(),
    unlessFailed(getOpenStatusOfCategory()),
  ])
  return { document, categories }
}

export function useSmsCentre() {
  const screen = useScreen<'eventmenu.smsSetting'>()
  const { params } = screen
  const startsCampaign = !!params.flashSaleObj || !!params.isFromClientMasketingCenter
  const startsSmartSends = !!params.smsModalId || !!params.categoryId
  const currentTab = ref<SmsTab>(
    startsCampaign ? 'activityMt' : startsSmartSends ? 'smartSd' : 'smsCb',
  )

  const account = useLoad(getSmsAccountInfo)
  // The user may have bought messages, or sent some.
  screen.onReturn(account.reload)
  const catalogue = useLoad(loadCatalogue)
  /** The company's switches as they have been changed here. */
  const categories = shallowRef<UserCategory[]>([])

  /** Whether the company sends this by itself. The last of several rows counts. */
  function isOpenSend(categoryId: number, { id: moduleId }: SmsModule): boolean {
    const rows = [...(catalogue.data.value?.categories ?? []), ...categories.value]
    const own = rows.filter((row) => row.categoryId === categoryId && row.moduleId === moduleId)
    return isOn(own[own.length - 1]?.isOpen) ?? false
  }

  return {
    params,
    startsCampaign,
    currentTab,
    account,
    /** What was typed there stays while the user looks at another tab. */
    warning: useWarning(account.data),
    catalogue,
    isOpenSend,
    markSwitched: (category: UserCategory) => {
      categories.value = [...categories.value, category]
    },
    recipients: useRecipients(params),
    /** When a campaign goes out. It stays while the user compares what there is to send. */
    sendTime: useSendTime(),
    keptSearch: reactive<KeptSearch>({ tempName: '' }),
  }
}

export type SmsCentre = ReturnType<typeof useSmsCentre>
