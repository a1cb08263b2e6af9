/*
 * Runs the screen with the settings for the company's industry. Loading the tree also starts a
 * read of the certificate, and once the tree arrives, watchers show the certificate and open the
 * group named in the screen's parameters. Saving a group marks the settings as changed and reloads
 * the tree, which goes down the same path again. Without the right to view, nothing is requested
 * and an alert leads back.
 */
import { computed, onMounted, shallowRef, watch } from 'vue'
import { getUserAccResource } from '@/foundation/core/appContext'
import { failingWith, unlessFailed } from '@/foundation/core/http'
import type { Sent } from '@/foundation/core/http/sent'
import {
  defineWindow,
  showAlert,
  toastShow,
  useLoad,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { getCertificateJSON } from '@/foundation/session/api'
import type { ConfigGroup } from '@/foundation/session/industry/configTree'
import type { MerchantCertificate } from '@/foundation/session/types'
import { applySettings, markSettingsChanged } from '../applySettings'
import { getIndustry } from './api'

export const REFUSAL = '无行业功能配置页面查看权限，请联系管理员授权！'

const openGroupWindow = defineWindow(() => import('./GroupWindow.vue'))
const openIndustryWindow = defineWindow(() => import('./IndustryWindow.vue'))

/**
 * The wrapping object tells a read that worked from one that failed, even if it brought no
 * certificate.
 */
const readCertificate = () =>
  unlessFailed(getCertificateJSON('').then((merchant) => ({ merchant })))

export function useIndustryFunConfig() {
  const screen = useScreen<'eventmenu.industryFunConfig'>()
  const mayView = getUserAccResource('systemConfigEdit')
  // The latest read, shared by the loader, `changeIndustry` and `showCertificate`.
  let certificateRead: ReturnType<typeof readCertificate> | undefined
  const tree = useLoad(async () => {
    if (!mayView) return []
    // Not awaited, so the certificate and the settings load side by side and a failed certificate
    // does not spoil the tree.
    certificateRead = readCertificate()
    return applySettings()
  })
  const certificate = shallowRef<Sent<MerchantCertificate>>()

  const industry = computed(() => {
    const { industry: name, industryAttribute: attribute } = certificate.value ?? {}
    return name && attribute ? `${name}+${attribute}` : ''
  })

  async function showCertificate() {
    const latest = certificateRead
    const read = await latest
    // If a newer read has begun during the wait, the older answer is dropped, and so is the
    // message about its failure. Otherwise a slow old reply could overwrite the new industry.
    if (latest !== certificateRead) return
    if (read) certificate.value = read.merchant
    else toastShow('获取行业数据失败')
  }

  // Marks first and reloads second. The industry window gets this function too and can call it
  // itself.
  function afterSettings() {
    markSettingsChanged()
    return tree.reload()
  }

  async function editGroup(group: ConfigGroup) {
    if (!(await openGroupWindow({ group }))) return
    toastShow('保存成功', { duration: 'short' })
    await withSpinner(afterSettings())
  }

  async function changeIndustry() {
    // Without the lists the window does not open, as the rejection ends the function here.
    const lists = await whileHere(getIndustry().catch(failingWith('获取公司信息失败')))
    if (!(await openIndustryWindow({ lists, certificate: certificate.value, afterSettings })))
      return
    // Read again after the window has closed, so the new industry shows even if the tree did not
    // change.
    certificateRead = readCertificate()
    await showCertificate()
  }

  // Looks for the section first and then for the group inside it; without a match in both, nothing
  // opens.
  function openNamedGroup() {
    const { cfgParentName, cfgModalName } = screen.params
    const section = tree.data.value?.find(({ name }) => name === cfgParentName)
    const group = section?.configGroups.find(({ groupName }) => groupName === cfgModalName)
    return group && editGroup(group)
  }

  if (mayView) {
    // Entering while a load is still running does not start a second one.
    screen.onEnter(() => tree.loading.value || tree.reload())
    // Without the settings, the screen itself says what failed, and that is enough.
    watch(tree.data, showCertificate)
    // `once` keeps the named group from opening again after each reload.
    watch(tree.data, openNamedGroup, { once: true })
  } else onMounted(() => showAlert(REFUSAL).then(() => screen.back()))

  return { mayView, tree, industry, editGroup, changeIndustry }
}
