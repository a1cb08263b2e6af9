import type { Locator } from '@playwright/test'
import type { App } from './app'

export const field = (place: Locator, name: string) =>
  place.getByRole('textbox', { name, exact: true })

/** The name alone or with the value shown, spaced or not: "数量" finds "数量：3", "出售" "出 售". */
function withAnyValue(name: string): RegExp {
  const signs = [...name].map((sign) => sign.replace(/[.*+?^${}()|[\]\\/]/, '\\$&'))
  return new RegExp(`^${signs.join(' ?')}(：.*)?$`)
}

export const button = (place: Locator, name: string | RegExp) =>
  place.getByRole('button', { name: typeof name === 'string' ? withAnyValue(name) : name })
export const tap = (place: Locator, name: string | RegExp) => button(place, name).click()
export const flip = (place: Locator, name: string) => place.getByRole('switch', { name }).click()
export const choose = (app: App, name: string) =>
  app.window.getByText(name, { exact: true }).click()
