import { localStore, sessionStore } from '@/core/keyValueStore'

/** What the device remembers from one start to the next in order to sign in by itself. */
export const storageService = {
  getAccount: () => localStore.get('account') ?? '',
  setAccount: (account: string) => void localStore.set('account', account),

  getPassword: async () => sessionStore.get('password') ?? '',
  /** Takes the password's digest, or the empty text to forget it. */
  setPassword: async (digest: string) => void sessionStore.set('password', digest),

  getDidTutorial: () => localStore.get('didTutorial') === 'true',
  setDidTutorial: () => void localStore.set('didTutorial', 'true'),
}
