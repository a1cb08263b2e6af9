import { localStore } from '@/foundation/core/keyValueStore'
import { pluginProxy, quietly } from '@/foundation/plugins'

/** What the device remembers from one start to the next in order to sign in by itself. */
export const storageService = {
  getAccount: () => localStore.get('account') ?? '',
  setAccount: (account: string) => void localStore.set('account', account),

  getPassword: async () => (await quietly(pluginProxy.secureStorage.get('password'))) ?? '',
  /** Takes the password's digest, or the empty text to forget it. */
  setPassword: (digest: string) => quietly(pluginProxy.secureStorage.set('password', digest)),

  getDidTutorial: () => localStore.get('didTutorial') === 'true',
  setDidTutorial: () => void localStore.set('didTutorial', 'true'),
}
