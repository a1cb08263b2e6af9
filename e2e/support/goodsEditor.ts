import type { App } from './app'
import { tap } from './controls'

/** Saves in an editor that was opened over the home screen. */
export async function save(app: App): Promise<void> {
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.main')
}
