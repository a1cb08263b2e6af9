import { createRouterParams, goMicroApp } from './routes'

export interface MicroAppGlobalData {
  appConfig: Record<string, HostConfig>
  globalRouterParams: ReturnType<typeof createRouterParams>
}

/** What the shell hands to each of its apps. */
export interface ShellEnvironment {
  microAppGlobalData: MicroAppGlobalData
  goMicroApp: typeof goMicroApp
}

declare module '@/foundation/core/appContext' {
  /** Present only while the main app runs inside the shell. */
  interface RunContext extends Partial<ShellEnvironment> {}
}

interface HostConfig {
  /** The app is shown while the route begins with this. Later entries lie over earlier ones. */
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
    this.style.cssText = 'position: absolute; top: 0; left: 0; width: 100%; height: 100%'
  }

  async followRoute() {
    this.hidden = !location.hash.slice(1).startsWith(this.config.baseroute)
    if (this.hidden) return
    this.mounting ??= this.config.load().then((mount) => mount(this, this.shell))
    await this.mounting
  }
}

export async function startShell(root: Element, appConfig: Record<string, HostConfig>) {
  customElements.define('micro-app-host', MicroAppHost)
  const microAppGlobalData = { appConfig, globalRouterParams: createRouterParams() }
  const shell = { microAppGlobalData, goMicroApp }
  const hosts = Object.values(appConfig).map((config) => new MicroAppHost(config, shell))
  root.append(...hosts)

  const followRoute = () => Promise.all(hosts.map((host) => host.followRoute()))
  window.addEventListener('popstate', followRoute)
  await followRoute()
}
