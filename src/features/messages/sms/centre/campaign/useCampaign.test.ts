/*
 * Checks that the question about the cost and the list that is sent agree: a client with a masked
 * number is neither counted nor texted. The real recipients and send time run together with the
 * campaign, while the confirmation and the requests are mocked.
 */
import { effectScope } from 'vue'
import { expect, it, vi } from 'vitest'
import { showConfirm } from '@/foundation/platform'
import { batchSendSms } from '../../campaignApi'
import { useRecipients } from '../recipients/useRecipients'
import type { SmsCentre } from '../smsCentreCtrl'
import { type CampaignProps, useCampaign } from './useCampaign'
import { useSendTime } from './useSendTime'

// The rest of the platform stays real. Only the question is replaced, and it is answered with yes.
vi.mock('@/foundation/platform', async (load) => ({
  ...(await load<object>()),
  showConfirm: vi.fn(async () => true),
}))
vi.mock('../../api', () => ({
  getUserCategory: async () => ({ usingTemplate: { templateId: 5, templateContent: '到货' } }),
}))
// Without a factory each function of the module becomes a mock that returns undefined, which is
// enough for `send` to go on.
vi.mock('../../campaignApi')

it('a message goes to those only whom the user was asked about', async () => {
  await effectScope().run(async () => {
    const recipients = useRecipients({})
    // No `remainTimes` here, so the balance counts as unlimited and the top-up question is not
    // asked.
    const account = { data: { value: {} }, reload: vi.fn() } as unknown
    const centre = { account, recipients, sendTime: useSendTime() } as SmsCentre
    const props = { centre, category: { id: 1 }, module: { id: 4 }, smsCategory: 'promotion' }
    const campaign = useCampaign(props as CampaignProps)
    const [clientName, targetCellphone] = ['王', '13800000001']
    recipients.choose([
      { id: 1, clientName, cellphone: targetCellphone },
      { id: 2, clientName: '李', cellphone: '139****0006' },
    ])
    // Until the settings are there, `send` would stop at the missing template.
    await vi.waitFor(() => expect(campaign.settings.data.value).toBeDefined())
    await campaign.send()
    expect(vi.mocked(showConfirm).mock.lastCall?.[0]).toContain('将给 1 位客户发送短信')
    expect(vi.mocked(batchSendSms).mock.lastCall?.[0].clientList).toMatchObject([
      { clientId: 1, targetCellphone },
    ])
  })
})
