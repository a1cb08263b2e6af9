/*
 * Lets the user choose the company's industry, as a step of the registration or later on. The
 * offered lists and the present certificate load together and give the starting choice. Saving
 * checks that choice, may recommend the inventory app, stores the choice through `storeIndustry`
 * and then leaves the screen. The parameter `isFromRegister` decides what going back does and
 * where leaving leads.
 */
import { ref } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { failingWith, unlessFailed } from '@/foundation/core/http'
import { setAliLog, setLog } from '@/foundation/core/log'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { device } from '@/foundation/core/device'
import {
  Priority,
  showAlert,
  showChoice,
  showPrompt,
  toastShow,
  useLoad,
  useSave,
  useScreen,
} from '@/foundation/platform'
import { openLink } from '@/foundation/services/links/links'
import { getCertificateJSON } from '@/foundation/session/api'
import { getIndustry, getInventoryAppLink } from './api'
import {
  findChoiceFault,
  findOwnNameFault,
  type IndustryChoice,
  isOther,
  presentChoice,
  toSentChoice,
} from '../rules/industryChoice'
import { endRegistration, storeIndustry } from './storeIndustry'

const STATE = 'eventmenu.industryInformation'
const CLOTHING = 1
const RECOMMENDATION = '服装鞋帽按颜色、尺码管理库存，Tavrel进销存为此准备了更多功能。'
/**
 * The numbers follow the order of the buttons in `recommendInventoryApp`, counted from 1, with 0
 * for none. A change to one needs the same change to the other.
 */
const Answer = { dismissed: 0, save: 1, saveAndLearnMore: 2, saveAndDownload: 3 }

export function useIndustryInformation() {
  const screen = useScreen<typeof STATE>()
  const { isFromRegister } = screen.params
  if (isFromRegister) {
    const button = device.isPhone ? '我知道了' : '确定'
    screen.onBack(Priority.screen, () =>
      showAlert('为了更好地为您提供服务，请您填写真实的行业和属性。', { button }),
    )
  }

  // After a registration, home opens only once its end has been stored, since home would otherwise
  // send the user straight back here. If storing fails, the screen stays.
  async function leave() {
    if (!isFromRegister) await screen.back()
    else if (await endRegistration()) await screen.home()
  }

  const choice = ref<IndustryChoice>({})
  const { saving, run } = useSave()

  const lists = useLoad(async () => {
    // Only the lists are essential: their failure fails the load, while a missing certificate just
    // leaves `presentChoice` without one.
    const [offered, certificate] = await Promise.all([
      getIndustry().catch(failingWith('获取行业数据失败')),
      // It only marks the present choice.
      unlessFailed(getCertificateJSON(AppContext.mainCompany?.comName ?? '')),
    ])
    choice.value = presentChoice(offered, certificate)
    return offered
  })

  const { data: downloadUrl } = useLoad(getInventoryAppLink)

  /** A name that is there already is changed in the field under the tiles. */
  async function askForOwnName(industryId: number) {
    const isOwn = lists.data.value && isOther(lists.data.value, industryId)
    // The prompt is only for an industry that `isOther` recognises, and only while no own name has
    // been given.
    if (!isOwn || choice.value.customizeIndustry) return
    setLog(STATE, 'showIndustryPopup', '显示其他行业填写窗口')
    const name = await showPrompt('其他行业填写', {
      placeholder: '请输入您的行业',
      buttons: ['取消', '保存'],
      check: findOwnNameFault,
    })
    setLog(STATE, 'closeIndustryPopup', '关闭其他行业填写窗口')
    // A dismissed prompt gives no name and leaves the choice as it was.
    if (name) choice.value.customizeIndustry = name
  }

  // The third button appears only once the link has loaded, so `saveAndDownload` cannot be
  // answered without one.
  const recommendInventoryApp = () =>
    showChoice(RECOMMENDATION, [
      '直接保存',
      '了解更多',
      ...(downloadUrl.value ? ['保存并下载'] : []),
    ])

  const save = () =>
    run(async () => {
      const fault = findChoiceFault(choice.value)
      if (fault) toastShow(fault)
      // The lists are needed as well, because `toSentChoice` builds what is sent from them.
      if (fault || !lists.data.value) return
      setLog(STATE, 'Registration_industry', { action_type: 'Registration_industry' })
      // Any other industry skips the question and counts as a plain save.
      const answer =
        choice.value.industryId === CLOTHING ? await recommendInventoryApp() : Answer.save
      // Dismissing the recommendation cancels the whole save, and nothing is stored.
      if (answer === Answer.dismissed) return
      // The screen is left only after the choice has been stored; after a failure it stays with
      // the choice intact.
      if (await storeIndustry(toSentChoice(lists.data.value, choice.value))) await leave()
      if (answer === Answer.saveAndDownload) await openLink(downloadUrl.value ?? '')
      if (answer !== Answer.saveAndLearnMore) return
      setAliLog(STATE, 'TurnSystemPopup_clickmore')
      await openLink(`${ServerConfig.officialWebsite}/norAppHtml/m/home/register.html`)
    })

  return { lists, choice, saving, askForOwnName, save }
}
