import { AppContext } from '@/foundation/core/appContext'
import { saveOrUpdateUserConfig, userConfigText } from '@/foundation/core/commonDataInterface'
import { remembered } from '@/foundation/core/remembered'
import { toastShow } from '@/foundation/platform'
import { loadCertificate } from '@/foundation/session/industry/industryConfig'
import { saveOrUpdateIndustryInfo } from './api'
import type { IndustryChoice } from '../rules/industryChoice'

async function saveMark(configKey: string, value: unknown): Promise<boolean> {
  try {
    await saveOrUpdateUserConfig(configKey, value, { ignoreError: true })
    return true
  } catch {
    toastShow('服务器开了个小差！')
    return false
  }
}

async function clearRedBadge() {
  if (await saveMark('isShowIndustryRedBadge', 1)) AppContext.isShowIndustryRedBadge = false
}

/** Until this is stored, home sends a new owner back to the choice of her industry. */
export const endRegistration = () => saveMark('isFromRegisterAndShow', 'false')

const lastIndustry = remembered('industryAttributeId', { for: 'user' })

/** Writes the choice into the company's certificate, tells the user, and answers whether it did. */
export async function storeIndustry(choice: IndustryChoice): Promise<boolean> {
  const reply = await saveOrUpdateIndustryInfo(choice).catch(() => undefined)
  if (reply?.statusCode !== 1) {
    toastShow(reply ? '保存失败' : '保存行业数据失败')
    return false
  }
  toastShow('已保存, 我们会更加努力完善您的行业相关功能')
  lastIndustry.value = String(choice.industryAttributeId)
  AppContext.industryAttributeType = choice.industryAttributeId
  AppContext.industryId = choice.industryId
  void clearRedBadge()
  if (userConfigText('isFromRegisterAndShow') !== undefined) {
    void saveMark('isShowTradePriceById', reply.object?.industryAttributeId ?? 1)
  }
  // For the industry's name, which only the cloud spells out.
  await loadCertificate().catch(() => undefined)
  return true
}
