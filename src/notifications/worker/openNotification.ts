import { isRecord } from '@/core/isRecord'

import { resolvePushRoute } from '../pushRoute'
import { OPEN_PATH } from './messages'
import { findReadyPage, listPages, tellPage } from './pages'
import { readPushData } from './push'
import { worker } from './scope'

/**
 * Milliseconds to wait for a page's answer; browsers may have frozen background tabs. Firefox lets a window
 * be opened only within a second after the click.
 */
const PATIENCE = 500

/** Notifications shown by the vendor's messaging code have their data under another key. */
const unwrap = (data: unknown): unknown =>
  isRecord(data) && isRecord(data.FCM_MSG) ? data.FCM_MSG.data : data

/** Opens the notification's page in an existing tab, or in a new one if there is none. */
export async function openNotification(data: unknown): Promise<void> {
  const path = resolvePushRoute(readPushData(unwrap(data)))
  const address = worker.location.origin + path
  const pages = await listPages()
  const isThere = ({ url }: WindowClient): boolean => url === address
  const inOrder = [...pages.filter(isThere), ...pages.filter((page) => !isThere(page))]
  const page = await findReadyPage(inOrder, PATIENCE)
  if (!page) return void (await worker.clients.openWindow(address))
  tellPage(page, { type: OPEN_PATH, path })
  await page.focus()
}
