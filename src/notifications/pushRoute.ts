import { parseUrl } from '@/core/parseUrl'
import { readRedirectTarget } from '@/core/redirectTarget'

import { resolveNotificationRoute } from './routes'
import type { PushData } from './worker/push'

const CLIENT = 2

/** The path of a URL without its host, so that it opens in the application; null if invalid. */
export function toOwnPath(address: string): string | null {
  const link = parseUrl(address, location.origin)
  return link && readRedirectTarget(link.pathname + link.search + link.hash)
}

/** False for trainers and for pushes without a recipient type. */
export const isForClient = ({ recipientTypeId }: PushData): boolean =>
  Number(recipientTypeId) === CLIENT

/** The path that a click on a push opens. */
export function resolvePushRoute(data: PushData): string {
  const given = data.actionUrl ? toOwnPath(data.actionUrl) : null
  if (given !== null) return given
  const news = { ...data, notificationTypeId: Number(data.notificationTypeId) }
  return isForClient(data)
    ? (resolveNotificationRoute(news, 'client') ?? '/c/notifications')
    : (resolveNotificationRoute(news, 'trainer') ?? '/notifications')
}
