/*
 * Works out the warnings that an order screen shows when its client will not get an automatic
 * message, each with a remedy to run. The settings are read at once and again when 'smartSms' goes
 * stale, and the balance on entering the screen. The tips are computed from the shared settings,
 * the balance and the props, so they follow when one of these changes.
 */
import { computed, ref } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { checkRight, go, useScreen } from '@/foundation/platform'
import { offerSmsPackages } from '@/features/marketing/smsPackages'
import type { OrderSmsTipProps } from '@/features/sales/smsTip'
import { smsTips, type SmsTip } from '../../rules/smsTip'
import { getRemainTimes } from '../api'
import type { SmsCentreParams } from '../additions'
import { getSmartSmsIsOpenForWholesale, smartBdConfigs, smartSmsConfigs } from '../smartSms'

/** With this template the daily report costs nothing. */
const FREE_TEMPLATE = 518
const ORDER_NOTICES = 2
const RETURN_NOTICE = 19
const DAILY_REPORT = 35

const TEXTS: Record<SmsTip, { text: string; remedy: string }> = {
  noPhone: { text: '客户没有手机号，收不到短信', remedy: '完善手机号' },
  noBalance: { text: '短信余额不足，客户收不到短信', remedy: '去充值' },
  outOfRange: { text: '客户不在短信发送范围内', remedy: '去设置' },
}

export function useOrderSmsTip(props: OrderSmsTipProps) {
  const screen = useScreen()
  const isBdFreeTemplate = ref(false)
  const remainTimes = ref<number>()

  async function refreshIsOpenSmartSms() {
    const settings = await getSmartSmsIsOpenForWholesale()
    // Missing settings or no template in use compare as undefined with 518, so the report then
    // counts as not free.
    isBdFreeTemplate.value = settings?.usingTemplate?.templateId === FREE_TEMPLATE
  }

  /** The user may have bought messages meanwhile. */
  async function readBalance() {
    // Without this right the balance is not asked for and stays undefined. When a later reading
    // fails, the number read before is kept.
    if (!getUserAccResource('smConfigView')) return
    remainTimes.value = (await unlessFailed(getRemainTimes())) ?? remainTimes.value
  }

  void refreshIsOpenSmartSms()
  screen.onStale('smartSms', refreshIsOpenSmartSms)
  screen.onEnter(readBalance)

  function openSettings(categoryId?: number) {
    const toast = '权限不足，请联系贵公司负责人进行授权！'
    const params: SmsCentreParams = { smsModalId: ORDER_NOTICES, categoryId }
    // The screen opens only if checkRight agrees.
    return checkRight('smConfigView', { toast }) && go('eventmenu.smsSetting', params)
  }

  // Gives a list of one tip or of none, so that the results can be spread into one another.
  const entry = (name: string, tip: SmsTip | undefined, categoryId?: number) => {
    if (!tip) return []
    const remedies = {
      noPhone: props.completePhone,
      noBalance: offerSmsPackages,
      outOfRange: () => openSettings(categoryId),
    }
    return [{ name, tip, ...TEXTS[tip], run: remedies[tip] }]
  }

  /** One for each message that will not arrive, or a common one where the reason is her number. */
  const tips = computed(() => {
    // A return is passed a closed report, because the daily report covers purchases alone.
    const { smart, report } = smsTips({
      client: { id: props.client.val, name: props.client.text },
      record: props.record,
      smart: smartSmsConfigs[props.kind],
      report: {
        ...(props.kind === 'sale' ? smartBdConfigs.sale : { isOpen: false, sendCondition: {} }),
        isFree: isBdFreeTemplate.value,
      },
      remainTimes: remainTimes.value,
    })
    // The category decides where the settings open: none for a sale, 19 for a return, 35 for the
    // report.
    const ofOrder = entry('', smart, props.kind === 'sale' ? undefined : RETURN_NOTICE)
    return smart === 'noPhone'
      ? ofOrder
      : [...ofOrder, ...entry('采购日报：', report, DAILY_REPORT)]
  })

  return { tips, isShown: () => screen.isShown.value, refreshIsOpenSmartSms }
}
