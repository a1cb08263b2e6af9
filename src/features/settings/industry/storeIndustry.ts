import { AppContext } from '@/foundation/core/appContext'
import { saveOrUpdateUserConfig } from '@/foundation/core/commonDataInterface'
import { localStore } from '@/foundation/core/keyValueStore'
import { toastShow } from '@/foundation/platform'
import { loadCertificate } from '@/foundation/session/industry/industryConfig'
import { saveOrUpdateIndustryInfo } from './api'
import type { IndustryChoice } from '../rules/industryChoice'

async function clearRedBadge() {
  try {
    await saveOrUpdateUserConfig('isShowIndustryRedBadge', 1, { ignoreError: true })
    AppContext.isShowIndustryRedBadge = false
  } catch {
    toastShow('服务器开了个小差！')
  }
}

/** Writes the choice into the company's certificate, tells the user, and answers whether it did. */
export async function storeIndustry(choice: IndustryChoice): Promise<boolean> {
  const reply = await saveOrUpdateIndustryInfo(choice).catch(() => undefined)
  if (reply?.statusCode !== 1) {
    toastShow(reply ? '保存失败' : '保存行业数据失败')
    return false
  }
  toastShow('已保存, 我们会更加努力完善您的行业相关功能')
  localStore.set(
    `industryAttributeId${AppContext.mainUserInfo?.id}`,
    String(choice.industryAttributeId),
  )
  AppContext.industryAttributeType = choice.industryAttributeId
  AppContext.industryId = choice.industryId
  void clearRedBadge()
  // For the industry's name, which only the cloud spells out.
  await loadCertificate().catch(() => undefined)
  return true
}
