import { expect, type Locator, type Page } from '@playwright/test'
import { passwordDigest } from '@/foundation/core/password'
import type { ParamsArgument, ScreenName } from '@/foundation/platform/screens'
import type { Shops } from '../../backend/frame/area'
import type { Server } from '../../backend/server'
import { ACCOUNTS, type AccountName } from '../../backend/session/accounts'

interface Account {
  userName: string
  password: string
}

/** The app in a browser, as journeys, the bench and the screenshots drive it. */
export class App {
  /** The screen that is shown, without its windows. */
  readonly screen: Locator
  /** The topmost window of that screen. */
  readonly window: Locator
  /** The topmost alert, confirmation or prompt. */
  readonly dialog: Locator
  readonly toast: Locator
  readonly address: string

  constructor(
    readonly page: Page,
    readonly server: Server,
    readonly shops: Shops,
  ) {
    this.address = server.address
    this.screen = page.locator('.screen--shown > .screen__content')
    this.window = page.locator('.screen--shown > .window-frame').last()
    this.dialog = page.getByRole('alertdialog').last()
    this.toast = page.locator('.van-toast')
  }

  async start(): Promise<void> {
    await this.page.goto(this.address)
    await expect(this.screen).toBeVisible()
  }

  /** Makes every start that of a phone that knows the user, and on which she has agreed to the terms. */
  async rememberAccount(account?: AccountName | Account) {
    const { userName, password }: Account =
      typeof account === 'string' ? ACCOUNTS[account] : (account ?? { userName: '', password: '' })
    const remembered = { userName, digest: password && passwordDigest(password) }
    return this.page.addInitScript(({ userName, digest }) => {
      localStorage.setItem('didTutorial', 'true')
      localStorage.setItem('isReadAndAgree', 'true')
      localStorage.setItem('isAutoOpenReadAndAgreePopup', 'true')
      localStorage.setItem('account', userName)
      sessionStorage.setItem('password', digest)
    }, remembered)
  }

  async startAsKnown(account?: AccountName | Account): Promise<void> {
    const planting = await this.rememberAccount(account)
    await this.start()
    await planting.dispose()
  }

  /** From registration, where a start without a session ends, to the sign-in screen. */
  async goToSignIn(): Promise<void> {
    await this.screen.getByRole('button', { name: '直接登录' }).click()
    await this.expectState('signin')
  }

  /** Ends on the home screen, with all configuration loaded. */
  async signIn(account: AccountName | Account | 'demo' = 'owner'): Promise<void> {
    await this.startAsKnown(account === 'demo' ? undefined : account)
    if (account === 'demo') await this.screen.getByRole('button', { name: '体验' }).click()
    await this.expectState('eventmenu.main')
    await this.page.evaluate(() => window.corvio.configurationLoaded())
    // Otherwise home's own requests would race with what the journey does next.
    await expect(this.screen.locator('.figures')).toHaveAttribute('aria-busy', 'false')
    // Every visitor of the demonstration is a newcomer, and gets the guide.
    if (account === 'demo') await this.window.getByRole('button', { name: '我知道了' }).click()
  }

  /** Opens a state over the current screen, under the same checks as a tap. */
  async open<Name extends ScreenName>(name: Name, ...[params]: ParamsArgument<Name>) {
    const target = JSON.stringify([name, params])
    await this.page.evaluate((sent) => {
      const [state, given]: [string, object | null] = JSON.parse(sent)
      return window.corvio.go(state, given ?? {})
    }, target)
  }

  async expectState(name: ScreenName): Promise<void> {
    await expect(this.page.locator('.screen--shown')).toHaveAttribute('data-state', name)
  }

  /** Waits until the screen shows what it has loaded, as a picture of it should. */
  async settle(): Promise<void> {
    const unfinished = this.page.locator(
      '.busy, .screen--shown .skeleton, .screen--shown .van-button--loading',
    )
    const isQuiet = async () => this.server.isQuietFor(200) && (await unfinished.count()) === 0
    // On a busy machine that may take as long as a journey has.
    await expect.poll(isQuiet, { intervals: [20, 50], timeout: 90_000 }).toBe(true)
  }

  /** An editor then goes on without a network, and asks for no more scripts of its own. */
  async loadWindows(): Promise<void> {
    await this.page.waitForFunction(() => window.corvio.areWindowsAhead())
  }

  /** The phone's back button. */
  async pressBack(): Promise<void> {
    await this.page.evaluate(() => void window.corvio.pressBack())
  }

  /** Checks what the dialog says and taps one of its buttons. */
  async answer(message: string | RegExp, button = '确定'): Promise<void> {
    await expect(this.dialog).toContainText(message)
    await this.dialog.getByRole('button', { name: button, exact: true }).click()
  }

  /** The next request to this path never reaches the back end. */
  async loseNextRequest(path: string): Promise<void> {
    await this.page.route(
      (url) => url.pathname.endsWith(path),
      (route) => route.abort(),
      { times: 1 },
    )
  }

  /** The next request to this path is carried out, but its answer never arrives. More may break then. */
  async loseNextAnswer(path: string, breakMore?: () => Promise<void>): Promise<void> {
    await this.page.route(
      (url) => url.pathname.endsWith(path),
      async (route) => {
        await route.fetch()
        await breakMore?.()
        await route.abort()
      },
      { times: 1 },
    )
  }
}
