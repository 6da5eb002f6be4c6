import { isRecord } from '@/core/isRecord'

import { resolvePushRoute } from '../pushRoute'
import { OPEN_PATH } from './messages'
import { findReadyPage, listPages, tellPage } from './pages'
import { readPushData } from './push'
import { worker } from './scope'

/** One that lies behind others may have been put to sleep. */
const PATIENCE = 1000

/** Those that the messaging service's own worker has shown carry theirs in an envelope. */
const unwrap = (data: unknown): unknown =>
  isRecord(data) && isRecord(data.FCM_MSG) ? data.FCM_MSG.data : data

/** In the tab that is there; a new one opens only where there is none. */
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
