/*
 * Ties this device to the signed-in user in the push service and undoes the alias when the session
 * ends. Each call of `setJPush` sets tags and alias at once and registers the device after a
 * delay, while the listeners for pushes are added only on the first call. Failures stay silent, so
 * none of this disturbs the sign-in.
 */
import { onSessionEnd, type UserConfig } from '@/foundation/core/appContext'
import { diraServices, StatusCode, type Envelope } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { pluginProxy, quietly, type PushPlugin } from '@/foundation/plugins'
import { isReceivingPrints } from '../rememberedStates'

const Sequence = { tags: 1, alias: 2 }
/** The service needs a moment after its start before it knows the phone. */
const REGISTER_AFTER_MS = 3000
const QUIET = { ignoreError: true }

let hasRegisterJpush = false
let registering: ReturnType<typeof setTimeout> | undefined

/**
 * Without a registration id there is nothing to register, and it is not tried again until the next
 * `setJPush`.
 */
async function registerDevice(push: PushPlugin): Promise<void> {
  const registrationId = await push.getRegistrationID()
  if (!registrationId) return
  await diraServices.postEncode('/device/registerDevice.ac', { registrationId }, QUIET)
}

async function setTagsAndAlias(push: PushPlugin, { userId, cid }: UserConfig): Promise<void> {
  const reply = await diraServices.post<Envelope<{ tags?: string[] | null } | null>>(
    '/admin/pubuser/getJpushUserTags.ac',
    undefined,
    QUIET,
  )
  const isAnswered = reply.statusCode === StatusCode.success
  // A failed reply falls back to the company's tag, whereas a successful one without tags leaves
  // the tags untouched.
  const tags = isAnswered ? reply.object?.tags : [ServerConfig.jpushCidPrefix + cid]
  if (tags?.length) void quietly(push.setTags({ sequence: Sequence.tags, tags }))
  await push.setAlias({ sequence: Sequence.alias, alias: ServerConfig.jpushIdPrefix + userId })
}

const ignore = () => undefined

/** Lets the cloud reach this device with the pushes for a user and for her company. */
export function setJPush(user: UserConfig): void {
  const { push } = pluginProxy
  if (!push) return
  void quietly(push.setDebugMode(false))
  registering = setTimeout(() => registerDevice(push).catch(ignore), REGISTER_AFTER_MS)
  setTagsAndAlias(push, user).catch(ignore)
  // The remote print station stays off until its screen turns it on.
  isReceivingPrints.value = false

  if (hasRegisterJpush) return
  hasRegisterJpush = true
  // Loaded when a push first arrives, which keeps the receiver out of the initial load.
  const receiver = () => import('./receivePush')
  push.onReceive(async (notification) => (await receiver()).receivePush(notification))
  push.onOpen(async (notification) => (await receiver()).openPush(notification))
}

onSessionEnd(() => {
  // A sign-out within the three seconds must also cancel the registration still waiting.
  clearTimeout(registering)
  void quietly(pluginProxy.push?.deleteAlias({ sequence: Sequence.alias }))
})
