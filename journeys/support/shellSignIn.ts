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

/** Browsers tell nobody of a redirect that leads out of them, so each one becomes a page of its own. */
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

/** The window in which a shell shows the pages of the identity server. */
export class SignInWindow {
  private constructor(
    readonly page: Page,
    /** The answer with which the identity server leads back. */
    private readonly answer: Promise<string>,
    private readonly shell: Shell,
    private readonly settle: (callbackUrl: string | null) => void,
  ) {}

  /** Opens with whatever is pressed for it. */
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
    // A browser of its own: the application stays in sight, as no page does behind another one.
    const window = await browser.newPage()
    const answer = followToCallback(window)
    await window.goto(url)
    return new SignInWindow(window, answer, shell, settle)
  }

  /** The identity server sends the person back to the application. */
  async leadBack(): Promise<void> {
    const callbackUrl = await this.answer
    await this.page.close()
    this.settle(callbackUrl)
    if (this.shell.platform === 'android')
      await this.shell.tell('App.appUrlOpen', { url: callbackUrl })
  }

  /** The person changes their mind. */
  async close(): Promise<void> {
    await this.page.close()
    this.settle(null)
    if (this.shell.platform === 'android') await this.shell.tell('Browser.browserFinished')
  }
}

/** On a page with the button. */
export async function signInToShell(fixtures: Fixtures, email: string): Promise<void> {
  const press = () => fixtures.page.getByRole('button', { name: 'Войти' }).click()
  const window = await SignInWindow.open(fixtures, press)
  await window.page.getByLabel('Email').fill(email)
  await window.page.getByLabel('Пароль').fill(PASSWORD)
  await window.page.getByRole('button', { name: 'Войти' }).click()
  await window.leadBack()
}
