import { accepted, diraServices, type Envelope, type RequestOptions } from '../http'
import { isRecord } from '../keyValueStore'
import { ServerConfig, type BusinessConfig, type ConfigItem } from '../serverConfig'
import { decodeConfigValue, encodeConfigValue } from './configValue'

/** Under which kind of device the back end files a document. Some are shared with other clients. */
export const ConfigDevice = { app: 2, shared: 3 } as const

interface UserConfigOptions extends Pick<RequestOptions, 'ignoreError'> {
  /** Null for the few documents that are saved without one. */
  device?: number | null
}

/** Asks the back end for one of the user's documents. Gives its text, or nothing when there is none. */
export async function getUserConfig(
  configKey: string,
  { device = ConfigDevice.app, ignoreError }: UserConfigOptions = {},
): Promise<string | undefined> {
  const reply = await diraServices.post<Envelope<ConfigItem | null | undefined>>(
    '/admin/pubuser/getUserConfig.ac',
    { configKey, device: device ?? undefined },
    { ignoreError },
  )
  return reply.object?.configValue ?? undefined
}

/** The app's own documents, and those that it shares. */
export async function getAllUserConfig(): Promise<ConfigItem[]> {
  const reply = await diraServices.post<Envelope<ConfigItem[] | undefined>>(
    '/admin/pubuser/getUserConfigs.ac',
    { device: ConfigDevice.app },
    { ignoreError: true },
  )
  return accepted(reply) ?? []
}

/** Saves a text as it stands and anything else as JSON. `userConfigData` follows. */
export async function saveOrUpdateUserConfig(
  configKey: string,
  value: unknown,
  { device = ConfigDevice.app, ignoreError }: UserConfigOptions = {},
): Promise<Pick<Envelope, 'content'>> {
  const saved = { configKey, configValue: encodeConfigValue(value) }
  const reply = await diraServices.post<Envelope<ConfigItem>>(
    '/admin/pubuser/saveOrUpdateUserConfigNew.ac',
    { ...saved, device: device ?? undefined },
    { ignoreError },
  )
  accepted(reply, '操作失败')
  const others = ServerConfig.userConfigData.filter((item) => item.configKey !== configKey)
  ServerConfig.userConfigData = [...others, saved]
  return reply
}

/** The text of a document that was loaded at sign-in or saved since. */
export function userConfigText(configKey: string): string | undefined {
  return (
    ServerConfig.userConfigData.find((item) => item.configKey === configKey)?.configValue ??
    undefined
  )
}

/** The same for a document that holds a record. One that is missing or damaged reads as empty. */
export const userConfigRecord = (configKey: string) => recordOf(userConfigText(configKey))

function recordOf(text = ''): Record<string, unknown> {
  const value = decodeConfigValue(text)
  return isRecord(value) ? value : {}
}

/**
 * Changes some of the user's personal settings. They are one document, which is read first: the
 * copy from sign-in may have failed to load, and would then wipe the others. It stands in for a read
 * that is refused, as one of a document that was never saved may be.
 */
export async function saveBusinessConfig(
  changes: BusinessConfig,
  options?: UserConfigOptions,
): Promise<void> {
  const text = await getUserConfig('businessConfig')
  const stored = text === undefined ? ServerConfig.businessConfigValue : recordOf(text)
  const changed = { ...stored, ...changes }
  await saveOrUpdateUserConfig('businessConfig', changed, options)
  ServerConfig.businessConfigValue = { ...ServerConfig.businessConfigValue, ...changed }
}
