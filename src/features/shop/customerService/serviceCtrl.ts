import { reactive, ref, shallowRef } from 'vue'
import { getAllStaff } from '@/domain/company/api'
import type { Saler } from '@/domain/company/types'
import { getCompanyConfigByKey } from '@/foundation/core/commonDataInterface'
import { withOwnChanges, withOwnTicks } from '@/foundation/core/collections/records'
import { accepted, RequestError, unlessFailed } from '@/foundation/core/http'
import { isRecord } from '@/foundation/core/keyValueStore'
import { parseJson } from '@/foundation/core/text/texts'
import { messageOf, toastShow, useLoad, useSave, withSpinner } from '@/foundation/platform'
import { addPictures } from '@/foundation/services'
import { setCompanyConfig } from '../configApi'
import { boundUserIds, isServiceLink, withBoundUsers } from '../rules/serviceAccounts'
import type { ImUserRecord } from '../settingsTypes'
import { getImUser, updateTimUser } from './api'

export const TOOLS = [
  { value: '1', text: 'Corvio客服', note: '员工在本应用里回复顾客' },
  { value: '2', text: '企业微信客服', note: '顾客转到企业微信咨询' },
  { value: '0', text: '不使用客服' },
]

const boundIn = ({ timUserList }: ImUserRecord) => boundUserIds(timUserList ?? [])

export function useCustomerService() {
  /** Empty until it is known. */
  const configValue = ref('')
  const workWeixinConfig = reactive({ workWeixinId: '', workWeixinKfUrl: '' })
  const optionList = shallowRef<Saler[]>()
  const imUser = shallowRef<ImUserRecord>()
  const marked = ref<number[]>([])
  const edit = ref(false)

  let opened: ImUserRecord = {}
  function takeImUser(record?: ImUserRecord) {
    opened = record ?? {}
    imUser.value = record
    marked.value = boundIn(opened)
  }

  const loadStaff = async () => (optionList.value = await getAllStaff())
  const loadImUser = async () => takeImUser(await getImUser())
  const loadTool = async () =>
    (configValue.value = String((await getCompanyConfigByKey('useTzIm'))?.configValue || '1'))

  async function loadSettings() {
    try {
      await loadTool()
    } catch (error) {
      toastShow(messageOf(error))
    }
    const stored = await unlessFailed(getCompanyConfigByKey('workWeixinKefu'))
    const kefu = parseJson(String(stored?.configValue ?? ''))
    if (!isRecord(kefu)) return
    workWeixinConfig.workWeixinId = String(kefu.workWeixinId ?? '')
    workWeixinConfig.workWeixinKfUrl = String(kefu.workWeixinKfUrl ?? '')
  }

  const load = useLoad(async () => {
    await Promise.all([unlessFailed(loadStaff()), unlessFailed(loadImUser()), loadSettings()])
    return true
  })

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

  async function setTzIm() {
    const record = imUser.value
    // Without the rest of it, a save would empty what the cloud keeps.
    if (!record)
      throw new RequestError('refused', { message: '客服资料加载失败，请重新进入后再保存' })
    // A colleague may have bound others meanwhile, or changed the picture.
    const stored = (await getImUser()) ?? record
    const bound = withOwnTicks(boundIn(stored), boundIn(opened), marked.value)
    const changed = {
      ...withOwnChanges(stored, opened, record),
      timUserList: withBoundUsers(stored.timUserList ?? [], bound),
    }
    takeImUser(accepted(await updateTimUser(changed), '保存失败!') ?? changed)
    edit.value = false
  }

  async function saveTool() {
    if (!configValue.value) await loadTool()
    const tool = await setCompanyConfig('useTzIm', configValue.value)
    if (tool === '1') await setTzIm()
    if (tool === '2') {
      const { workWeixinKfUrl: link } = workWeixinConfig
      if (link && !isServiceLink(link)) return toastShow('保存失败!')
      await setCompanyConfig('workWeixinKefu', JSON.stringify(workWeixinConfig))
    }
    toastShow('保存成功!')
  }

  const { saving, run } = useSave()

  /** The picture that buyers see of the service. It is stored with the rest. */
  async function choosePhoto() {
    const [picture] = await addPictures({ module: 'customerService', max: 1 })
    if (picture && imUser.value) imUser.value = { ...imUser.value, iconUrl: picture.url }
  }

  return {
    ...{ load, configValue, workWeixinConfig, optionList, imUser, marked, edit },
    ...{ startEdit, checkItemMark, choosePhoto, saving },
    save: () => run(() => withSpinner(saveTool())),
  }
}
