import type { PageContext } from '@/foundation/platform/subApps/bridge'
import { createRouterParams, goMicroApp } from './routes'

export interface MicroAppGlobalData {
  appConfig: Record<string, HostConfig>
  globalRouterParams: ReturnType<typeof createRouterParams>
  /** The main app's screen behind the page that another app was last asked to show. */
  pageContext?: PageContext
}

/** What the shell hands to each of its apps. */
export interface ShellEnvironment {
  microAppGlobalData: MicroAppGlobalData
  goMicroApp: typeof goMicroApp
  /** Changes the global data, and tells the apps that listen. */
  setGlobalData(change: Partial<MicroAppGlobalData>): void
  onGlobalData(listener: () => unknown): void
}

interface HostConfig {
  /** The app is loaded when the route first begins with this. The main app has the empty text. */
  baseroute: string
  load(): Promise<(host: Element, shell: ShellEnvironment) => Promise<void>>
}

/** Holds one app, which is loaded when its route is first reached and stays alive from then on. */
class MicroAppHost extends HTMLElement {
  private mounting?: Promise<void>

  constructor(
    private readonly config: HostConfig,
    private readonly shell: ShellEnvironment,
  ) {
    super()
  }

  connectedCallback() {
    // The other apps draw their pages inside the main app's screens.
    this.hidden = this.config.baseroute !== ''
    this.style.cssText = 'position: absolute; top: 0; left: 0; width: 100%; height: 100%'
  }

  async followRoute() {
    if (!location.hash.slice(1).startsWith(this.config.baseroute)) return
    this.mounting ??= this.config.load().then((mount) => mount(this, this.shell))
    await this.mounting.catch((error: unknown) => {
      this.mounting = undefined
      throw error
    })
  }
}

export async function startShell(root: Element, appConfig: Record<string, HostConfig>) {
  customElements.define('micro-app-host', MicroAppHost)
  const microAppGlobalData = { appConfig, globalRouterParams: createRouterParams() }
  const listeners: (() => unknown)[] = []
  const shell: ShellEnvironment = {
    microAppGlobalData,
    goMicroApp,
    setGlobalData(change) {
      Object.assign(microAppGlobalData, change)
      listeners.forEach((listener) => listener())
    },
    onGlobalData: (listener) => void listeners.push(listener),
  }
  const hosts = Object.values(appConfig).map((config) => new MicroAppHost(config, shell))
  root.append(...hosts)

  const followRoute = () => Promise.all(hosts.map((host) => host.followRoute()))
  window.addEventListener('hashchange', followRoute)
  await followRoute()
}
