import type { AppPlugin } from '@capacitor/app'
import type { BrowserPlugin } from '@capacitor/browser'

import { isCallbackUrl } from './callbackUrl'

/** The iPhone shell's sign-in window, which builds the identity server's address itself. */
export interface AuthSession {
  start: (options: {
    flow: 'login' | 'register'
    state: string
    codeChallenge: string
    uiLocale: 'ru'
    promptLogin?: true
  }) => Promise<{ callbackUrl: string }>
  cancel: () => Promise<void>
}

export interface SignInPlugins {
  app: Pick<AppPlugin, 'addListener'>
  browser: Pick<BrowserPlugin, 'addListener' | 'open' | 'close'>
  authSession: AuthSession
}

/** Long enough for a registration, which includes confirming an e-mail. */
const PATIENCE = 30 * 60_000
/** Some phones report the closed window before the answer that closed it; milliseconds to wait for it. */
const GRACE = 800

export class SignInError extends Error {
  override name = 'SignInError'

  constructor(
    message: string,
    readonly code: string,
  ) {
    super(message)
  }
}

let closeBrowser = (): void => undefined

/** Closes an open window without a sign-in, for example when a link from a letter leads elsewhere. */
export function closeSignInWindow({ authSession }: Pick<SignInPlugins, 'authSession'>): void {
  closeBrowser()
  void authSession.cancel().catch(() => undefined)
}

/** Opens the page in the shell's browser. Resolves to the callback address. */
export async function openInBrowser(url: string, { app, browser }: SignInPlugins): Promise<string> {
  let settle = (_url: string): void => undefined
  let fail = (_error: SignInError): void => undefined
  const answer = new Promise<string>((resolve, reject) => {
    settle = resolve
    fail = reject
  })
  const cancel = (): void => fail(new SignInError('authentication cancelled', 'CANCELLED'))
  closeBrowser = cancel
  let grace: ReturnType<typeof setTimeout> | undefined
  const patience = setTimeout(() => {
    fail(new SignInError('authentication timed out', 'TIMEOUT'))
  }, PATIENCE)
  const listeners = await Promise.all([
    app.addListener('appUrlOpen', ({ url: opened }) => {
      if (isCallbackUrl(opened)) settle(opened)
    }),
    browser.addListener('browserFinished', () => {
      clearTimeout(grace)
      grace = setTimeout(cancel, GRACE)
    }),
  ])
  try {
    await browser.open({ url })
    return await answer
  } finally {
    clearTimeout(patience)
    clearTimeout(grace)
    for (const listener of listeners) void listener.remove().catch(() => undefined)
    void browser.close().catch(() => undefined) // it may have closed by itself
  }
}

export async function openAuthSession(
  options: Parameters<AuthSession['start']>[0],
  { authSession }: SignInPlugins,
): Promise<string> {
  let patience: ReturnType<typeof setTimeout> | undefined
  const timeout = new Promise<never>((_, reject) => {
    patience = setTimeout(() => {
      void authSession.cancel().catch(() => undefined)
      reject(new SignInError('authentication timed out', 'TIMEOUT'))
    }, PATIENCE)
  })
  try {
    const { callbackUrl } = await Promise.race([authSession.start(options), timeout])
    if (isCallbackUrl(callbackUrl)) return callbackUrl
    throw new SignInError('Некорректный ответ входа', 'INVALID_CALLBACK')
  } finally {
    clearTimeout(patience)
  }
}
