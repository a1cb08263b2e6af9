import { prodDomainList, type ServerLine } from '@/core/domains'
import { localStore } from '@/core/keyValueStore'
import { selectServer, ServerConfig } from '@/core/serverConfig'

/** The line that the user last chose, else the first. Nothing in a build that offers no choice. */
export function chosenServerLine(): ServerLine | undefined {
  const name = localStore.get('userLineEnName')
  return prodDomainList.find(({ lineEnName }) => lineEnName === name) ?? prodDomainList[0]
}

export function takeServerLine({ lineEnName, configList }: ServerLine): void {
  for (const { configKey, configValue } of configList) ServerConfig[configKey] = configValue
  selectServer('webServer')
  localStore.set('userLineEnName', lineEnName)
}
