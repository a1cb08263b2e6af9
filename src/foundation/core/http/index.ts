export { diraServices, onRequestFailure, type RequestOptions } from './diraServices'
export {
  type FormFields,
  getArrayParam,
  givenFields,
  withoutEmptyFields,
  withQuery,
} from './formBody'
export { HttpActionConstant } from './httpActionConstant'
export { isOwnServer, onSessionRefused, pauseInSession, sendRequest } from './httpClient'
export * from './replies'
export { forgetListsIfRefused } from './replyCache'
export { loggedAddress } from './requestLog'
export {
  accepted,
  failingWith,
  figuresOf,
  hasStatusCode,
  ifAccepted,
  ifFound,
  isDropped,
  isRefused,
  isRequestFailure,
  listOf,
  objectOf,
  RequestError,
  unlessFailed,
  unlessForbidden,
  unlessRefused,
} from './requestError'
export { momentOf, newSaveKey, type SaveKeys, type SaveTicket, settleTicket } from './saveOnce'
