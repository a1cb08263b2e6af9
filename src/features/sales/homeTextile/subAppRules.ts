/**
 * What the rules below judge a phone by, checked in turn from system version to browser engine, so
 * that the first one failed gives the message.
 */
interface WebViewFacts {
  androidVersion?: number
  iosVersion?: number
  hasCustomElements: boolean
  userAgent: string
}

function excludeAndroidWebview({ androidVersion, userAgent }: WebViewFacts): boolean {
  // Without "Chrome/" in the user agent this is NaN, and NaN < 66 is false, so an unknown version
  // is not refused.
  const chromeVersion = Number(/Chrome\/(\d+)/.exec(userAgent)?.[1])
  return androidVersion !== undefined && chromeVersion < 66
}

/** Why this phone cannot show the pages of the second sub-app, if it cannot. */
export function subAppRefusal(facts: WebViewFacts): string | undefined {
  // A version that is not known counts as Infinity and passes its check.
  const { androidVersion = Infinity, iosVersion = Infinity } = facts
  if (androidVersion < 8) return '请升级至安卓版本8.0以上体验该功能！'
  if (iosVersion < 12) return '请使用ios12以上的软件版本体验该功能！'
  if (!facts.hasCustomElements)
    return '设备版本过低，请使用安卓版本8.0或苹果ios12的设备体验该功能！'
  if (excludeAndroidWebview(facts)) return '设备浏览器版本内核过低，可联系客服协助升级！'
  return undefined
}
