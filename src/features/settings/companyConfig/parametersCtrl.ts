/*
 * Keeps an editable copy of the stored settings, derives the page's rows from it and stores the
 * edits. `stored` holds the raw entries that the next save is compared with, `opened` the values
 * the edits started from, and `edited` the reactive values that the rows write to. A save checks
 * the input, fetches the present configuration, merges the edits into it, sends the result and
 * then stores the general credit rule. The page counts as saved only once both have gone through.
 */
import { computed, reactive } from 'vue'
import { getAccountItems, getAllAccounts } from '@/domain/accounts/api'
import { AppContext } from '@/foundation/core/appContext'
import type { ConfigItem } from '@/foundation/core/serverConfig'
import {
  keepBoth,
  reportFailure,
  showAlert,
  showConfirm,
  toastShow,
  useLoad,
  useSave,
  useScreen,
  whileHere,
} from '@/foundation/platform'
import { signOut } from '@/foundation/session/signOut'
import { useUnsavedGuard } from '@/foundation/widgets'
import { applySettings, markSettingsChanged } from '../applySettings'
import { getStoredConfig, saveParameters, type StoredConfig } from './api'
import {
  findBatchFault,
  findGoodsFault,
  hasStoreOutChanged,
  isCustomFormat,
  TOGETHER,
  toEntries,
  toParameters,
} from './parameters'
import { parameterGroups } from './rows/groups'
import { useGeneralRule } from './useGeneralRule'

const SIGN_IN_AGAIN = '出入库功能已开启或已关闭，需重新登录方才生效。是否退出App重新登录？'

export function useParameters(loaded: StoredConfig) {
  let stored = loaded.entries
  const read = (entries: ConfigItem[]) => toParameters(entries, AppContext.industryAttributeType)
  let opened = read(stored)
  // Read apart from `opened`, because the rows also write into nested objects such as
  // `electronicWeigher`, and the merge needs the starting values.
  const edited = reactive(read(stored))
  const generalRule = useGeneralRule()
  const { data: lists, reload } = useLoad(() => Promise.all([getAllAccounts(), getAccountItems()]))
  // The chooser of an item leads to their list, where she may add the one to choose.
  useScreen().onStale(['accounts', 'accountItems'], reload)
  const { markSaved } = useUnsavedGuard(() => [edited, generalRule.chosen.value])
  const { saving, run } = useSave()

  // Runs again after an edit, so dependent rows come and go. Until the lists have loaded both are
  // empty, and the account rows have no names to show.
  const groups = computed(() => {
    const [accounts = [], accountItems = []] = lists.value ?? []
    return parameterGroups({ edited, generalRule, accounts, accountItems })
  })

  function isSound(): boolean {
    const goodsFault = findGoodsFault(edited, AppContext.industryConfig.showGoodsSn)
    const batchFault = findBatchFault(edited.batchSnGenerator)
    // One message at a time: a goods fault hides a batch fault until it is mended.
    if (goodsFault) toastShow(goodsFault, { duration: 'short', position: 'center' })
    else if (batchFault) toastShow(batchFault)
    return !goodsFault && !batchFault
  }

  async function store() {
    if (isCustomFormat(edited.batchSnGenerator)) edited.batchSnGenerator.prefix ??= ''
    const { company, entries: told } = await whileHere(getStoredConfig())
    // What this reply lacks has not gone back to its usual value.
    const byKey = new Map([...stored, ...told].map((entry) => [entry.configKey, entry]))
    // Fetched entries replace stored ones with the same key: stored a=1, b=2 and fetched b=3 give
    // a=1, b=3.
    const entries = [...byKey.values()]
    // A colleague may have changed others since the page was opened.
    const now = read(entries)
    const sent = toEntries(await keepBoth(now, opened, edited, TOGETHER), now, entries)
    const answered = await saveParameters(company, sent)
    // It shows what she has changed, too.
    opened = read(sent)
    // Assigning into the same reactive object matters: the rows and the unsaved guard hold on to
    // it.
    Object.assign(edited, read(sent))
    const isRuleStored = await generalRule.save(edited.creditPeriodEnabled)
    if (isRuleStored) markSaved()
    // The values are stored by now, so a failure to apply them is reported without failing the
    // save.
    await applySettings().catch(reportFailure)
    markSettingsChanged()
    // After half a failure the next save still asks for the new sign-in.
    if (!isRuleStored) return undefined
    // Must precede the next line, which moves `stored` on and would lose the state to compare
    // with.
    const needsSignIn = hasStoreOutChanged(stored, answered)
    stored = sent
    return { needsSignIn }
  }

  async function save() {
    const outcome = isSound() && (await run(store))
    if (!outcome) return
    if (!outcome.needsSignIn) await showAlert('修改成功')
    else if (await showConfirm(SIGN_IN_AGAIN, { buttons: ['取消', '立刻退出登录'] }))
      await signOut()
  }

  return { groups, saving, save }
}
