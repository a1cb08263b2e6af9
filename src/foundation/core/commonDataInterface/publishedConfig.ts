import { getCommonConfigs, getHelpDocumentUrlList } from '.'
import { ServerConfig } from '../serverConfig'
import { untilItSucceeds } from '../http/untilItSucceeds'

/** What the maker publishes for all users is read once in a run, when it is first needed. */
export const { loaded: helpDocumentsLoaded } = untilItSucceeds(async () => {
  ServerConfig.helpDocumentListUrl = await getHelpDocumentUrlList()
})

export const { loaded: commonConfigLoaded } = untilItSucceeds(async () => {
  ServerConfig.commonConfig = await getCommonConfigs()
})
