/*
 * Collects a password and an industry choice, registers the company and signs its owner in. submit
 * takes the password digest and the loaded lists, stops at the first thing missing, and hands both
 * to registerAndSignIn. Registration comes first, then the sign-in, which is given
 * storeStartingSettings as a callback. registeredWith remembers between taps how far this got, and
 * saving blocks leaving while it runs.
 */
import { ref } from 'vue'
import {
  findChoiceFault,
  type IndustryChoice,
  type IndustryLists,
  industryTiles,
  toSentChoice,
} from '@/features/settings/rules/industryChoice'
import { isRequestFailure, isRefused } from '@/foundation/core/http'
import { umengOnEventWithParameters } from '@/foundation/core/log'
import {
  showAlert,
  showChoice,
  toastHint,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  withSpinner,
} from '@/foundation/platform'
import { logInAsRegistered } from '@/foundation/session/signIn'
import { useNewPassword } from '../newPassword'
import { getCommonIndustry, registerCompany, registerInitConfig } from './api'
import { logRegistrationStep, logVisitedScreens } from './usage'

/** The shop works without them, so their loss does not keep her out of it. */
async function storeStartingSettings(lists: IndustryLists, choice: IndustryChoice) {
  // Either lookup may find nothing, for instance when no choice was made; an empty name is then
  // sent in its place.
  const industry = industryTiles(lists).find(({ id }) => id === choice.industryId)
  const type = lists.industryAttribute.find(({ id }) => id === choice.industryAttributeId)
  try {
    await registerInitConfig(industry?.name ?? '', type?.attribute ?? '')
  } catch (error) {
    // A failed request costs only a toast, while any other error is thrown on so that programming
    // mistakes stay visible.
    if (!isRequestFailure(error)) throw error
    toastShow('行业默认设置没有保存成功，可稍后在“行业功能配置”里设置')
  }
}

export function useRegisterInfo() {
  const screen = useScreen<'registerInfo'>()
  const { phoneNumber, type } = screen.params
  const lists = useLoad(getCommonIndustry)
  const { password, takePassword } = useNewPassword()
  const choice = ref<IndustryChoice>({})
  const { saving, run } = useSave()

  /** Only those who came by a code are followed. */
  const logStep = (key: string, more?: object) =>
    type || logRegistrationStep(key, phoneNumber, more)
  const enterPageTime = Date.now()
  // The time is counted from the setup of the screen, not from its latest showing, so a second
  // hide reports a span that includes the first.
  screen.onHide(() => logStep('register_info_enter_pv', { dwellTime: Date.now() - enterPageTime }))

  // During a save the answer is no at once, without a dialog. Otherwise answer 1 lets her go.
  screen.beforeLeave(
    async () =>
      !saving.value && (await showChoice('确定要退出注册并重新开始？', ['退出', '继续注册'])) === 1,
  )

  // Both comparisons need the former choice, so it is replaced last. A tap that changes nothing
  // logs nothing.
  function choose(chosen: IndustryChoice) {
    const { industryId, industryAttributeId } = choice.value
    if (chosen.industryId !== industryId) logStep('click_register_industry_pv')
    if (chosen.industryAttributeId !== industryAttributeId)
      logStep('click_register_industry_attr_pv')
    choice.value = chosen
  }

  /** Once the company stands, a second tap only tries the sign-in again. */
  let registeredWith: string | undefined

  async function registerAndSignIn(digest: string, offered: IndustryLists) {
    // The digest is the key: a retry with the same password skips registerCompany, while a changed
    // password calls it again.
    if (registeredWith !== digest) {
      await registerCompany(phoneNumber, digest, toSentChoice(offered, choice.value))
      // Set only after the call has succeeded, so a failed registration is tried anew at the next
      // tap.
      registeredWith = digest
    }
    try {
      await logInAsRegistered(phoneNumber, digest, () =>
        storeStartingSettings(offered, choice.value),
      )
    } catch (error) {
      // A refusal ends here with an alert, and the success events below are not logged. Other
      // errors pass on to the caller.
      if (!isRefused(error)) throw error
      return void showAlert('注册失败')
    }
    umengOnEventWithParameters('loginPageAction', { actionType: 'loginSuccess' })
    logVisitedScreens()
  }

  const submit = () =>
    run(async () => {
      const digest = takePassword()
      // Without a digest or before the lists have loaded, the tap ends without sending anything.
      if (!digest || !lists.data.value) return
      const fault = findChoiceFault(choice.value)
      if (fault) toastHint(fault)
      else await withSpinner(registerAndSignIn(digest, lists.data.value))
    })

  return { phoneNumber, lists, password, choice, choose, saving, submit }
}
