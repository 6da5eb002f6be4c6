/*
 * Serves the sign-in and registration forms and handles their submission. A GET shows the form; a
 * POST checks it and either shows it again with an error or gives the account id to the library,
 * which continues the authorization request. Both need a running interaction, which the library
 * recognizes by its cookie.
 */
import { randomUUID } from 'node:crypto'
import type { IncomingMessage } from 'node:http'
import { text } from 'node:stream/consumers'

import type { Middleware } from 'koa'
import type { Provider } from 'oidc-provider'
import * as z from 'zod'

import { accounts, findAccount, hashPassword, passwordMatches } from '../accounts/accounts'
import type { Store } from '../store'
import { errorPage, registrationPage, signInPage, type SignInForm } from './pages'

async function readForm(request: IncomingMessage): Promise<Record<string, string>> {
  // If a field is sent twice, the last value wins.
  return Object.fromEntries(new URLSearchParams(await text(request)))
}

/**
 * Unknown fields are refused as well. The messages are shown to people as they are.
 */
const registration = z.strictObject({
  firstName: z.string().trim().min(1, 'Укажите имя'),
  lastName: z.string().trim().min(1, 'Укажите фамилию'),
  email: z.email('Проверьте email'),
  password: z.string().min(8, 'Пароль должен быть не короче 8 символов'),
})

type Answer = { accountId: string } | { error: string }

function signIn({ email = '', password = '' }: Record<string, string>): Answer {
  const account = findAccount(email)
  // One message for both cases, so the answer does not reveal whether the email has an account.
  if (!account || !passwordMatches(account, password)) return { error: 'Неверный email или пароль' }
  return { accountId: account.id }
}

async function register(store: Store, form: Record<string, string>): Promise<Answer> {
  // The email is trimmed beforehand because its schema only validates; a missing one stays
  // undefined and fails.
  const { data, error } = registration.safeParse({ ...form, email: form.email?.trim() })
  if (error) return { error: error.issues[0]?.message ?? 'Проверьте поля' }

  const accountId = randomUUID()
  let isTaken = false
  await store.transaction(async () => {
    // Looked up in the same transaction as the write, so the check and the new account belong
    // together. The variable outside carries the result to the answer.
    isTaken = findAccount(data.email) !== undefined
    if (isTaken) return false
    // Takes the plain password out, so that only its hash goes into the row.
    const { password, ...account } = data
    accounts.put({
      id: accountId,
      ...account,
      passwordHash: hashPassword(password),
      isClient: false,
    })
    return true
  })
  return isTaken ? { error: 'Аккаунт с таким email уже есть' } : { accountId }
}

/** The pages on which people sign in or register before the library sends them back. */
export function signInPages(provider: Provider, store: Store, application: string): Middleware {
  return async (context, next) => {
    if (!context.path.startsWith('/sign-in/')) return next()

    context.type = 'html'
    context.set('Cache-Control', 'no-store')
    // Fails when the interaction's cookie is missing or its record has expired, for instance after
    // a completed sign-in; that becomes the error page.
    const details = await provider.interactionDetails(context.req, context.res).catch(() => null)
    if (!details) {
      context.status = 400
      context.body = errorPage(application, 'Эта страница входа уже использована или устарела.')
      return undefined
    }

    const { params } = details
    // The query wins over the original request, so the links between the two forms work even if
    // the application asked for registration.
    const isRegistration = (context.query.screen ?? params.screen) === 'registration'
    const page = isRegistration ? registrationPage : signInPage
    if (context.method !== 'POST') {
      const email = typeof params.login_hint === 'string' ? params.login_hint : ''
      context.body = page({ email })
      return undefined
    }

    const form = await readForm(context.req)
    const answer = isRegistration ? await register(store, form) : signIn(form)
    if ('error' in answer) {
      // The order matters: the form replaces the empty email, and the error comes last so that no
      // form field can replace it.
      const entered: SignInForm = { email: '', ...form, error: answer.error }
      context.body = page(entered)
      return undefined
    }
    // Remembering makes the session cookie outlast the browser's closing.
    const login = { accountId: answer.accountId, remember: true }
    const target = await provider.interactionResult(context.req, context.res, { login })
    // Set before redirect, which keeps a redirect status already chosen. With 303 the browser
    // follows with a GET instead of posting the password again.
    context.status = 303
    context.redirect(target)
    return undefined
  }
}
