/*
 * Holds the form of the personal settings from loading to saving. Loaded data is copied into
 * `values`, which the screen edits, while the loaded push flags stay untouched for comparison. A
 * save works out the differences, stores preferences first and push flags second, then sets the
 * keyboard and leaves the screen.
 */
import { reactive, watch } from 'vue'
import { isPosOffered, isScanPayOffered } from '@/domain/documents/online/tipDialog'
import { AppContext } from '@/foundation/core/appContext'
import { saveBusinessConfig } from '@/foundation/core/commonDataInterface'
import { unlessFailed } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { toastShow, useLoad, useSave, useScreen } from '@/foundation/platform'
import { getUserConfigs } from '@/foundation/session/personalSettings'
import {
  getKeyBoardStatus,
  keyBoardStatus,
  setKeyBoardStatus,
  useUnsavedGuard,
} from '@/foundation/widgets'
import { allowEditGoodImg } from '@/foundation/services/pictures/camera'
import { shareOrderConfirm } from '@/features/sales/shareOrderConfirm'
import { getPushFlags, savePushFlags } from './api'
import {
  changedFrom,
  changedPreferences,
  preferencesOf,
  toStored,
  type Preferences,
} from './preferences'
import type { PushFlags } from './types'

export interface PersonalValues {
  selfKeyBoardOpen: boolean
  allowEditGoodImg: boolean
  config: Preferences
  /** Missing when they could not be loaded. */
  push?: PushFlags
}

/**
 * Payment ways that need a check before they can be the default. A way without an entry is
 * accepted unchecked.
 */
const WAY_CHECKS: Record<number, () => boolean> = { 2: isScanPayOffered, 4: isPosOffered }
const isEmpty = (changes: object) => Object.keys(changes).length === 0
const storedPreferences = () =>
  preferencesOf(ServerConfig.businessConfigValue, AppContext.mainUserInfo?.createTime)

export function usePersonSetting() {
  const { back } = useScreen()
  const loaded = useLoad(async () => {
    // Failing push flags only leave `push` undefined, whereas a failure of `getUserConfigs` fails
    // the whole load. The preferences are read after both calls have ended.
    const [push] = await Promise.all([unlessFailed(getPushFlags()), getUserConfigs()])
    return { push, config: storedPreferences() }
  })
  // The form starts from what is held locally, so it has values to show before the load is done.
  const values = reactive<PersonalValues>({
    selfKeyBoardOpen: getKeyBoardStatus() === keyBoardStatus.SELF_KEY_BOARD,
    allowEditGoodImg: allowEditGoodImg.value,
    config: storedPreferences(),
  })
  // `allowEditGoodImg` is left out of the guarded values because it is applied at once and has
  // nothing to save.
  const { markSaved } = useUnsavedGuard(() => [values.selfKeyBoardOpen, values.config, values.push])
  const { saving, run } = useSave()
  useScreen().onEnter(async () => {
    if (await shareOrderConfirm()) await loaded.reload()
  })

  watch(loaded.data, (stored) => {
    if (!stored) return
    // Copies keep her edits out of `loaded.data`. Without them the push comparison in
    // `saveSetting` would find no change.
    values.config = { ...stored.config }
    values.push = stored.push && { ...stored.push }
    // Comes after the new values are in, so that loading them does not count as an unsaved edit.
    markSaved()
  })
  // Cropping takes effect without a save.
  watch(
    () => values.allowEditGoodImg,
    (crops) => (allowEditGoodImg.value = crops),
  )

  function choosePayment(way: number) {
    // For way 1 the optional call gives undefined, which is not false, so the way is set. For 2 or
    // 4 a check that answers false leaves the former choice.
    if (WAY_CHECKS[way]?.() !== false) values.config.defaultPaymentAPP = way
  }

  /** Only what she changed is sent, since other screens write the same document. */
  const saveSetting = () =>
    run(async () => {
      // The baseline is read again at the time of saving, not taken from the load.
      const config = changedPreferences(storedPreferences(), values.config)
      if (!isEmpty(config)) await saveBusinessConfig(toStored(config))
      // Where the rest fails, she sees what was stored, and a second try changes none of it.
      Object.assign(values.config, config)
      const storedPush = loaded.data.value?.push
      // If `storeInPush` was false and is now true, only that flag is sent. Flags that never
      // loaded give an empty object, so nothing is sent for them.
      const push = storedPush && values.push ? changedFrom(storedPush, values.push) : {}
      if (!isEmpty(push)) await savePushFlags(push)
      setKeyBoardStatus(
        keyBoardStatus[values.selfKeyBoardOpen ? 'SELF_KEY_BOARD' : 'SYS_KEY_BOARD'],
      )
      // Has to precede `back()`, or the guard would still hold the saved edits to be unsaved.
      markSaved()
      toastShow('保存成功', { duration: 'short' })
      await back()
    })

  return { loaded, values, choosePayment, saving, saveSetting }
}
