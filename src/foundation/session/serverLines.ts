import { prodDomainList, type ServerLine } from '@/foundation/core/domains'
import { remembered } from '@/foundation/core/remembered'
import { selectServer, ServerConfig } from '@/foundation/core/serverConfig'

const chosenLine = remembered('userLineEnName', { for: 'device' })

/** The line that the user last chose, else the first. Nothing in a build that offers no choice. */
export function chosenServerLine(): ServerLine | undefined {
  const name = chosenLine.value
  return prodDomainList.find(({ lineEnName }) => lineEnName === name) ?? prodDomainList[0]
}

export function takeServerLine({ lineEnName, configList }: ServerLine): void {
  for (const { configKey, configValue } of configList) ServerConfig[configKey] = configValue
  selectServer('webServer')
  chosenLine.value = lineEnName
}
