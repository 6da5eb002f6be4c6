/*
 * Tests the recovery manager against a fake server and a fake browser, with no real service worker
 * involved. `publish` changes what the server offers, `comeBack` makes the open pages look for it,
 * and `openPage` records what the manager tells the user. Tabs of one `Browser` share its workers
 * and `localStorage`, but each has its own controller and, by default, its own tab storage. The
 * manager works asynchronously, so the tests poll for an offer before they press its button.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import type { KeptValues } from '@/core/webStorage'

import type { RecoveryAction, RecoveryBlockReason } from './outcomes'
import { PwaRecoveryManager } from './PwaRecoveryManager'

/** The fake server. Worker and release marker are set separately, as a release changes them one by one. */
const server = { worker: 'one', marker: 'one' as string | null, isInstallable: true }

function publish(release: string): void {
  Object.assign(server, { worker: release, marker: release })
}

/**
 * A fake service worker that remembers its release. Its state changes only through `enter`, which
 * also fires the event that waiting code listens for.
 */
class Worker extends EventTarget {
  state: ServiceWorkerState = 'installing'

  constructor(
    readonly scriptURL: string,
    readonly release: string,
    readonly activate: (worker: Worker) => void,
  ) {
    super()
  }

  enter(state: ServiceWorkerState): void {
    this.state = state
    this.dispatchEvent(new Event('statechange'))
  }

  /**
   * Answers a question about the build through the given port; any other message counts as the
   * request to take over.
   */
  postMessage({ type }: { type: string }, [port]: MessagePort[] = []): void {
    if (type === 'GET_BUILD_ID') port?.postMessage({ buildId: this.release })
    else this.activate(this)
  }
}

/** A fake browser with its service workers, shared by its tabs. */
class Browser extends EventTarget {
  installing: Worker | null = null
  waiting: Worker | null = null
  active: Worker | null = null
  readonly tabs = new Set<EventTarget & { controller: Worker | null }>()
  #address = ''
  /** Finishes the running installation. */
  install = (): void => undefined
  /** Fails the running installation, like a lost connection. */
  breakOff = (): void => undefined
  installsAtOnce = true

