/*
 * Turns the unknown value a push arrives with into a `Push` of known fields, or null if it is no
 * record. `readPush` chooses the record that holds the data, copies the listed fields from it, and
 * lets texts in the data win over those in `notification`. The id comes from the message if it has
 * one and is otherwise derived from its content.
 */
import { isRecord } from '@/core/isRecord'

const FIELDS = [
  'notificationId',
  'messageId',
  'notificationTypeId',
  'recipientTypeId',
  'relatedClientId',
  'relatedEntityId',
  'actionUrl',
  'kind',
  'timerId',
  'revision',
  'title',
  'body',
] as const

/** The data fields of a push. */
export type PushData = Partial<Record<(typeof FIELDS)[number], string>>

export interface Push {
  messageId: string
  title: string
  body: string
  data: PushData
  /** Given by the push's `notification` part; without them the worker uses its own. */
  icon?: string
  badge?: string
  tag?: string
}

/**
 * Empty strings count as missing, so that `??` goes on to the next source. Numbers become text: 5
 * gives '5'.
 */
const findText = (value: unknown): string | undefined =>
  (typeof value === 'string' && value !== '') || typeof value === 'number'
    ? String(value)
    : undefined

export function readPushData(value: unknown): PushData {
  const data: PushData = {}
  if (!isRecord(value)) return data
  for (const field of FIELDS) {
    const text = findText(value[field])
    if (text !== undefined) data[field] = text
  }
  return data
}

export const isRestTimerPush = ({ kind }: PushData): boolean => kind === 'restTimerCompleted'

/**
 * A revision that is missing or no number counts as 0, since `NaN || 0` is 0.
 */
export const revisionOf = ({ revision }: PushData): number => Number(revision) || 0

/** FNV-1a hash. */
function hash(text: string): string {
  let value = 2_166_136_261
  for (let index = 0; index < text.length; index += 1) {
    // `Math.imul` keeps the low 32 bits of the product, which a plain multiplication would round
    // away.
    value = Math.imul(value ^ text.charCodeAt(index), 16_777_619)
  }
  // The shift makes the value unsigned; otherwise half of the hashes would begin with a minus
  // sign.
  return (value >>> 0).toString(16)
}

/** The id must be equal for repeated deliveries of the same push. */
function findMessageId(message: Record<string, unknown>, data: PushData, raw: unknown): string {
  const given = data.messageId ?? findText(message.fcmMessageId) ?? findText(message.messageId)
  if (given !== undefined) return given
  if (isRestTimerPush(data) && data.timerId) return `rest:${data.timerId}:${revisionOf(data)}`
  const notification = message.notification ?? null
  // The hash takes the data as it came, so pushes that differ only in a field not listed above
  // still get different ids.
  return `payload:${hash(JSON.stringify({ data: raw, notification }))}`
}

export function readPush(message: unknown): Push | null {
  if (!isRecord(message)) return null
  const notification = isRecord(message.notification) ? message.notification : {}
  const raw = [message.data, notification.data].find(isRecord) ?? {}
  const data = readPushData(raw)
  return {
    messageId: findMessageId(message, data, raw),
    title: data.title ?? findText(notification.title) ?? 'Palvano',
    body: data.body ?? findText(notification.body) ?? '',
    data,
    icon: findText(notification.icon),
    badge: findText(notification.badge),
    tag: findText(notification.tag),
  }
}
