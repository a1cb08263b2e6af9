export * from './companyConfig'
export * from './remoteDocuments'
export * from './userConfig'
export { isSwitchedOn } from './configValue'
