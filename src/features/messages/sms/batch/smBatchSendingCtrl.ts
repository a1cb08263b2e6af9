/*
 * Picks a template and a set of clients, then texts those clients batch by batch after a
 * confirmation. The chosen clients are the shared state: the picker fills them, and the sending
 * loop empties them on success or cuts them down to the unsent rest on failure. Sending runs
 * through `run`, which hands over the ticket that goes with each batch. The account is read again
 * on return to the screen and after each confirmed attempt, whether that worked or not.
 */
import { computed, ref, shallowRef } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { type SaveTicket, unlessFailed } from '@/foundation/core/http'
import { usableNumber } from '@/foundation/core/text/phoneNumbers'
import {
  defineWindow,
  messageOf,
  showAlert,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
} from '@/foundation/platform'
import { chooseOne } from '@/foundation/widgets'
import { pickSmsClients } from '@/features/clients/pickers/smsClients'
import type { SmsClient } from '@/features/clients/types'
import { templateText, withoutBlanks } from '../../rules/smsText'
import { batchPart, MOST_PER_BATCH, progressText } from '../../rules/smsBatches'
import { getOwnTemplates, getSmsAccountInfo, sendSmBatch } from '../api'
import type { OwnTemplate, SmsRecipient } from '../types'

const openApplication = defineWindow(() => import('./TemplateApplication.vue'))

/** One with blanks is for the screen that fills them. */
const isComplete = ({ templateContent }: OwnTemplate) =>
  withoutBlanks(templateContent) === templateContent

const toRecipient = ({ id, clientName, cellphone }: SmsClient): SmsRecipient => ({
  clientId: id,
  targetCellphone: usableNumber(cellphone) ?? '',
  targetName: clientName,
})

/**
 * Checked before `toRecipient` runs, so the empty fallback number there is not what a sent batch
 * carries.
 */
const mayGet = ({ id, cellphone }: SmsClient) => id > 0 && !!usableNumber(cellphone)

export function useBatchSending() {
  const selectedTemplate = shallowRef<OwnTemplate>()
  const selectedClients = shallowRef<readonly SmsClient[]>([])
  const sendMessage = ref('')
  // Handed to `useSave` through a getter, so that it yields the batch of the moment and not the
  // value at setup.
  let part: string | undefined
  const { saving: sending, run } = useSave({ part: () => part })
  const account = useLoad(async () => {
    // It is only shown beside what is sent.
    const info = await unlessFailed(getSmsAccountInfo())
    // An empty sign name falls through as well as a missing one: first the company's name, then an
    // empty text.
    const signName = info?.signName || AppContext.mainCompany?.comName || ''
    return { remainTimes: info?.remainTimes, signName }
  })
  // The user may have bought messages.
  useScreen().onReturn(account.reload)

  async function applyTemplate() {
    await openApplication()
  }

  async function chooseTemplate() {
    const chosen = await chooseOne({
      title: '短信模板',
      // Loaded when the chooser asks for it, and cut down to templates that can go out without any
      // filling in.
      items: async () => (await getOwnTemplates()).filter(isComplete),
      key: ({ templateId }) => templateId,
      text: ({ name }) => name,
      note: ({ templateContent }) => templateText(templateContent),
      selected: selectedTemplate.value?.templateId,
      emptyText: '还没有短信模板，请先申请',
    })
    if (chosen) selectedTemplate.value = chosen
  }

  async function chooseClients() {
    const clients = await pickSmsClients({ ticked: selectedClients.value })
    if (clients) selectedClients.value = clients
  }

  /**
   * Sends batch after batch. When one fails, those who have not got the message yet stay chosen, so
   * that the next tap goes on with them.
   */
  async function sendSmBatches(templateId: number, clients: SmsClient[], ticket: SaveTicket) {
    let closingMessage = ''
    for (let sent = 0; sent < clients.length; sent += MOST_PER_BATCH) {
      sendMessage.value = progressText(sent, clients.length)
      // Set before the request, as the getter given to `useSave` reads this variable while the
      // batch is on its way.
      part = batchPart(sent, clients.length)
      const batch = clients.slice(sent, sent + MOST_PER_BATCH).map(toRecipient)
      try {
        closingMessage = await sendSmBatch(templateId, batch, ticket)
      } catch (error) {
        // `sent` grows only after a batch succeeds, so the slice starts with the failed batch.
        // With batches of 100 and 250 clients, a failure of the third leaves `sent` at 200 and the
        // last 50 chosen.
        selectedClients.value = clients.slice(sent)
        // With nothing sent the plain error goes out through `run`. Later failures are told here
        // instead, because the user must learn how many messages have already gone.
        if (sent === 0) throw error
        const rest = clients.length - sent
        return showAlert(`${messageOf(error)}。已发送 ${sent} 位客户，还有 ${rest} 位未发送`)
      }
    }
    // Reached only when no batch failed. Clearing the choice keeps another tap from texting the
    // same clients twice.
    selectedClients.value = []
    await showAlert(
      clients.length > MOST_PER_BATCH
        ? '短信已经发送！详细发送情况请到发送记录查看！'
        : closingMessage || '短信已经发送！',
    )
  }

  const smBatchSending = () =>
    run(async (ticket) => {
      const template = selectedTemplate.value
      if (!template) return toastShow('请选择发送的短信模板')
      // Clients who cannot get a message are dropped before the question, so the loop and its
      // progress count only those who are sent to.
      const clients = selectedClients.value.filter(mayGet)
      if (clients.length === 0) return toastShow('请选择客户')
      const question = '对已选择的客户发送短信，扣除相应的短信条数'
      const options = { title: '确认群发短信', buttons: ['取消', '确认'] } as const
      if (!(await showConfirm(question, options))) return
      try {
        await sendSmBatches(template.templateId, clients, ticket)
      } finally {
        // Runs after success and failure alike: the progress text must not linger, and batches
        // before a failure may have used up messages. The reload is not awaited, so it does not
        // hold up the end of the save.
        sendMessage.value = ''
        void account.reload()
      }
    })

  return {
    account,
    selectedTemplate,
    chooseTemplate,
    clientsText: computed(
      () => selectedClients.value.length > 0 && `已选 ${selectedClients.value.length} 位`,
    ),
    chooseClients,
    applyTemplate,
    sending,
    sendMessage,
    smBatchSending,
  }
}
