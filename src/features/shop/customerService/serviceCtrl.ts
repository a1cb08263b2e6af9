/*
 * Backs the screen where a shop picks its customer service tool and sets it up. Loading fills the
 * refs that the user edits, and keeps what was read in `opened` and `openedSettings`. A save reads
 * the stored state again and merges three versions: stored now, stored at opening, and shown. Only
 * then does it write the tool and the details that belong to it. After each write the kept copies
 * must move along, or the next merge would start from an outdated base.
 */
import { reactive, ref, shallowRef, watch } from 'vue'
import { getAllStaff } from '@/domain/company/api'
import type { Saler } from '@/domain/company/types'
import { getCompanyConfigByKey } from '@/foundation/core/commonDataInterface'
import { accepted, RequestError, unlessFailed } from '@/foundation/core/http'
import { filled } from '@/foundation/core/http/sent'
import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'
import {
  keepBothInParts,
  messageOf,
  toastShow,
  useLoad,
  useSave,
  whileHere,
  withSpinner,
} from '@/foundation/platform'
import { addPictures } from '@/foundation/services'
import { useUnsavedGuard } from '@/foundation/widgets'
import { setCompanyConfig } from '../configApi'
import { boundUserIds, isServiceLink, withBoundUsers } from '../rules/serviceAccounts'
import type { ImUserRecord } from '../settingsTypes'
import { getImUser, updateTimUser } from './api'

const OWN_TOOL = '1'
const WECOM = '2'

export const TOOLS = [
  { value: OWN_TOOL, text: 'Corvio客服', note: '员工在本应用里回复顾客' },
  { value: WECOM, text: '企业微信客服', note: '顾客转到企业微信咨询' },
  { value: '0', text: '不使用客服' },
]

const boundIn = ({ timUserList }: ImUserRecord) => boundUserIds(timUserList ?? [])

/**
 * An absent or empty value counts as '1'. The string '0' is truthy, so the choice of no service
 * survives.
 */
const readTool = async () =>
  String((await getCompanyConfigByKey('useTzIm'))?.configValue || OWN_TOOL)

interface Settings {
  tool: string
  workWeixinId: string
  workWeixinKfUrl: string
}

async function readWorkWeixin() {
  const stored = await unlessFailed(getCompanyConfigByKey('workWeixinKefu'))
  const kefu = parseJson(String(stored?.configValue ?? ''))
  // Anything but a stored object gives `undefined`. Assigning or spreading that changes nothing,
  // so callers keep the values they have.
  if (!isRecord(kefu)) return undefined
  const { workWeixinId, workWeixinKfUrl } = kefu
  return {
    workWeixinId: String(workWeixinId ?? ''),
    workWeixinKfUrl: String(workWeixinKfUrl ?? ''),
  }
}

