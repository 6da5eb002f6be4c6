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

async function isShownByPage(push: Push): Promise<boolean> {
  const pages = await listPages()
  if (!isRestTimerPush(push.data)) {
    for (const page of pages) tellPage(page, { type: PUSH_ARRIVED, data: push.data })
  }
  const inFront = pages.filter(({ visibilityState }) => visibilityState === 'visible')
  const page = await findReadyPage(inFront, FOREGROUND_PROBE_TIMEOUT_MS)
  return page !== undefined && handOver(page, push)
}

const tagOf = ({ data, tag, messageId }: Push): string =>
  isRestTimerPush(data) ? `rest-timer-${data.timerId}` : (tag ?? `push-${messageId}`)

/** Shows a push in a foreground page, or else as a system notification; never both. */
export async function showPush(message: unknown): Promise<void> {
  const push = readPush(message)
  if (!push || (await isUnwanted(push.data))) return
  if (await isShownByPage(push)) return
  if (await isUnwanted(push.data)) return // a page may have signalled the end of the rest meanwhile
  const { title, body, icon = ICON, badge = BADGE, data } = push
  await worker.registration.showNotification(title, {
    body,
    lang: 'ru',
    icon,
    badge,
    tag: tagOf(push),
    data,
  })
}
