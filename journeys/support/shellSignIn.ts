import type { APIRequestContext, Browser, Page } from '@playwright/test'

import { PASSWORD } from './session'
import type { Shell } from './shell'

interface Fixtures {
  page: Page
  shell: Shell
  request: APIRequestContext
  browser: Browser
}

const PUBLIC_SERVER = 'https://id.palvano.example'
const CALLBACK = 'palvano://callback'

/** Follows redirects one by one, since a redirect to the shell's own URL scheme can't be observed. */
async function followToCallback(window: Page): Promise<string> {
  return new Promise((resolve) => {
    void window.route('**', async (route) => {
      const response = await route.fetch({ maxRedirects: 0 })
      const { location } = response.headers()
      if (!location) return route.fulfill({ response })
      if (location.startsWith(CALLBACK)) resolve(location)
      const next = location.startsWith(CALLBACK)
        ? ''
        : `location.replace(${JSON.stringify(location)})`
      return route.fulfill({ contentType: 'text/html', body: `<script>${next}</script>` })
    })
  })
}

/** The shell's window with the identity server's pages. */
export class SignInWindow {
  private constructor(
    readonly page: Page,
    /** The address to which the identity server sends people back. */
    private readonly answer: Promise<string>,
    private readonly shell: Shell,
    private readonly settle: (callbackUrl: string | null) => void,
  ) {}

  /** `press` must open the window. */
  static async open(
    { shell, request, browser }: Fixtures,
    press: () => Promise<void>,
  ): Promise<SignInWindow> {
    const { keycloakUrl } = await (await request.get('/config.json')).json()
    let settle = (_callbackUrl: string | null): void => undefined
    const end = new Promise<string | null>((resolve) => (settle = resolve))
    const opening = new Promise<string>((resolve) => {
      shell.answer('Browser.open', ({ url }) =>
        resolve(String(url).replace(PUBLIC_SERVER, keycloakUrl)),
      )
      shell.answer('AuthSession.start', async ({ flow, state, codeChallenge, promptLogin }) => {
        const page = flow === 'register' ? 'registrations' : 'auth'
        const query = new URLSearchParams({
          client_id: 'palvano-auth-client',
          redirect_uri: CALLBACK,
          response_type: 'code',
          scope: 'openid profile email offline_access',
          state: String(state),
          code_challenge: String(codeChallenge),
          code_challenge_method: 'S256',
          ...(promptLogin === true && { prompt: 'login' }),
        })
        resolve(`${keycloakUrl}/realms/palvano/protocol/openid-connect/${page}?${query}`)
        const callbackUrl = await end
        if (callbackUrl) return { callbackUrl }
        throw Object.assign(new Error('The window was closed'), { code: 'CANCELLED' })
      })
    })
    await press()
    const url = await opening
    // In another browser, since the application's page would become hidden behind a new page.
    const window = await browser.newPage()
    const answer = followToCallback(window)
    await window.goto(url)
    return new SignInWindow(window, answer, shell, settle)
  }

  /** Returns to the application with the identity server's answer. */
  async leadBack(): Promise<void> {
    const callbackUrl = await this.answer
    await this.page.close()
    this.settle(callbackUrl)
    if (this.shell.platform === 'android')
      await this.shell.tell('App.appUrlOpen', { url: callbackUrl })
  }

  /** Closes the window without signing in. */
  async close(): Promise<void> {
    await this.page.close()
    this.settle(null)
    if (this.shell.platform === 'android') await this.shell.tell('Browser.browserFinished')
  }
}

/** Call this on a page with the sign-in button. */
export async function signInToShell(fixtures: Fixtures, email: string): Promise<void> {
  const press = () => fixtures.page.getByRole('button', { name: 'Войти' }).click()
  const window = await SignInWindow.open(fixtures, press)
  await window.page.getByLabel('Email').fill(email)
  await window.page.getByLabel('Пароль').fill(PASSWORD)
  await window.page.getByRole('button', { name: 'Войти' }).click()
  await window.leadBack()
}
