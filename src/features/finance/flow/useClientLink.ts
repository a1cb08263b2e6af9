/*
 * Links a payment to a client after the fact. A caller starts either from a record it holds or
 * from an order number, and both ways end in the same steps: explain once, pick a client, save,
 * then offer to show the flow through the callback it passed in.
 */
import { pickClient } from '@/features/clients/pickers/clients'
import { RequestError } from '@/foundation/core/http'
import { tip } from '@/foundation/core/remembered'
import {
  showAlert,
  showConfirm,
  toastShow,
  useSave,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { showActions } from '@/foundation/widgets'
import { associateClient, getRecordsOfNumber } from '../flowApi'
import type { FinanceRecord } from '../types'

const isLinkNew = tip('isAssociatedClient', { for: 'device', closed: 'true' })

async function explainOnce() {
  if (!isLinkNew.value) return
  // Cleared before the alert is awaited, so a second call in the meantime does not explain again.
  isLinkNew.value = false
  await showAlert('您可以将该笔二维码收款金额关联到对应的客户，从而实现客户对账', {
    title: '关联客户',
    button: '知道了',
  })
}

type ShowFlow = (trade: FinanceRecord, client: { val: number; text: string }) => void

/** Whoever pays by the shop's QR code leaves no name. This books her payment to her afterwards. */
export function useClientLink(showFlow: ShowFlow) {
  const { run } = useSave()

  async function link(trade: FinanceRecord) {
    await explainOnce()
    // The client linked so far is preselected, so the same steps serve to change a link.
    const client = await pickClient({ selectedId: trade.clientId ?? undefined })
    if (!client) return
    const isLinked = await run(async (ticket) => {
      try {
        await withSpinner(associateClient(trade, client.val, ticket))
        return true
      } catch (error) {
        // A refusal is explained here with its own message. Other errors are thrown on to run.
        if (!(error instanceof RequestError) || error.kind !== 'refused') throw error
        return showAlert(error.message)
      }
    })
    if (!isLinked) return
    const buttons = ['关闭', '查看流水'] as const
    if (await showConfirm(`成功关联客户 【${client.text}】`, { buttons })) showFlow(trade, client)
  }

  return {
    offerFor: (trade: FinanceRecord) =>
      showActions([
        {
          text: trade.clientId && trade.tradeOppsiteName ? '修改客户' : '关联客户',
          run: () => link(trade),
        },
      ]),
    async linkOrder(orderSn: string) {
      // Several records may share the number; the first one is linked. An empty result ends in a
      // toast.
      const [trade] = await whileHere(getRecordsOfNumber(orderSn))
      await (trade ? link(trade) : toastShow('没有找到这笔收款'))
    },
  }
}
