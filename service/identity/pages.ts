/*
 * Renders the HTML that people see while signing in, registering and signing out, plus two tiny
 * pages for hidden frames. Each visible page passes its title and content through page, which adds
 * the shared frame and styles. Values put into the html templates are escaped; only the stylesheet
 * and the library's sign-out form go in raw, because they are markup or CSS already.
 */
import { readFileSync } from 'node:fs'

import { html, raw } from 'hono/html'

/**
 * Read once when the module loads, so a missing stylesheet stops the start and a changed one needs
 * a restart.
 */
const style = readFileSync(new URL('pages.css', import.meta.url), 'utf8')

type Html = ReturnType<typeof html>

/**
 * The content is already the result of html, so it is not escaped a second time. String turns the
 * template result into plain text for the response body.
 */
function page(title: string, content: Html): string {
  return String(
    html`<!doctype html>
      <html lang="ru">
        <head>
          <meta charset="utf-8" />
          <meta name="viewport" content="width=device-width, initial-scale=1" />
          <link rel="icon" href="data:," />
          <title>${title} · Palvano</title>
          <style>
          ${raw(style)}
        </style>
        </head>
        <body>
          <main>
            <p class="brand">Palvano</p>
            <h1>${title}</h1>
            ${content}
          </main>
        </body>
      </html>`,
  )
}

/**
 * What a form shows again after a failed attempt. The password is left out, so people type it
 * anew.
 */
export interface SignInForm {
  email: string
  firstName?: string
  lastName?: string
  error?: string
}

function errorNote(error: string | undefined): Html | string {
  // The empty string leaves no trace in the form when there is no error.
  return error ? html`<p role="alert">${error}</p>` : ''
}

/**
 * The form has no action, so it posts to the address it was opened at, including the query. The
 * link below replaces just the query, which keeps the interaction's id in the path and switches
 * the page.
 */
export function signInPage({ email, error }: SignInForm): string {
  return page(
    'Вход',
    html`<form method="post">
        ${errorNote(error)}
        <label>
          Email
          <input name="email" type="email" autocomplete="username" required value="${email}" />
        </label>
        <label>
          Пароль
          <input name="password" type="password" autocomplete="current-password" required />
        </label>
        <button>Войти</button>
      </form>
      <p>Нет аккаунта? <a href="?screen=registration">Создать аккаунт</a></p>`,
  )
}

/**
 * On the first visit only the email is given; undefined names render as empty values. The browser
 * checks required and minlength before sending, and the server checks the fields again on its own.
 */
export function registrationPage({ email, firstName, lastName, error }: SignInForm): string {
  return page(
    'Регистрация',
    html`<form method="post">
        ${errorNote(error)}
        <label>
          Имя
          <input name="firstName" autocomplete="given-name" required value="${firstName}" />
        </label>
        <label>
          Фамилия
          <input name="lastName" autocomplete="family-name" required value="${lastName}" />
        </label>
        <label>
          Email
          <input name="email" type="email" autocomplete="username" required value="${email}" />
        </label>
        <label>
          Пароль
          <input
            name="password"
            type="password"
            autocomplete="new-password"
            required
            minlength="8"
          />
        </label>
        <button>Зарегистрироваться</button>
      </form>
      <p>Уже есть аккаунт? <a href="?screen=sign-in">Войти</a></p>`,
  )
}

/** Submits the library's confirmation form by itself, since the application has asked already. */
export function signOutPage(form: string): string {
  // The added field answers the library's question whether to sign out. It must be inside the form
  // to be submitted, hence the insertion right before the closing tag. The button for browsers
  // without scripts stands outside the form and refers to it by its id.
  const answered = form.replace('</form>', '<input type="hidden" name="logout" value="yes"></form>')
  return page(
    'Выход',
    html`${raw(answered)}
      <script>
        document.forms[0].submit()
      </script>
      <noscript><button form="op.logoutForm">Выйти</button></noscript>`,
  )
}

export function signedOutPage(application: string): string {
  return page('Вы вышли', html`<a href="${application}">Открыть Palvano</a>`)
}

/**
 * The reason is a short text for support, shown small below the general advice and escaped like
 * other values.
 */
export function errorPage(application: string, reason: string): string {
  return page(
    'Войти не получилось',
    html`<p>Вернитесь в приложение и попробуйте ещё раз.</p>
      <a href="${application}">Открыть Palvano</a>
      <p><small>${reason}</small></p>`,
  )
}

/** keycloak-js opens these pages in hidden frames to check cookies and the session. */
export const cookieCheckPage = `<!doctype html><script>parent.postMessage('supported', '*')</script>`

/**
 * Each message gets the reply 'unchanged', whatever it contains, addressed to the origin that sent
 * it.
 */
export const sessionCheckPage = `<!doctype html><script>
addEventListener('message', (event) => event.source.postMessage('unchanged', event.origin))
</script>`
