/*
 * Decides whether the suggestion is due, asks the user and saves the new share settings. The local
 * conditions come first, so the cloud is asked for the audit status only when they all hold, and
 * the dialog opens only after that answer. Only a successful save answers true.
 */
import { saveBusinessConfig } from '@/foundation/core/commonDataInterface'
import { ConfigDevice } from '@/foundation/core/commonDataInterface/userConfig'
import { diraServices, type Envelope, StatusCode, unlessFailed } from '@/foundation/core/http'
import { tip } from '@/foundation/core/remembered'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { showConfirm, toastShow, whileHere, withSpinner } from '@/foundation/platform'
import { setting } from '@/domain/company/settings'
import { getBrdMiniProgramState } from '@/foundation/services/sharing/miniPrograms'

const SUGGESTION =
  '已开通专属品牌小程序及核销，为了更好的进行欠款单据核销，建议将分享销售单的类型设置为“专属品牌小程序”。'

const isSuggestionDue = tip('isShareOrderConfirm_', { for: 'company', closed: '1' })

async function isOwnMiniProgramAudited(): Promise<boolean> {
  const reply = await unlessFailed(
    diraServices.post<Envelope<{ auditStatus?: unknown } | null>>(
      '/wxa/deposit/getWxaStatus.ac',
      {},
      { ignoreError: true },
    ),
  )
  // No reply, another status code and an empty audit status all count as not audited; the
  // suggestion then stays due.
  return reply?.statusCode === StatusCode.success && !!reply.object?.auditStatus
}

/**
 * Suggests once for each company on this phone that orders be shared through the company's own mini
 * program. Answers whether the user's settings were changed.
 */
export async function shareOrderConfirm(): Promise<boolean> {
  const { orderShareType, wxaType } = ServerConfig.businessConfigValue
  const isSuggested =
    isSuggestionDue.value &&
    setting('receiptWholesaleAvailable') &&
    orderShareType !== 'shareTavrel' &&
    wxaType !== 'deposit'
  if (!isSuggested || !(await whileHere(isOwnMiniProgramAudited()))) return false

  // Closed before the dialog opens, so neither a refusal nor a failed save brings the suggestion
  // back.
  isSuggestionDue.value = false
  if (!(await showConfirm(SUGGESTION, { title: '', buttons: ['取消', '确认更改'] }))) return false
  // The release state only picks the ticket's type; wxaType becomes 'deposit' either way.
  const isReleased = await withSpinner(getBrdMiniProgramState())
  try {
    await withSpinner(
      saveBusinessConfig(
        { shareElectronicTicket: isReleased ? 'deposit' : 'common', wxaType: 'deposit' },
        { device: ConfigDevice.shared, ignoreError: true },
      ),
    )
    return true
  } catch {
    toastShow('更新配置失败！')
    return false
  }
}
