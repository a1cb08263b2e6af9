/*
 * Drives one category's campaign from choosing recipients to sending. Recipients, send time and
 * account belong to the centre and are shared with it; the template in use comes from the settings
 * loaded here. `send` checks template, recipients and time in turn, asks about the cost, and only
 * then posts the campaign. After a success it clears the recipients, unless they came as a group,
 * and reads the balance again.
 */
import { usableNumber } from '@/foundation/core/text/phoneNumbers'
import { computed } from 'vue'
import { offerSmsPackages } from '@/features/marketing/smsPackages'
import {
  defineWindow,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  withSpinner,
} from '@/foundation/platform'
import { contentOf, messageCount } from '../../../rules/smsText'
import { getUserCategory } from '../../api'
import { batchSendSms, getClientsOfItems } from '../../campaignApi'
import type { SmsCategory, SmsDocument, SmsModule, SmsTemplate } from '../../types'
import { chooseClientItems } from '../../../chooseClientItems'
import type { SmsCentre } from '../smsCentreCtrl'
import { isSupported } from '../recipients/useRecipients'

const openRecipientPicker = defineWindow(() => import('../recipients/RecipientPicker.vue'))

export interface CampaignProps {
  centre: SmsCentre
  document: SmsDocument
  module: SmsModule
  category: SmsCategory
  /** The code of the category, which each recipient carries. */
  smsCategory: string
}

export function useCampaign(props: CampaignProps) {
  const { account, recipients, sendTime } = props.centre
  const { onClientList, clientItems, unsupported } = recipients
  // Read once at setup, like the parts of the centre above, so another category or module needs a
  // new call of `useCampaign`.
  const ids = { categoryId: props.category.id, moduleId: props.module.id }
  const settings = useLoad(() => getUserCategory(ids))
  const { saving, run } = useSave()

  async function chooseClients() {
    const clients = await openRecipientPicker({ chosen: onClientList.value })
    // Passing no categories empties `clientItems`, since a list ticked by hand no longer stands
    // for whole categories.
    if (clients) recipients.choose(clients)
  }

  async function choiceClientItem() {
    const chosenIds = await chooseClientItems(clientItems.value)
    // Cancelling gives no list and changes nothing. An empty list is a real answer and clears the
    // recipients without a request.
    if (!chosenIds) return
    if (chosenIds.length === 0) return recipients.choose([])
    recipients.choose(await withSpinner(getClientsOfItems(chosenIds)), chosenIds)
    toastShow('选择成功', { duration: 'short' })
  }

  /** Asks first, as it costs money. A balance that does not reach leads to the top-up. */
  async function mayCost(template: SmsTemplate): Promise<boolean> {
    // Must count the same clients that `send` keeps with `isSupported`. With 5 chosen, 1 of them
    // unsupported, and a text that takes 2 messages, the cost is 4 × 2 = 8.
    const clientCount = onClientList.value.length - unsupported.value.length
    const cost = clientCount * messageCount(contentOf(template.templateContent))
    // Where it could not be read, the service judges.
    const remaining = account.data.value?.remainTimes ?? Infinity
    // A balance equal to the cost is enough. An unread balance is Infinity, so that case ends up
    // here too.
    if (cost <= remaining) {
      return showConfirm(`将给 ${clientCount} 位客户发送短信，共扣除 ${cost} 条`, {
        buttons: ['取消', '发送'],
      })
    }
    const question = `本次需要 ${cost} 条短信，余额只有 ${remaining} 条`
    // The answer stays false even after a visit to the top-up, so the user has to tap send again
    // and is then asked about the cost anew.
    if (await showConfirm(question, { buttons: ['取消', '去充值'] })) await offerSmsPackages()
    return false
  }

  const send = () =>
    run(async (ticket) => {
      const template = settings.data.value?.usingTemplate
      if (!template?.templateId) return toastShow('请先选择短信模板')
      // One supported client is enough to go on; the unsupported ones are filtered out below.
      if (!onClientList.value.some(isSupported)) return toastShow('请选择客户')
      // The time is checked first, so nobody is asked to pay for a send whose planned time has
      // passed.
      if (!sendTime.isSound() || !(await mayCost(template))) return
      const { templateId } = template
      await batchSendSms(
        {
          ...ids,
          templateId,
          clientItems: clientItems.value,
          timingSendTime: sendTime.planned(),
          // Nobody was asked about the cost of a message that cannot arrive.
          clientList: onClientList.value
            .filter(isSupported)
            .map(({ id, clientName, cellphone }) => ({
              clientId: id,
              targetCellphone: usableNumber(cellphone) ?? '',
              targetName: clientName,
              smsCategory: props.smsCategory,
              templateId,
            })),
        },
        ticket,
      )
      toastShow('发送成功')
      // Comes after the awaited request, so a failed send keeps the recipients for another try.
      recipients.clearUnlessGroup()
      await account.reload()
    })

  return {
    settings,
    // Puts a picked template into the loaded settings, where `send` looks for it. The category is
    // carried over, or is null where nothing was loaded.
    take: (usingTemplate: SmsTemplate) => {
      settings.data.value = { category: settings.data.value?.category ?? null, usingTemplate }
    },
    chosenText: computed(() =>
      onClientList.value.length > 0 ? `已选 ${onClientList.value.length} 位` : undefined,
    ),
    hint: computed(() =>
      unsupported.value.length > 0
        ? `其中 ${unsupported.value.length} 位手机号码不支持，收不到短信`
        : undefined,
    ),
    itemsText: computed(() =>
      clientItems.value.length > 0 ? `已选 ${clientItems.value.length} 个分类` : undefined,
    ),
    chooseClients,
    choiceClientItem,
    sendTime,
    saving,
    send,
  }
}
