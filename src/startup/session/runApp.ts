import { back, onBackButton, Priority } from '@/platform'
import { startApp } from './signIn'

export async function runApp(): Promise<void> {
  onBackButton(Priority.app, back)
  await startApp()
}
