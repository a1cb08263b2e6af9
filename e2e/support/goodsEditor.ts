import type { App } from './app'
import { choose, tap } from './controls'

/** Saves in an editor that was opened over the home screen. */
export async function save(app: App): Promise<void> {
  await tap(app.screen, '保存')
  await app.expectState('eventmenu.main')
}

export async function addSpec(app: App, spec: string, values: string[]) {
  await tap(app.window, /添加规格/)
  await choose(app, spec)
  for (const value of values) await tap(app.window.getByRole('region', { name: spec }), value)
}
