import { countsSilentPushes } from '@/push/countsSilentPushes'

import { isRestTimerSuppressed } from '../restTimerSuppression'
import { PUSH_ARRIVED } from './messages'
import { findReadyPage, FOREGROUND_PROBE_TIMEOUT_MS, handOver, listPages, tellPage } from './pages'
import { isRestTimerPush, readPush, revisionOf, type Push, type PushData } from './push'
import { worker } from './scope'

const ICON = '/brand/palvano-logo-192.png'
/** The icon for Android's status bar, which uses only its alpha channel. */
const BADGE = '/brand/palvano-badge-96.png'

async function isUnwanted(data: PushData): Promise<boolean> {
  const { timerId } = data
  if (!isRestTimerPush(data) || timerId === undefined) return false
  return isRestTimerSuppressed({ timerId, revision: revisionOf(data) })
}

async function refreshPages({ data }: Push): Promise<void> {
  for (const page of await listPages()) tellPage(page, { type: PUSH_ARRIVED, data })
}

async function isShownByPage(push: Push): Promise<boolean> {
  const pages = await listPages()
  const inFront = pages.filter(({ visibilityState }) => visibilityState === 'visible')
  const page = await findReadyPage(inFront, FOREGROUND_PROBE_TIMEOUT_MS)
  return page !== undefined && handOver(page, push)
}

const tagOf = ({ data, tag, messageId }: Push): string =>
  isRestTimerPush(data) ? `rest-timer-${data.timerId}` : (tag ?? `push-${messageId}`)

/** Whether the rest has ended on a page, or differently from what the push says. */
const isRestOver = async (push: Push): Promise<boolean> =>
  (await isUnwanted(push.data)) || (await isShownByPage(push)) || isUnwanted(push.data) // a page may have signalled the end of the rest meanwhile

/**
 * Shows a push in a foreground page, or else as a system notification; never both. Where the browser counts
 * pushes without a notification, each one gets it, and a rest that is over a quiet one.
 */
export async function showPush(message: unknown): Promise<void> {
  const push = readPush(message)
  if (!push) return
  const mustShow = await countsSilentPushes(worker.registration)
  const isRest = isRestTimerPush(push.data)
  if (!isRest) await refreshPages(push)
  const isShown = isRest ? await isRestOver(push) : !mustShow && (await isShownByPage(push))
  if (isShown && !mustShow) return
  const { title, body, icon = ICON, badge = BADGE, data } = push
  await worker.registration.showNotification(title, {
    body,
    lang: 'ru',
    icon,
    badge,
    tag: tagOf(push),
    data,
    silent: isShown,
  })
}
