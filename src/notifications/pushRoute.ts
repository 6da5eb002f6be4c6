import { parseUrl } from '@/core/parseUrl'
import { readRedirectTarget } from '@/core/redirectTarget'

import { resolveNotificationRoute } from './routes'
import type { PushData } from './worker/push'

const CLIENT = 2

/** Whatever host an address names, it opens inside the application; null when it is none. */
export function toOwnPath(address: string): string | null {
  const link = parseUrl(address, location.origin)
  return link && readRedirectTarget(link.pathname + link.search + link.hash)
}

/** Everybody else is told as a trainer. */
export const isForClient = ({ recipientTypeId }: PushData): boolean =>
  Number(recipientTypeId) === CLIENT

/** What somebody opens from a push. */
export function resolvePushRoute(data: PushData): string {
  const given = data.actionUrl ? toOwnPath(data.actionUrl) : null
  if (given !== null) return given
  const news = { ...data, notificationTypeId: Number(data.notificationTypeId) }
  return isForClient(data)
    ? (resolveNotificationRoute(news, 'client') ?? '/c/notifications')
    : (resolveNotificationRoute(news, 'trainer') ?? '/notifications')
}
