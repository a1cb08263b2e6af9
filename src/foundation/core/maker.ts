/** How the app reaches its maker. Each is a setting of the build. */
export const maker = {
  /** How the app names itself to other apps. */
  appName: 'Corvio',
  bundleId: String(import.meta.env.VITE_BUNDLE_ID ?? 'com.tavrel.corvio'),
  servicePhone: String(import.meta.env.VITE_SERVICE_PHONE ?? '400-000-0000'),
  /** The online customer service's channel, and the WeChat company that it belongs to. */
  serviceChannel: String(import.meta.env.VITE_SERVICE_CHANNEL ?? ''),
  serviceCorpId: String(import.meta.env.VITE_SERVICE_CORP_ID ?? ''),
  appStoreId: String(import.meta.env.VITE_APP_STORE_ID ?? ''),
  /** Of the maker's inventory app, which is recommended to clothes shops. */
  inventoryAppStoreId: String(import.meta.env.VITE_INVENTORY_APP_STORE_ID ?? ''),
  /** The users' QQ group, for when the product site does not name it. */
  userGroup: {
    mainInstructionQ: String(import.meta.env.VITE_USER_GROUP ?? ''),
    idKey: String(import.meta.env.VITE_USER_GROUP_KEY ?? ''),
    url: String(import.meta.env.VITE_USER_GROUP_LINK ?? ''),
  },
  /** The back end sends a registration code only to an app that knows it. */
  smsCheckValue: String(import.meta.env.VITE_SMS_CHECK_VALUE ?? 'corvioap'),
  /** Given to a build that is published as a hot update. */
  hotUpdateVersion: String(import.meta.env.VITE_HOT_UPDATE_VERSION ?? ''),
}
