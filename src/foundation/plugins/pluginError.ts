import { isRecord } from '@/foundation/core/keyValueStore'

/** How a device fails. The message is the device's own, and may be empty. */
export class PluginError extends Error {
  override readonly name = 'PluginError'
  readonly code?: number

  /** The native side reports a text, a number, or a record of both. */
  constructor(reason?: unknown) {
    const told = isRecord(reason) ? reason : { message: reason, code: reason }
    // A POS terminal calls its message `reason`.
    const { code, message = 'reason' in told ? told.reason : undefined } = told
    super(typeof message === 'string' ? message : '')
    this.code = typeof code === 'number' ? code : undefined
  }
}

/** What the device said of its failure, if anything. */
export const pluginMessage = (error: unknown) => (error instanceof PluginError ? error.message : '')

export const pluginCode = (error: unknown) =>
  error instanceof PluginError ? error.code : undefined

/** For a call whose failure changes nothing for the user, and for a plugin that is absent. */
export async function quietly<Result>(call?: Promise<Result>): Promise<Result | undefined> {
  try {
    return await call
  } catch (error) {
    if (error instanceof PluginError) return undefined
    throw error
  }
}
