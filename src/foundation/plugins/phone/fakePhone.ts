import type { PhoneBridge } from './bridge'

/** What a native action does: by default it succeeds with null. */
export type FakeAnswer = { result: unknown } | { error: unknown } | 'never'

export interface FakePhoneOptions {
  platform?: PhoneBridge['platform']
  version?: string
  isCashRegister?: boolean
  services: string[]
  /** By "Service.action". */
  answers?: Record<string, FakeAnswer>
}

export interface FakePhone {
  answers: Record<string, FakeAnswer>
  /** The arguments of each call of "Service.action" so far. */
  callsOf(action: string): unknown[][]
  emit(event: string, payload?: unknown): void
}

declare global {
  interface Window {
    fakePhone: FakePhone
  }
}

/** A native shell for tests. It uses nothing outside itself, so journeys can run it in the page. */
export function installFakePhone(options: FakePhoneOptions): FakePhone {
  const { platform = 'android', version = '13', isCashRegister, services } = options
  const answers: Record<string, FakeAnswer> = {
    'App.ready': { result: { model: 'TZ-M9', version, isCashRegister } },
    ...options.answers,
  }
  const calls: { name: string; args: unknown[] }[] = []
  const listeners = new Set<{ name: string; hear: (payload: never) => void }>()

  window.phoneBridge = {
    platform,
    services,
    exec(success, error, service, action, args) {
      const name = `${service}.${action}`
      calls.push({ name, args: JSON.parse(JSON.stringify(args)) })
      const answer = answers[name] ?? { result: null }
      if (answer === 'never') return
      if ('error' in answer) error(answer.error)
      else success(answer.result as never)
    },
    on(service, event, hear) {
      const listener = { name: `${service}.${event}`, hear }
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }

  window.fakePhone = {
    answers,
    callsOf: (action) => calls.filter(({ name }) => name === action).map(({ args }) => args),
    emit(event, payload) {
      for (const { name, hear } of [...listeners]) if (name === event) hear(payload as never)
    },
  }
  return window.fakePhone
}
