import { computed, ref } from 'vue'
import { AppContext } from '@/foundation/core/appContext'
import { unlessFailed } from '@/foundation/core/http'
import { identified } from '@/foundation/core/http/identified'
import { isOn } from '@/foundation/core/numbers/flags'
import { isEX } from '@/foundation/core/serverConfig'
import { defineWindow, toastShow, useLoad, useSave, whileHere } from '@/foundation/platform'
import { getSmConfigList, getSmsAccountInfo, setSmConfig } from '../api'
import type { SmsConfig } from '../types'

const openSmsInfoEditModal = defineWindow(() => import('./AccountWindow.vue'))

/** The values of a member, each once, in the order in which they first occur. */
const inOrder = (configs: readonly SmsConfig[], member: 'category' | 'type') => [
  ...new Set(configs.map((config) => config[member])),
]

/** The messages by category, and in each by type. */
const grouped = (configs: readonly SmsConfig[]) =>
  inOrder(configs, 'category').map((category) => {
    const own = configs.filter((config) => config.category === category)
    const types = inOrder(own, 'type').map((type) => {
      const smTemplate = own.filter((config) => config.type === type)
      return { type, name: smTemplate[0]?.name ?? '', smTemplate }
    })
    return { category, types }
  })

/** The messages that other screens send, of which at most one of each type is switched on. */
export function useSmsService() {
  /** Nothing in it when it could not be read: the messages can be switched all the same. */
  const account = useLoad(async () => ({ info: await unlessFailed(getSmsAccountInfo()) }))
  const configs = useLoad(getSmConfigList)
  const { run } = useSave()
  /** The one whose switch is on its way. */
  const switching = ref<number>()
  const smCategory = computed(() => grouped(configs.data.value ?? []))

  async function setState(changed: SmsConfig, state: 0 | 1) {
    const { id } = identified(changed, 'id')
    await setSmConfig(id, state)
    configs.data.value = configs.data.value?.map((config) =>
      config.id === id ? { ...config, state } : config,
    )
  }

  /** What shows as on is what the service has said yes to, so the old one stays until the new is on. */
  const selectTemplate = (config: SmsConfig) =>
    run(async () => {
      switching.value = config.id
      try {
        const held = configs.data.value?.filter(
          ({ id, type, state }) =>
            type !== '' && type === config.type && isOn(state) && id !== config.id,
        )
        const wasOn = isOn(config.state)
        if (!wasOn && isEX())
          toastShow('体验环境短信模板启用后暂不支持发送短信', { duration: 'long' })
        await setState(config, wasOn ? 0 : 1)
        if (!wasOn) for (const other of held ?? []) await setState(other, 0)
        if (wasOn || !isEX()) toastShow('操作成功', { duration: 'short' })
      } finally {
        switching.value = undefined
      }
    })

  async function editAccount() {
    const stored = account.data.value?.info ?? (await whileHere(getSmsAccountInfo()))
    const signName = stored.signName || AppContext.mainCompany?.comName || ''
    const saved = await openSmsInfoEditModal({ account: { ...stored, signName } })
    account.data.value = { info: saved ?? { ...stored, signName } }
  }

  return { account, configs, smCategory, switching, selectTemplate, editAccount }
}
