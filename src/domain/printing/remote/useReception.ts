/*
 * Keeps the user's setting for remote prints, stored on the server, in step with the device flag
 * that the inbox obeys. `read` and `openRemotePrint` both end in `follow`, which copies `isOn` to
 * the device and, when on, calls `onSwitchedOn`.
 */
import { computed, ref } from 'vue'
import { accepted, diraServices, type Envelope } from '@/foundation/core/http'
import { reportFailure, showConfirm, toastShow, useSave } from '@/foundation/platform'
import { isReceivingPrints } from '@/foundation/services/rememberedStates'

const configKey = 'receiveRemoteOrderPrint'

type ConfigReply = Envelope<{ id: number; configValue: unknown }>

/** The user's switch for receiving remote prints. The device follows it. */
export function useReception(onSwitchedOn: () => unknown) {
  const isOn = ref(false)
  const reading = ref(false)
  let id: number | undefined

  function follow() {
    isReceivingPrints.value = isOn.value
    if (isOn.value) void onSwitchedOn()
  }

  async function read() {
    reading.value = true
    try {
      const reply = await diraServices.post<ConfigReply>('/admin/pubuser/getUserConfig.ac', {
        configKey,
      })
      const stored = accepted(reply, '获取配置失败')
      // The id of the stored setting is sent along by `save`; it is `undefined` while none is
      // known.
      id = stored?.id ?? undefined
      // Without a stored value the switch stays as it was.
      if (stored?.configValue != null) isOn.value = stored.configValue === 'true'
    } catch (error) {
      reportFailure(error)
    }
    reading.value = false
    // This also runs after a failed read, with the former value of `isOn`.
    follow()
  }

  async function save(configValue: boolean) {
    const path = '/admin/pubuser/saveOrUpdateUserConfigNew.ac'
    const reply = await diraServices.post<ConfigReply>(path, { id, configKey, configValue })
    id = accepted(reply, '操作失败')?.id ?? id
    // Set only once the reply is accepted, so a refused save leaves the switch unchanged.
    isOn.value = configValue
    if (reply.content) toastShow(reply.content, { duration: 'short' })
  }

  const { saving, run } = useSave()

  async function openRemotePrint(isWanted?: boolean) {
    const question = '关闭接收远程打印消息可能会错过重要单据哦，确定关闭吗？'
    const options = { title: '温馨提示！', buttons: ['取消', '确认'] } as const
    if (!isWanted && !(await showConfirm(question, options))) return
    // The device receives from here on, so requests that arrive during the save are not dropped.
    // `follow` then sets the flag to what `isOn` really became.
    if (isWanted) isReceivingPrints.value = true
    await run(() => save(!!isWanted))
    follow()
  }

  return { isOn, isBusy: computed(() => reading.value || saving.value), read, openRemotePrint }
}
