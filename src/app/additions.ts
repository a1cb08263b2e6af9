import type { automation } from './automation'
import type { ShellEnvironment } from './shell/shell'

declare module '@/foundation/core/appContext' {
  /** Present only while the main app runs inside the shell. */
  interface RunContext extends Partial<ShellEnvironment> {}
}

declare global {
  interface Window {
    corvio: typeof automation
  }
}
