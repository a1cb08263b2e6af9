/**
 * On or off for each kind of push message.
 */
export type PushFlags = Record<'storeInPush' | 'storeOutPush' | 'shopPostReportView', boolean>
