/*
 * Sends a notification as a push to its reader's devices. The reader is either the client
 * concerned or a trainer, and that decides where the account is looked up.
 */
import type { NotificationType } from '@/domain/notification'

import { isSilent } from '../notifications/preferences'
import { trainers, type ClientRow } from '../people'
import { afterCommit } from '../store'
import { pushRegistrations } from './registrations'
import { sendPush } from './streams'

interface News {
  id: string
  /** The id of the trainer or client who gets the push. */
  readerId: string
  notificationTypeId: NotificationType
  relatedClientId: string
  relatedEntityId: string | null
  title: string
  body: string
}

const Recipient = { Trainer: '1', Client: '2' } as const

/** Sends the push to all devices of the reader, unless this type is switched off. */
export function pushNews(client: ClientRow, news: News): void {
  if (isSilent(news.readerId, news.notificationTypeId)) return
  const isClient = news.readerId === client.id
  // An unknown trainer leaves this undefined, which matches no device.
  const accountId = isClient ? client.accountId : trainers.get(news.readerId)?.accountId
  const { id, notificationTypeId, relatedClientId, relatedEntityId, title, body } = news
  // Values in a push must be strings, hence the conversion of the type; relatedEntityId is left
  // out when it is null.
  const data = {
    notificationId: id,
    messageId: id,
    notificationTypeId: String(notificationTypeId),
    recipientTypeId: isClient ? Recipient.Client : Recipient.Trainer,
    relatedClientId,
    ...(relatedEntityId && { relatedEntityId }),
    title,
    body,
  }
  // Sending waits for the commit, so that no push announces news that wasn't stored. A failure is
  // logged for its device and doesn't stop the others.
  afterCommit(() => {
    for (const device of pushRegistrations.filter((device) => device.accountId === accountId)) {
      sendPush(device.token, { data }).catch((error: unknown) => console.error('Push', error))
    }
  })
}
