/*
 * Asks the cloud server to send a client the text message about goods that have left, with name
 * and number packed into one JSON string.
 */
import { diraServices, type Envelope, type SaveTicket } from '@/foundation/core/http'
import { ServerConfig } from '@/foundation/core/serverConfig'

const onCloud = (path: string) => ServerConfig.cloudServer + path

const SMS_TYPE = 'outStoreTips'

export const sendStoreOutSms = (targetName: string, cellphone: string, ticket: SaveTicket) =>
  diraServices.fullPathHttpPost<Envelope>(
    onCloud('/push/mss/sms/zel/sendSms.ac'),
    {},
    { params: { paramJson: JSON.stringify({ type: SMS_TYPE, targetName, cellphone }) }, ticket },
  )
