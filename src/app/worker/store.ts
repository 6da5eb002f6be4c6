import { allFiles, findAddress, release } from './release'
import { STORE } from './storeName'

declare const self: ServiceWorkerGlobalScope

const RECORD = '/releases-kept'
/** Parallel downloads; more would delay the page's own requests. */
const LANES = 6

interface ReleaseRecord {
  /** Releases with stored files, in the order of their installation. */
  releases: { buildId: string; files: string[] }[]
  /** The release of the active worker. */
  activeBuildId?: string
  /** Ids of pages opened before the active release; they still need the files of their own release. */
  earlierPages: string[]
}

let opened: Promise<Cache> | undefined

/** The next use opens the store anew, as the browser may have emptied it or failed to read it. */
function closeStore(): undefined {
  opened = undefined
}

function openStore(): Promise<Cache> {
  opened ??= caches.open(STORE)
  opened.catch(closeStore)
  return opened
}

/** Ignores `Vary: Origin`: pages request scripts with an Origin header, the worker stored them without. */
async function find(address: string): Promise<Response | undefined> {
  return (await openStore()).match(address, { ignoreVary: true })
}

const isPage = (address: string): boolean => /\.html\?/.test(address)

/** Whether the response is this release's file: for unpublished files servers may send an HTML page. */
async function isAsBuilt(address: string, response: Response): Promise<boolean> {
  if (response.status !== 200) return false
  const isHtml = response.headers.get('Content-Type')?.startsWith('text/html') ?? false
  if (isHtml !== isPage(address)) return false
  return !address.startsWith('/index.html') || (await response.text()).includes(release.buildId)
}

/**
 * A copy without the server's policy, which may be another release's and would last as long as the stored
 * page: pages contain their own policy for scripts. The copy also has no redirect mark, which browsers
 * refuse for navigations.
 */
function copyPage(page: Response): Response {
  const headers = new Headers(page.headers)
  headers.set('Content-Security-Policy', "frame-ancestors 'self'")
  return new Response(page.body, { headers })
}

async function keep(address: string, response: Response): Promise<void> {
  if (!(await isAsBuilt(address, response.clone()))) throw new Error(`${address} is not published`)
  await (await openStore()).put(address, isPage(address) ? copyPage(response) : response)
}

async function fetchFile(address: string): Promise<void> {
  const isNamedByContent = address.startsWith('/assets/')
  const response = await fetch(address.replace(/\?.*/, ''), {
    cache: isNamedByContent ? 'default' : 'no-cache',
    priority: 'low',
  })
  await keep(address, response)
}

async function readRecord(): Promise<ReleaseRecord> {
  const record = await find(RECORD)
  return record ? record.json() : { releases: [], earlierPages: [] }
}

/** Changes the record under a lock, since an installing and an active worker may run at the same time. */
async function changeRecord(
  change: (record: ReleaseRecord) => Promise<ReleaseRecord>,
): Promise<void> {
  await navigator.locks.request(STORE, async () => {
    const record = await change(await readRecord())
    await (await openStore()).put(RECORD, new Response(JSON.stringify(record)))
  })
}

async function listAddresses(): Promise<string[]> {
  const requests = await (await openStore()).keys()
  return requests.map(({ url }) => url.slice(self.location.origin.length))
}

/** Earlier workers stored pages with the server's policy; with a wrong one these pages can't even update. */
async function repairPages(): Promise<void> {
  const store = await openStore()
  for (const address of (await listAddresses()).filter(isPage)) {
    const page = await find(address)
    if (page) await store.put(address, copyPage(page))
  }
}

/** The files that this release lacks. */
async function listMissing(): Promise<string[]> {
  closeStore()
  const known = new Set(await listAddresses())
  return release.files.filter((address) => !known.has(address))
}

/** After a lost connection the next attempt continues. */
async function fetchMissing(): Promise<void> {
  const missing = await listMissing()
  async function fetchNext(): Promise<void> {
    for (let next = missing.pop(); next !== undefined; next = missing.pop()) await fetchFile(next)
  }
  await Promise.all(Array.from({ length: LANES }, fetchNext)).finally(() => {
    missing.length = 0 // after a failure, the other lanes stop as well
  })
}

export async function storeRelease(): Promise<void> {
  await changeRecord(async (record) => {
    const others = record.releases.filter(({ buildId }) => buildId !== release.buildId)
    const own = { buildId: release.buildId, files: allFiles }
    return { ...record, releases: [...others, own] }
  })
  await repairPages()
  await fetchMissing()
  if ((await listMissing()).length > 0) throw new Error('The store has lost files')
}

let completing: Promise<void> | undefined

/**
 * Fetches files that an installed release has lost. Leaves the record alone: with this release at its end, a
 * waiting one would lose its files. A failure is ignored: the next page tries again, and if the server has
 * another release, that one replaces this one anyway.
 */
export function completeRelease(): Promise<void> {
  completing ??= fetchMissing()
    .catch(() => undefined)
    .finally(() => {
      completing = undefined
    })
  return completing
}

async function listPages(): Promise<string[]> {
  const pages = await self.clients.matchAll({ type: 'window', includeUncontrolled: true })
  return pages.map(({ id }) => id)
}

export async function takeOver(): Promise<void> {
  const earlierPages = await listPages()
  await changeRecord(async ({ releases }) => {
    return { releases, activeBuildId: release.buildId, earlierPages }
  })
}

let isTidy = false

/** Removes files of earlier releases once no page that needs them is open. */
export async function dropEarlierReleases(): Promise<void> {
  if (isTidy) return
  await changeRecord(async (record) => {
    const open = await listPages()
    if (record.activeBuildId !== release.buildId) return record
    if (record.earlierPages.some((id) => open.includes(id))) return record
    const own = record.releases.findIndex(({ buildId }) => buildId === release.buildId)
    const releases = record.releases.slice(Math.max(own, 0))
    const needed = new Set([RECORD, ...allFiles, ...releases.flatMap(({ files }) => files)])
    const store = await openStore()
    const dropped = (await listAddresses()).filter((address) => !needed.has(address))
    await Promise.all(dropped.map((address) => store.delete(address, { ignoreVary: true })))
    isTidy = true
    return { ...record, releases, earlierPages: [] }
  })
}

/**
 * Answers with the stored file, else from the network, also while the browser's store fails; files of this
 * release are then stored.
 */
export async function answerFile(event: FetchEvent, path: string): Promise<Response> {
  const address = findAddress(path)
  const kept = await find(address ?? path).catch(closeStore)
  if (kept) return kept
  const response = await fetch(event.request)
  // If storing fails, the next request tries again.
  if (address) event.waitUntil(keep(address, response.clone()).catch(() => undefined))
  return response
}
