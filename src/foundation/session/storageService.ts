import { remembered } from '@/foundation/core/remembered'
import { pluginProxy, quietly } from '@/foundation/plugins'

/** The company's own picture for the next start, as Base64. Empty when it has none. */
export const startPicture = remembered('startPageImgBase64', { for: 'device' })

/** In seconds. */
export const appInstallTime = remembered('appInstallTime', { for: 'device' })

/** The dialling code, without its plus, of whoever last signed in or registered. */
export const lastAreaCode = remembered('areaCode', { for: 'device' })

const account = remembered('account', { for: 'device' })
const didTutorial = remembered('didTutorial', { for: 'device', as: ['true', 'false'] })

/** What the device remembers from one start to the next in order to sign in by itself. */
export const storageService = {
  getAccount: () => account.value ?? '',
  setAccount: (name: string) => void (account.value = name),

  getPassword: async () => (await quietly(pluginProxy.secureStorage.get('password'))) ?? '',
  /** Takes the password's digest, or the empty text to forget it. */
  setPassword: (digest: string) => quietly(pluginProxy.secureStorage.set('password', digest)),

  getDidTutorial: () => didTutorial.value,
  setDidTutorial: () => void (didTutorial.value = true),
}
