import { getChannel } from '@/foundation/core/log'
import { ServerConfig } from '@/foundation/core/serverConfig'
import { versionCompare } from '@/foundation/core/text/versions'

/** Whether the AI assistant stays hidden, because this store is still reviewing this version. */
export function verifyAiAssistant(): boolean {
  const { aiAssistantVersionVerify: approved, aiAssistantChannelVerify } = ServerConfig.commonConfig
  if (!approved || !aiAssistantChannelVerify?.includes(getChannel())) return false
  return versionCompare(ServerConfig.innerAppVersion, approved) > 0
}