export function useCustomerService() {
  /** Empty until it is known. */
  const configValue = ref('')
  const workWeixinConfig = reactive({ workWeixinId: '', workWeixinKfUrl: '' })
  const optionList = shallowRef<Saler[]>()
  const imUser = shallowRef<ImUserRecord>()
  const marked = ref<number[]>([])
  const edit = ref(false)

  let opened: ImUserRecord = {}
  // `opened`, the record and the marks change together here, so the ticks start out as what the
  // record binds. Without a record, `opened` is empty and nobody is marked.
  function takeImUser(record?: ImUserRecord) {
    opened = record ?? {}
    imUser.value = record
    marked.value = boundIn(opened)
  }

  const loadStaff = async () => (optionList.value = await getAllStaff())
  const loadImUser = async () => takeImUser(await getImUser())

  // Spreading makes a plain copy, so later edits of the reactive fields do not reach
  // `openedSettings`.
  const shownSettings = (): Settings => ({ tool: configValue.value, ...workWeixinConfig })
  let openedSettings = shownSettings()
  async function loadTool() {
    configValue.value = await readTool()
    openedSettings.tool = configValue.value
  }

  async function loadSettings() {
    // A tool that cannot be read leaves `configValue` empty. The WeCom fields still load, and
    // `save` tries the tool again.
    try {
      await loadTool()
    } catch (error) {
      toastShow(messageOf(error))
    }
    Object.assign(workWeixinConfig, await readWorkWeixin())
    openedSettings = shownSettings()
  }

  const load = useLoad(async () => {
    // The three parts load side by side. Staff or a record that failed to come stays `undefined`,
    // and `startEdit` fetches it again.
    await Promise.all([unlessFailed(loadStaff()), unlessFailed(loadImUser()), loadSettings()])
    return true
  })

  // The marks are sorted because ticking order means nothing: unticking 5 in [5, 7] and ticking it
  // again gives [7, 5]. They are copied first, as `sort` works in place and would reorder the ref.
  const { markSaved } = useUnsavedGuard(
    () => load.data.value && [shownSettings(), imUser.value?.iconUrl, [...marked.value].sort()],
  )
  watch(load.data, markSaved)

  /** Without both, nobody can say whose marks to change. */
  async function startEdit() {
    if (!optionList.value) await withSpinner(loadStaff())
    if (!imUser.value) await withSpinner(loadImUser())
    edit.value = !!imUser.value
  }

  function checkItemMark(id: number) {
    if (!edit.value) return
    marked.value = marked.value.includes(id)
      ? marked.value.filter((other) => other !== id)
      : [...marked.value, id]
  }

  /** What cannot be read now, such as a setting that was never made, counts as unchanged. */
  const readSettings = async (): Promise<Settings> => ({
    ...openedSettings,
    tool: (await unlessFailed(readTool())) ?? openedSettings.tool,
    ...(await readWorkWeixin()),
  })

  /** The record with her marks and picture. A colleague may have bound others meanwhile. */
  async function toStore(
    record: ImUserRecord,
    { lay, layTicks }: ReturnType<typeof keepBothInParts>,
  ) {
    // The fresh record leads. The one on screen only fills in what it lacks, or stands in for it
    // when none comes.
    const stored = filled(record, await getImUser())
    const bound = layTicks(opened, boundIn(stored), boundIn(opened), marked.value)
    const timUserList = withBoundUsers(stored.timUserList ?? [], bound)
    return { ...lay(stored, opened, record), timUserList }
  }

  async function setTzIm(changed?: ImUserRecord) {
    // Without the rest of it, a save would empty what the cloud keeps.
    if (!changed)
      throw new RequestError('refused', { message: '客服资料加载失败，请重新进入后再保存' })
    // What was stored becomes the base for the next merge. If the reply holds no record, the one
    // that was sent takes its place.
    takeImUser(accepted(await updateTimUser(changed), '保存失败!') ?? changed)
    edit.value = false
  }

  // The tool is written in each case, then only the details of the tool that was shown. With '0'
  // neither branch runs.
  async function write(tool: string, settings: Settings, record?: ImUserRecord) {
    configValue.value = await setCompanyConfig('useTzIm', settings.tool)
    openedSettings.tool = configValue.value
    if (tool === OWN_TOOL) await setTzIm(record)
    if (tool === WECOM) {
      const { workWeixinId, workWeixinKfUrl } = settings
      // An empty link passes, since a link is optional. One that is filled in must be a service
      // link.
      if (workWeixinKfUrl && !isServiceLink(workWeixinKfUrl)) return toastShow('保存失败!')
      // The merged values go to the screen first, so that what is shown, what is stored and the
      // new `openedSettings` are the same.
      Object.assign(workWeixinConfig, { workWeixinId, workWeixinKfUrl })
      await setCompanyConfig('workWeixinKefu', JSON.stringify(workWeixinConfig))
      openedSettings = shownSettings()
    }
    markSaved()
    toastShow('保存成功!')
  }

  async function save() {
    // Unlike in `loadSettings`, a failure is not caught here: with the tool unknown, the save ends
    // before anything is written.
    if (!configValue.value) await whileHere(loadTool())
    // What she sees is what she has set up, though a colleague may have changed the tool.
    const tool = configValue.value
    const parts = keepBothInParts()
    const settings = parts.lay(await whileHere(readSettings()), openedSettings, shownSettings())
    const record = tool === OWN_TOOL ? imUser.value : undefined
    const changed = record && (await whileHere(toStore(record, parts)))
    // Asked after both merges and before the first write, so nothing has been sent while the
    // question is open.
    await parts.ask()
    await withSpinner(write(tool, settings, changed))
  }

  const { saving, run } = useSave()

  /** The picture that buyers see of the service. It is stored with the rest. */
  async function choosePhoto() {
    const [picture] = await addPictures({ module: 'customerService', max: 1 })
    // A new object is needed, because a `shallowRef` does not notice a changed field. If no
    // picture was chosen, the old one stays.
    if (picture && imUser.value) imUser.value = { ...imUser.value, iconUrl: picture.url }
  }

  return {
    load,
    configValue,
    workWeixinConfig,
    optionList,
    imUser,
    marked,
    edit,
    startEdit,
    checkItemMark,
    choosePhoto,
    saving,
    save: () => run(save),
  }
}
