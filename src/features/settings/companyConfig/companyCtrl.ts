/*
 * Edits the company's own data and shows the industry from its certificate. The form works on one
 * copy of the loaded company and keeps a second one untouched, so that a save can join its edits
 * with what is stored by then. The certificate is loaded on entering the screen and is no part of
 * the save.
 */
import { computed, reactive, shallowRef } from 'vue'
import { AppContext, type Company } from '@/foundation/core/appContext'
import { device } from '@/foundation/core/device'
import { isRequestFailure } from '@/foundation/core/http'
import { filled, type Sent } from '@/foundation/core/http/sent'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { keepBoth, showAlert, toastShow, useSave, useScreen } from '@/foundation/platform'
import { openLink, openLinkInIframe } from '@/foundation/services/links/links'
import { addPictures } from '@/foundation/services/pictures/upload'
import { getCertificateJSON } from '@/foundation/session/api'
import type { MerchantCertificate } from '@/foundation/session/types'
import { useUnsavedGuard } from '@/foundation/widgets'
import { getStoredConfig, updateCompany } from './api'

function goCompanyAuth() {
  // Encoded, as a name with a sign such as & would otherwise cut the query short.
  const name = encodeURIComponent(AppContext.mainCompany?.comName ?? '')
  const url = `${ServerConfig.cloudServer}/crmf/zel/merchantCertificate/getCertificatePage.ac?companyName=${name}`
  return device.platform === 'android' ? openLinkInIframe('商户实名认证', url) : openLink(url, true)
}

export function useCompany(loaded: Company) {
  const { onEnter, back } = useScreen()
  // Two separate copies: `opened` must stay as loaded, since `keepBoth` compares against it.
  const opened = { ...loaded }
  const company = reactive({ ...loaded })
  const certificate = shallowRef<Sent<MerchantCertificate>>()
  const { markSaved } = useUnsavedGuard(() => company)
  const { saving, run } = useSave()

  // Needs both parts; with one of them missing the text is empty, and the red badge stays as it
  // is.
  const industry = computed(() => {
    const { industryAttribute: attribute, industry: name } = certificate.value ?? {}
    return attribute && name ? `${attribute}-${name}` : ''
  })

  async function loadCertificate() {
    try {
      certificate.value = await getCertificateJSON(loaded.comName ?? '')
      if (industry.value) AppContext.isShowIndustryRedBadge = false
    } catch {
      toastShow('获取行业数据失败')
    }
  }
  onEnter(loadCertificate)

  async function chooseLogo() {
    // When no picture comes back, the old logo stays.
    const [picture] = await addPictures({ module: 'companyLogo', max: 1 })
    if (picture) company.logo = picture.url
  }

  const save = () =>
    run(async (ticket) => {
      // A colleague may have changed the company since it was opened.
      const { company: stored } = await getStoredConfig()
      const whole = await keepBoth(stored, opened, company)
      const sent = { ...whole, comName: whole.comName ?? '' }
      // A failed request becomes an undefined reply and so ends in the same alert as a refusal.
      // Other errors are thrown on.
      const reply = await updateCompany(sent, ticket).catch((error: unknown) => {
        if (!isRequestFailure(error)) throw error
        return undefined
      })
      if (reply?.statusCode !== 1) return showAlert(reply?.content || '修改失败')
      // The rest of the app reads the company from here, so it is replaced only after status 1.
      AppContext.mainCompany = filled(sent, reply.object)
      // Before `back`, so that the guard no longer sees unsaved edits.
      markSaved()
      await showAlert('修改成功')
      await back()
    })

  const isCertified = computed(() => Boolean(certificate.value?.businessType))

  return { company, industry, isCertified, saving, chooseLogo, goCompanyAuth, save }
}