  /**
   * The new worker is active before the tabs hear of it, so a listener of `controllerchange`
   * already finds the new controller.
   */
  readonly #activate = (worker: Worker): void => {
    this.active?.enter('redundant')
    this.active = worker
    this.waiting = null
    worker.enter('activated')
    for (const tab of this.tabs) {
      tab.controller = worker
      tab.dispatchEvent(new Event('controllerchange'))
    }
  }

  /**
   * Serves as both `register` and the fetch behind `update`. A new installation starts if the
   * server's worker differs from the newest one here, or if the address has changed, as it does
   * when the build in the query is another.
   */
  readonly fetchWorker = async (address = this.#address): Promise<this> => {
    const newest = this.waiting ?? this.active
    if (!server.isInstallable) throw new TypeError('No connection')
    if (newest?.release === server.worker && address === this.#address) return this
    this.#address = address
    const worker = new Worker(location.origin + address, server.worker, this.#activate)
    this.installing = worker
    this.install = () => {
      this.installing = null
      this.waiting?.enter('redundant')
      this.waiting = worker
      worker.enter('installed')
      // A first worker has no predecessor to wait for; later ones stay waiting until a message
      // activates them.
      if (!this.active) this.#activate(worker)
    }
    this.breakOff = () => {
      this.installing = null
      worker.enter('redundant')
    }
    this.dispatchEvent(new Event('updatefound'))
    // When switched off, the installation hangs until the test calls `install` or `breakOff`.
    if (this.installsAtOnce) queueMicrotask(this.install)
    return this
  }
  readonly update = async (): Promise<this> => {
    if (!this.active) throw new TypeError('The browser has forgotten it')
    return this.fetchWorker()
  }

  openTab(): ServiceWorkerContainer {
    const tab = Object.assign(new EventTarget(), {
      controller: this.active,
      // There is no registration before a worker is active, so a first installation that broke off
      // leaves nothing to update and has to be registered again.
      getRegistration: async () => (this.active ? this : undefined),
      register: this.fetchWorker,
    })
    this.tabs.add(tab)
    return tab as unknown as ServiceWorkerContainer
  }
}

function createTabStorage(): KeptValues {
  const values = new Map<string, string>()
  return {
    read: (key) => values.get(key) ?? null,
    write: (key, value) => Boolean(values.set(key, value)),
    remove: (key) => void values.delete(key),
    listKeys: () => [...values.keys()],
  }
}

const managers: PwaRecoveryManager[] = []

/** Opens a page and records the messages that its user sees. */
function openPage(browser: Browser, buildId: string, tabStorage = createTabStorage()) {
  const page = {
    isSafe: true,
    reload: vi.fn<() => void>(),
    blocks: [] as RecoveryBlockReason[],
    /** The action of the button shown last. */
    press: undefined as RecoveryAction | undefined,
    offer: null as 'update' | 'reload' | null,
  }
  const manager = new PwaRecoveryManager({
    buildId,
    serviceWorker: browser.openTab(),
    tabStorage,
    // Read at each call, so a test can change `isSafe` while the page is open.
    canAutoReload: () => page.isSafe,
    reload: page.reload,
    onUpdateReady: (press) => Object.assign(page, { press, offer: 'update' }),
    onUpdateWithdrawn: () => Object.assign(page, { press: undefined, offer: null }),
    onReloadDeferred: (press) => Object.assign(page, { press, offer: 'reload' }),
    onBlocked: (reason) => page.blocks.push(reason),
    onOfflineReady: () => undefined,
  })
  managers.push(manager)
  manager.startAfterMount()
  // Returns the same object that the callbacks change, so later offers and blocks show up in it.
  return Object.assign(page, { manager })
}

const comeBack = (): boolean => document.dispatchEvent(new Event('visibilitychange'))

/**
 * Leaves release 'one' active before a page opens, so that each tab starts with a controller.
 */
async function openBrowser(): Promise<Browser> {
  publish('one')
  const browser = new Browser()
  await browser.fetchWorker('/sw.js?build=one')
  await vi.waitFor(() => expect(browser.active).not.toBeNull())
  return browser
}

beforeEach(() => {
  localStorage.clear()
  server.isInstallable = true
  // A marker of null stands for a server that doesn't answer properly: the response is a 503
  // without a build.
  vi.stubGlobal('fetch', async () =>
    server.marker
      ? Response.json({ buildId: server.marker }, { headers: { 'Cache-Control': 'no-store' } })
      : new Response(null, { status: 503 }),
  )
})
afterEach(() => {
  // Disposed managers no longer react to the events that later tests fire on the shared document
  // and window.
  for (const manager of managers.splice(0)) manager.dispose()
  vi.unstubAllGlobals()
})

test('a first installation that the browser ends after some minutes begins again', async () => {
  publish('one')
  const browser = new Browser()
  browser.installsAtOnce = false
  openPage(browser, 'one')
  await expect.poll(() => browser.installing?.release).toBe('one')
  browser.breakOff()
  browser.installsAtOnce = true
  // Comes back on every poll, since one return may fall before the manager is ready to try again.
  await expect
    .poll(() => {
      comeBack()
      return browser.active?.release
    })
    .toBe('one')
})

test('the tab in which the update was asked for reloads, the others offer it', async () => {
  const browser = await openBrowser()
  const [here, there] = [openPage(browser, 'one'), openPage(browser, 'one')]
  publish('two')
  comeBack()
  await expect.poll(() => [here.offer, there.offer]).toEqual(['update', 'update'])

  expect(await here.press?.()).toBe('reloading')
  expect(browser.active?.scriptURL).toContain('/sw.js?build=two')
  // This tab asked for nothing: the other's activation changed its controller, and that only leads
  // to an offer.
  await expect.poll(() => there.offer).toBe('reload')
  expect(here.reload).toHaveBeenCalledTimes(1)
  expect(there.reload).not.toHaveBeenCalled()

  // An unsafe page is deferred before anything starts. The second press finds worker 'two' already
  // in control and only has to reload.
  there.isSafe = false
  expect(await there.press?.()).toBe('deferred')
  there.isSafe = true
  expect(await there.press?.()).toBe('reloading')
  expect(there.reload).toHaveBeenCalledTimes(1)
})

test('a start without a server after an update says nothing', async () => {
  const browser = await openBrowser()
  const former = openPage(browser, 'one')
  publish('two')
  comeBack()
  await expect.poll(() => former.offer).toBe('update')
  await former.press?.()
  // Stands for the page that the reload replaced; otherwise it would still react to `comeBack`.
  former.manager.dispose()

  Object.assign(server, { marker: null, isInstallable: false })
  const page = openPage(browser, 'two')
  await page.manager.verifyConvergence()
  comeBack()
  await page.manager.verifyConvergence()
  // Nobody is waiting for an update here, so the unreadable marker blocks nothing visibly.
  expect([page.offer, page.blocks, page.manager.isRecoveryPending()]).toEqual([null, [], false])
})

test('nothing has failed while the published worker is being installed beside an older one', async () => {
  const browser = await openBrowser()
  const page = openPage(browser, 'one')
  publish('two')
  comeBack()
  await expect.poll(() => page.offer).toBe('update')
  browser.installsAtOnce = false
  publish('three')
  const updating = page.press?.()
  // Now 'two' is waiting and 'three' is installing. The manager has to wait for 'three', neither
  // activating 'two' nor reporting a missing worker.
  await expect.poll(() => browser.installing?.release).toBe('three')
  expect(browser.waiting?.release).toBe('two')
  browser.installsAtOnce = true
  browser.install()
  expect(await updating).toBe('reloading')
  expect([browser.active?.release, page.blocks]).toEqual(['three', []])
})

test('a release that is taken back or half published is offered to nobody', async () => {
  const browser = await openBrowser()
  const page = openPage(browser, 'one')
  // Only the worker is new; the marker still says 'one', so the waiting worker must not be
  // offered.
  server.worker = 'two'
  comeBack()
  await expect.poll(() => browser.waiting?.release).toBe('two')
  await page.manager.verifyConvergence()
  expect(page.offer).toBeNull()

  publish('two')
  comeBack()
  await expect.poll(() => page.offer).toBe('update')
  // Keeps the old action, because the withdrawal clears `page.press`: this is a button pressed
  // just too late.
  const { press } = page
  publish('one')
  comeBack()
  await expect.poll(() => page.offer).toBeNull()
  expect(await press?.()).toBe('blocked')
  expect([page.offer, page.blocks]).toEqual([null, ['waiting-service-worker-withdrawn']])
})

test('what fails is said to those who wait for it, with the way to try again', async () => {
  const browser = await openBrowser()
  const page = openPage(browser, 'one')
  publish('two')
  comeBack()
  await expect.poll(() => page.offer).toBe('update')
  server.marker = null
  expect(await page.press?.()).toBe('blocked')
  // A block also replaces the update offer by a reload button, whose action is the same retry.
  expect([page.offer, page.blocks]).toEqual(['reload', ['release-marker-unverified']])

  publish('three')
  browser.installsAtOnce = false
  const updating = page.press?.()
  await expect.poll(() => browser.installing?.release).toBe('three')
  // The marker still names 'three', so the failure is reported instead of being taken for a
  // superseded release.
  browser.breakOff()
  expect(await updating).toBe('blocked')
  expect(page.blocks.at(-1)).toBe('matching-service-worker-unavailable')
  browser.installsAtOnce = true
  expect(await page.press?.()).toBe('reloading')
})

test('whoever lacks a section is led there, by itself only once for each release', async () => {
  const browser = await openBrowser()
  // With separate tab storages, the refusal below has to come from the record that all tabs share.
  const tabs = [createTabStorage(), createTabStorage()]
  const [first, second] = tabs.map((storage) => openPage(browser, 'one', storage))
  publish('two')
  const [openFirst, openSecond] = [vi.fn<() => void>(), vi.fn<() => void>()]
  expect(await first?.manager.requestRecovery('chunk-error', openFirst)).toBe('reloading')
  expect(openFirst).toHaveBeenCalledTimes(1)

  // The first tab has used up the automatic reload for release 'two', so this one only gets a
  // button.
  expect(await second?.manager.requestRecovery('chunk-error', openSecond)).toBe('deferred')
  // Drops the way to the section, so the button reloads the page itself and `openSecond` stays
  // unused.
  second?.manager.forgetSection()
  expect(await second?.press?.()).toBe('reloading')
  expect(openSecond).not.toHaveBeenCalled()
  expect(second?.reload).toHaveBeenCalledTimes(1)
})

test('a section that the published release itself lacks is reloaded only on request', async () => {
  const page = openPage(await openBrowser(), 'one')
  const open = vi.fn<() => void>()
  // Page, worker and marker all say 'one': no newer release could bring the section, and reloading
  // unasked might repeat forever.
  expect(await page.manager.requestRecovery('chunk-error', open)).toBe('blocked')
  expect([page.offer, page.blocks]).toEqual(['reload', ['current-release-asset-unavailable']])
  expect(await page.press?.()).toBe('reloading')
  // The section wasn't forgotten, so the requested reload still leads to it.
  expect(open).toHaveBeenCalledTimes(1)
})
