/**
 * Tells people what the service sends while they don't look at the application. Pages neither pass
 * through this worker nor are kept by it.
 */

const SUPPRESSIONS = 'palvano-rest-timer-suppression-v1'
/** A page that is there answers at once, one that has stopped never. */
const PATIENCE = 1000

/** Whether the rest timer has moved on since this push was ordered. */
async function isRestTimerSuppressed({ timerId, revision }) {
  if (!timerId) return false
  try {
    const address = `/__rest-timer-suppression/${encodeURIComponent(timerId)}`
    if (!(await caches.has(SUPPRESSIONS))) return false
    const cache = await caches.open(SUPPRESSIONS)
    const entry = await (await cache.match(address))?.json()
    if (!entry) return false
    if (!(entry.expiresAt > Date.now())) {
      await cache.delete(address)
      return false
    }
    return entry.revision >= (Number(revision) || 0)
  } catch {
    return false
  }
}

const isUnwanted = async (push) =>
  push.kind === 'restTimerCompleted' && (await isRestTimerSuppressed(push))

function ask(client, question) {
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel()
    port1.addEventListener('message', ({ data }) => resolve(data === true))
    port1.start()
    setTimeout(resolve, PATIENCE, false)
    client.postMessage(question, [port2])
  })
}

/** The page in use comes first. */
async function listPages() {
  const pages = await self.clients.matchAll({ type: 'window', includeUncontrolled: true })
  return pages.sort((a, b) => Number(b.focused) - Number(a.focused))
}

async function isDeliveredByPage(push) {
  for (const page of await listPages()) {
    if (page.visibilityState !== 'visible') continue
    if (await ask(page, { type: 'palvano:foreground-push', push })) return true
  }
  return false
}

async function handlePush(push) {
  if (await isUnwanted(push)) return
  if (await isDeliveredByPage(push)) return
  if (await isUnwanted(push)) return // a page may have told of it by itself meanwhile
  await self.registration.showNotification(push.title ?? 'Palvano', {
    body: push.body,
    lang: 'ru',
    icon: '/brand/palvano-logo-192.png',
    tag: push.kind === 'restTimerCompleted' ? `rest-timer-${push.timerId}` : undefined,
    data: push,
  })
}

/** An open page goes there by itself, so that nothing in it is lost. */
async function openPath(path) {
  const { origin, pathname, search } = new URL(path, self.location.origin)
  const target = origin === self.location.origin ? pathname + search : '/'
  const address = self.location.origin + target // alone, a path like "//host" would name another host
  const pages = await listPages()
  const there = pages.find(({ url }) => url === address)
  if (there) return there.focus()
  for (const page of pages) {
    if (await ask(page, { type: 'palvano:open-path', path: target })) return page.focus()
  }
  return self.clients.openWindow(address)
}

self.addEventListener('message', (event) => {
  if (event.data?.type === 'palvano:push') event.waitUntil(handlePush(event.data.push))
})

self.addEventListener('notificationclick', (event) => {
  event.notification.close()
  event.waitUntil(openPath(event.notification.data?.actionUrl ?? '/'))
})
