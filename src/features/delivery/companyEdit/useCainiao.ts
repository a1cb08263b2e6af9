/*
 * Keeps track of the shop's authorisation and fills in the company's shipping address and print
 * template. `check` is the centre: the editor runs it, and `authorise` and `revoke` run it again
 * after their own step. It either refreshes the template's name or clears the choices and fetches
 * a link. Changes go straight into the `company` handed in, so the editor's draft shows them at
 * once.
 */
import { ref } from 'vue'
import { sleep } from '@/foundation/core/time/clock'
import {
  showConfirm,
  toastHint,
  toastShow,
  useScreen,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { openLink } from '@/foundation/services/links/links'
import { chooseOne } from '@/foundation/widgets'
import {
  getAuthorisationLink,
  getShippingAddresses,
  getStandardTemplates,
  isCainiaoAuthorised,
  resetCainiaoAuth,
} from '../cainiaoApi'
import type { CompanyDraft } from './loadCompany'

/** The page outside has to come up first, or the question would lie over it. */
const ASK_AFTER_MS = 500

/** The shop's authorisation at the waybill network, and what that offers for the chosen carrier. */
export function useCainiao(company: CompanyDraft, cainiaoCode: () => Promise<string | undefined>) {
  const screen = useScreen()
  /** Not known before the first check. */
  const isAuthorised = ref<boolean>()
  // Outlives a single call: `check` stores it and `authorise` opens it later.
  let link: string | undefined

  const clearChoices = () =>
    Object.assign(company, { cainiaoAddrsDetails: '', printTemplateUrl: '', printTemplateName: '' })

  /** The network may have renamed the chosen template. */
  async function refreshTemplateName() {
    const code = await cainiaoCode()
    // Without a carrier code or a chosen template no request is made, and the stored name stays.
    const templates = code && company.printTemplateUrl ? await getStandardTemplates(code) : []
    const chosen = templates.find((one) => one.standardTemplateUrl === company.printTemplateUrl)
    if (chosen) company.printTemplateName = chosen.standardTemplateName
  }

  async function check() {
    // If this request throws, the choices and the former answer stay as they are.
    isAuthorised.value = await isCainiaoAuthorised()
    if (isAuthorised.value) return refreshTemplateName()
    clearChoices()
    // A browser opens a tab only straight from a tap, so the link must be at hand.
    link = (await getAuthorisationLink()) ?? link
  }

  async function authorise() {
    // Asks for a link only when no check has left one.
    link ??= (await whileHere(getAuthorisationLink())) ?? undefined
    if (!link) return toastShow('未能获取授权链接，请重试')
    await openLink(link)
    await sleep(ASK_AFTER_MS)
    // The user may have left during the pause, and the question belongs to this screen alone.
    if (!screen.isShown.value) return
    const isDone = await showConfirm('是否已经完成授权？', { buttons: ['取消', '已完成授权'] })
    // Her yes only starts a new check; what the network answers decides `isAuthorised`.
    if (isDone) await withSpinner(check())
  }

  async function revoke() {
    const question = '取消授权后，所有物流都不能再订阅菜鸟电子面单。确认取消授权？'
    if (!(await showConfirm(question, { buttons: ['保留', '取消授权'], danger: true }))) return
    const isRevoked = await withSpinner(resetCainiaoAuth())
    toastShow(isRevoked ? '取消授权成功' : '取消授权失败', {
      duration: 'short',
      position: 'center',
    })
    // Takes the same path as for a shop that was never authorised: the choices are cleared and a
    // link is fetched for the next attempt. After a failed reset nothing changes.
    if (isRevoked) await check()
  }

  // Shared by both choosers. An undefined result means that the hint has been shown and the caller
  // has to stop.
  async function codeForChoice() {
    const code = await whileHere(cainiaoCode())
    if (!code) toastHint('请先选择快递公司')
    return code
  }

  async function chooseAddress() {
    const code = await codeForChoice()
    if (!code) return
    const address = await chooseOne({
      title: '发货地址',
      items: () => getShippingAddresses(code),
      key: (text) => text,
      text: (text) => text,
      emptyText: '还没有在这家快递公司开通发货地址',
      selected: company.cainiaoAddrsDetails,
    })
    // Closing the list without a choice keeps the former address.
    if (address) company.cainiaoAddrsDetails = address
  }

  async function chooseTemplate() {
    const code = await codeForChoice()
    if (!code) return
    const template = await chooseOne({
      title: '打印模板',
      items: () => getStandardTemplates(code),
      key: ({ standardTemplateUrl }) => standardTemplateUrl,
      text: ({ standardTemplateName }) => standardTemplateName,
      selected: company.printTemplateUrl,
    })
    if (!template) return
    // The url and the name are set as a pair, because `refreshTemplateName` later finds the name
    // by the url.
    company.printTemplateUrl = template.standardTemplateUrl
    company.printTemplateName = template.standardTemplateName
  }

  return { isAuthorised, check, clearChoices, authorise, revoke, chooseAddress, chooseTemplate }
}
