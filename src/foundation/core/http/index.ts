export { diraServices, onRequestFailure, type RequestOptions } from './diraServices'
export { getArrayParam, withoutEmptyFields, withQuery } from './formBody'
export { HttpActionConstant } from './httpActionConstant'
export { isOwnServer, pauseInSession, sendRequest } from './httpClient'
export * from './replies'
export { loggedAddress } from './requestLog'
export {
  accepted,
  failingWith,
  hasStatusCode,
  isDropped,
  isRefused,
  isRequestFailure,
  RequestError,
  unlessFailed,
  unlessRefused,
} from './requestError'
export { newSaveKey, type SaveKeys, type SaveTicket, settleTicket } from './saveOnce'
