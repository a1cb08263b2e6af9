import type { Device } from '@/foundation/core/device'

/** Read as the browser reads it, which drops blanks and tabs and ignores case. */
function schemeOf(link: string): string | undefined {
  try {
    return new URL(link).protocol.slice(0, -1)
  } catch {
    return undefined
  }
}

/** Frames and the in-app browser take nothing else. */
export const isWebAddress = (link: string) => ['http', 'https'].includes(schemeOf(link) ?? '')

/** These would run code or read files with the app's own rights. */
const FORBIDDEN_SCHEMES = ['javascript', 'vbscript', 'data', 'blob', 'file', 'content']

/** Any other scheme may belong to an app on the phone: the dialler, a map, WeChat. */
export function mayHandToPhone(link: string): boolean {
  const scheme = schemeOf(link)
  return scheme !== undefined && !FORBIDDEN_SCHEMES.includes(scheme)
}

export interface InAppLook {
  toolbarcolor?: string
  /** A back button in the browser's bar, for pages that keep a history of their own. */
  isdefaultgobackbutton?: boolean
}

export function inAppOptions(platform: Device['platform'], look: InAppLook): string {
  if (platform !== 'ios') {
    return 'location=yes,zoom=no,toolbarposition=top, mediaPlaybackRequiresUserAction=yes'
  }
  return [
    'location=no,zoom=no,toolbarposition=top,transitionstyle=crossdissolve',
    'closebuttoncaption=关闭,lefttoright=yes',
    'mediaPlaybackRequiresUserAction=yes,allowInlineMediaPlayback=yes',
    `toolbarcolor=${look.toolbarcolor ?? '#33cbcc'}`,
    ...(look.isdefaultgobackbutton ? ['isdefaultgobackbutton=yes'] : []),
  ].join(',')
}

interface AppLink {
  kind: 'iniframe' | 'inappbrowser' | 'state'
  /** An address, or the name of a state. */
  target: string
}

/** What a link with the app's own scheme asks for. */
export function parseAppLink(link: string, appScheme: string): AppLink | undefined {
  const start = `${appScheme}://`
  const rest = link.startsWith(start) ? link.slice(start.length) : ''
  if (!rest) return undefined
  const kind = (['iniframe', 'inappbrowser'] as const).find((name) => rest.startsWith(`${name}/`))
  return kind ? { kind, target: rest.slice(kind.length + 1) } : { kind: 'state', target: rest }
}
