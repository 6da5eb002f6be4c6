/*
 * Connects an account to the Telegram bot and reports or ends that connection. The same three
 * routes are registered for trainers and for clients, and differ only in path and sign-in check.
 * Connecting stores a link with a fresh code and returns its address; opening that address on the
 * public route marks the link as connected, which the status route then reports.
 */
import type { TelegramConnectResult, TelegramStatus } from '@/domain/trainer'

import { createRoutes, found, type ApiContext } from '../api/http'
import { signedInAccount, signedInClient, signedInTrainer } from '../api/people'
import { createTelegramLink, isTelegramConnected, telegramLinks } from './telegram'

export const routes = createRoutes()

for (const [person, requirePerson] of [
  ['/trainers/me', signedInTrainer],
  ['/my', signedInClient],
] as const) {
  // Links are kept by the account's id, so the person's own id must not be used here.
  const readAccountId = (context: ApiContext): string => {
    requirePerson(context)
    return signedInAccount(context).id
  }

  routes.get(`${person}/telegram/status`, (context) => {
    const status: TelegramStatus = { isConnected: isTelegramConnected(readAccountId(context)) }
    return context.json(status)
  })

  routes.post(`${person}/telegram/connect`, (context) => {
    // The new link starts unconnected, so the status stays false until its address is opened.
    const { code } = createTelegramLink(readAccountId(context))
    const { href } = new URL(`/api/v1.0/telegram-bot/${code}`, context.req.url)
    const result: TelegramConnectResult = { deepLinkUrl: href }
    return context.json(result)
  })

  routes.post(`${person}/telegram/disconnect`, (context) => {
    telegramLinks.remove(readAccountId(context))
    return context.body(null, 204)
  })
}

/** Replaces the messenger: opening the link counts as starting the bot. */
export const publicRoutes = createRoutes()

publicRoutes.get('/telegram-bot/:code', (context) => {
  const { code } = context.req.param()
  const link = found(
    telegramLinks.find((link) => link.code === code),
    'Ссылка',
  )
  telegramLinks.update(link.id, { isConnected: true })
  return context.html(
    '<!doctype html><html lang="ru"><meta charset="utf-8"><title>Бот Palvano</title>' +
      '<p>Бот Palvano подключён. Вернитесь в приложение.</p></html>',
  )
})
