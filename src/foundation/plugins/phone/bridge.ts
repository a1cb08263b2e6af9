import type { Device } from '@/foundation/core/device'
import { PluginError } from '../pluginError'
import type { Release } from '../types'

/**
 * What the native shell puts on the page before the app's scripts run. Arguments and answers are
 * JSON values, with bytes as Base64.
 */
export interface PhoneBridge {
  platform: Exclude<Device['platform'], 'browser'>
  /** The native services that this shell was built with. */
  services: readonly string[]
  /** Answers once, through one of the two handlers. */
  exec(
    success: (result: never) => void,
    error: (reason: unknown) => void,
    service: string,
    action: string,
    args: unknown[],
  ): void
  /** Hears what a service reports by itself. */
  on(service: string, event: string, hear: (payload: never) => void): Release
}

declare global {
  interface Window {
    phoneBridge?: PhoneBridge
  }
}

export interface NativeService {
  call<Result>(action: string, ...args: unknown[]): Promise<Result>
  /** A function that forwards its arguments to the action, in their order. */
  action<Result>(name: string): (...args: unknown[]) => Promise<Result>
  on<Payload>(event: string, hear: (payload: Payload) => unknown): Release
}

/** Gives a plugin when the shell has the native service behind it. */
export type WithService = <Plugin>(
  service: string,
  make: (native: NativeService) => Plugin,
) => Plugin | undefined

/** Calls wait for `ready`, so that nobody has to know whether the shell has finished starting. */
export function nativeService(
  bridge: PhoneBridge,
  service: string,
  ready?: Promise<unknown>,
): NativeService {
  async function call<Result>(action: string, ...args: unknown[]): Promise<Result> {
    await ready
    return new Promise<Result>((resolve, reject) => {
      const fail = (reason: unknown) => reject(new PluginError(reason))
      try {
        bridge.exec(resolve, fail, service, action, args)
      } catch (error) {
        fail(error)
      }
    })
  }

  return {
    call,
    action:
      (name) =>
      (...args) =>
        call(name, ...args),
    on: (event, hear) => bridge.on(service, event, hear),
  }
}

/** JSON has no `undefined`: the native side says null or nothing. */
export async function optional<Value>(answer: Promise<Value | null>): Promise<Value | undefined> {
  return (await answer) ?? undefined
}

/** Where there is nothing, the native side may say null for the list. */
export async function listed<Item>(answer: Promise<Item[] | null>): Promise<Item[]> {
  return (await answer) ?? []
}

export const releaseAll =
  (...releases: Release[]): Release =>
  () =>
    releases.forEach((release) => release())
