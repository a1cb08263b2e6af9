import { back, onBackButton, Priority } from '@/platform'
import { holdScreensUntilConfigured } from './afterLogin'
import { startApp } from './signIn'

export async function runApp(): Promise<void> {
  onBackButton(Priority.app, back)
  holdScreensUntilConfigured()
  await startApp()
}
