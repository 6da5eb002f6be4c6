import { test as base, type Page, type Route } from '@playwright/test'

import packageFile from '../../package.json' with { type: 'json' }
import type { Session } from './session'
import { test as journey } from './signedIn'

export { expect } from './journey'

export const SHELLS = ['android', 'iphone'] as const
type Platform = (typeof SHELLS)[number]

/** The origin of the pages within the native shell. */
export const SHELL_ORIGIN = 'https://localhost'
const PUBLIC_ORIGINS = ['https://app.palvano.example', 'https://api.palvano.example']
const IDENTITY_ORIGIN = 'https://id.palvano.example'
/** Addresses of the service, which don't exist on the shell's origin. */
const SERVICE_PATH = /^\/(api|_\w+|releases)\/|^\/config\.json$/

const AGENTS: Record<Platform, string> = {
  android:
    'Mozilla/5.0 (Linux; Android 15; Pixel 9; wv) AppleWebKit/537.36 (KHTML, like Gecko) Version/4.0 Chrome/140.0.0.0 Mobile Safari/537.36',
  iphone:
    'Mozilla/5.0 (iPhone; CPU iPhone OS 18_6 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) Mobile/15E148',
}

/** The shells' plugins with their methods. */
const PLUGINS: Record<string, string[]> = {
  App: ['getInfo', 'getState', 'getLaunchUrl'],
  AuthSession: ['start', 'cancel'],
  BarcodeScanner: ['requestPermissions', 'scan', 'stopScan'],
  Browser: ['open', 'close'],
  Camera: ['checkPermissions', 'requestPermissions', 'getPhoto', 'takePhoto', 'chooseFromGallery'],
  FirebaseMessaging: [
    'checkPermissions',
    'requestPermissions',
    'getToken',
    'deleteToken',
    'removeAllDeliveredNotifications',
    'createChannel',
  ],
  Keyboard: ['hide', 'show'],
  LocalNotifications: [
    'checkPermissions',
    'requestPermissions',
    'createChannel',
    'checkExactNotificationSetting',
    'changeExactNotificationSetting',
    'schedule',
    'cancel',
  ],
  Media: ['getAlbums', 'getAlbumsPath', 'createAlbum', 'savePhoto'],
  PalvanoFiles: ['shareBytes'],
  PalvanoMedia: ['captureVideo', 'pickVideo', 'pickFile', 'release', 'cleanupOrphans'],
  PalvanoSystemUi: ['getLaunchInfo', 'setWindowBackground'],
  PalvanoUploader: [
    'uploadMultipart',
    'startUpload',
    'removeUpload',
    'getPendingEvents',
    'acknowledgeEvent',
  ],
  SecureStoragePlugin: ['get', 'set', 'remove', 'keys', 'clear', 'getPlatform'],
  Share: ['canShare', 'share'],
  SplashScreen: ['show', 'hide'],
  SystemBars: ['setStyle', 'show', 'hide'],
}

export const PUSH_TAP = 'FirebaseMessaging.notificationActionPerformed'

interface Call {
  /** For example "Share.share". */
  name: string
  options: Record<string, unknown>
}

type Answer = (options: Record<string, unknown>) => unknown

/** A page that was handed to the system, which opens it in the phone's browser or in an application. */
const OPENED_OUTSIDE = 'System.open'

/** Plays what web views do differently from browsers. */
function installWebView(platform: Platform) {
  const askShell = (name: string, options: unknown) =>
    Reflect.get(window, 'askShell')(name, options)
  const isOwn = (address: string) => new URL(address, location.href).origin === location.origin

  /** Android loads it in the same view. iPhones hand other sites to the system, and open none of our pages. */
  function open(address: string): Window | null {
    if (platform === 'android') location.assign(address)
    else if (!isOwn(address)) void askShell('System.open', { url: address })
    return platform === 'android' ? window : null
  }
  const click = HTMLAnchorElement.prototype.click
  HTMLAnchorElement.prototype.click = function () {
    if (!this.hasAttribute('download')) click.call(this)
  }
  Object.assign(window, { open })
  window.addEventListener('click', (event) => {
    const link = event.target instanceof Element && event.target.closest('a')
    if (!link || event.defaultPrevented) return
    if (link.hasAttribute('download') || link.target === '_blank') event.preventDefault()
    if (!link.hasAttribute('download') && link.target === '_blank') open(link.href)
  })
}

/** Runs in the page before its own scripts, like the shells' bridge. */
function installBridge({ platform, plugins }: { platform: Platform; plugins: typeof PLUGINS }) {
  interface Reply {
    value?: unknown
    error?: { message: string; code?: string }
    /** Events that occurred before the listener was added. */
    missed?: unknown[]
  }
  type Listener = (event: unknown) => void
  const askShell = (name: string, options: unknown): Promise<Reply> =>
    Reflect.get(window, 'askShell')(name, options ?? {})
  const listeners = new Map<string, { name: string; listener: Listener }>()
  let count = 0

  async function nativePromise(plugin: string, method: string, options: unknown) {
    const { value, error } = await askShell(`${plugin}.${method}`, options)
    if (error) throw Object.assign(new Error(error.message), { code: error.code })
    return value
  }

  function nativeCallback(
    plugin: string,
    method: string,
    { eventName, callbackId }: { eventName: string; callbackId: string },
    listener: Listener,
  ) {
    if (method === 'removeListener') return listeners.delete(callbackId)
    const name = `${plugin}.${eventName}`
    const id = String((count += 1))
    listeners.set(id, { name, listener })
    void askShell('listen', { name }).then(({ missed = [] }) => missed.forEach(listener))
    return id
  }

  const headers = Object.entries(plugins).map(([name, methods]) => ({
    name,
    methods: [
      { name: 'addListener' },
      { name: 'removeListener' },
      ...methods.map((method) => ({ name: method, rtype: 'promise' })),
    ],
  }))
  Object.assign(window, {
    ...(platform === 'android'
      ? { androidBridge: {} }
      : { webkit: { messageHandlers: { bridge: {} } } }),
    Capacitor: {
      isNativePlatform: () => true,
      PluginHeaders: headers,
      nativePromise,
      nativeCallback,
    },
    tellPage(name: string, event: unknown): boolean {
      const found = [...listeners.values()].filter((entry) => entry.name === name)
      for (const { listener } of found) listener(event)
      return found.length > 0
    },
  })
}

/** Simulates the phone around the page: its storage, plugins and events. */
export class Shell {
  readonly calls: Call[] = []
  /** Stays when the application is closed or deleted, like a keychain. */
  readonly secureStorage = new Map<string, string>()
  private readonly missed = new Map<string, unknown[]>()
  private launchUrl: string | undefined
  private tapped: object | undefined
  private launchCount = 0

  private readonly answers: Record<string, Answer> = {
    'App.getInfo': () => ({
      name: 'Palvano',
      id: 'palvano',
      build: '1',
      version: packageFile.version,
    }),
    'App.getState': () => ({ isActive: true }),
    'App.getLaunchUrl': () => this.launchUrl && { url: this.launchUrl },
    'PalvanoSystemUi.getLaunchInfo': () => ({
      launchId: `launch ${this.launchCount}`,
      previousExit: this.launchCount > 1 ? 'background' : 'none',
      processUptimeMs: 900,
      previousStateAgeMs: 60_000,
    }),
    'SecureStoragePlugin.get': ({ key }) => {
      const value = this.secureStorage.get(String(key))
      if (value === undefined) throw new Error('Item with given key does not exist')
      return { value }
    },
    'SecureStoragePlugin.set': ({ key, value }) => {
      this.secureStorage.set(String(key), String(value))
      return { value: true }
    },
    'SecureStoragePlugin.remove': ({ key }) => {
      if (!this.secureStorage.delete(String(key))) throw new Error('Item does not exist')
      return { value: true }
    },
    'SecureStoragePlugin.keys': () => ({ value: [...this.secureStorage.keys()] }),
    'SecureStoragePlugin.clear': () => {
      this.secureStorage.clear()
      return { value: true }
    },
  }

  constructor(
    readonly platform: Platform,
    private readonly page: Page,
  ) {}

  async install(): Promise<void> {
    const context = this.page.context()
    await context.exposeBinding('askShell', (_, name: string, options: Call['options']) =>
      this.reply(name, options),
    )
    await this.page.addInitScript(installBridge, { platform: this.platform, plugins: PLUGINS })
    await this.page.addInitScript(installWebView, this.platform)
    // A navigation to another site goes to the system, and the page stays.
    await this.page.route(
      ({ origin }) => origin !== SHELL_ORIGIN,
      (route, request) => {
        const isLeaving = request.isNavigationRequest() && request.frame() === this.page.mainFrame()
        if (!isLeaving) return route.fallback()
        this.calls.push({ name: OPENED_OUTSIDE, options: { url: request.url() } })
        return route.abort('aborted')
      },
    )
  }

  private async reply(name: string, options: Call['options']) {
    if (name === 'listen') {
      const event = String(options.name)
      const missed = this.missed.get(event)
      this.missed.delete(event)
      return { missed }
    }
    this.calls.push({ name, options })
    try {
      return { value: await this.answers[name]?.(options) }
    } catch (error) {
      const { message, code } = error as { message: string; code?: string }
      return { error: { message, code } }
    }
  }

  /** Sets a method's answer. Errors may have a `code`. */
  answer(name: string, answer: Answer): void {
    this.answers[name] = answer
  }

  /** The options of all calls, oldest first. */
  callsOf(name: string): Call['options'][] {
    return this.calls.filter((call) => call.name === name).map(({ options }) => options)
  }

  /** Sends an event. Listeners that are added later get it, too. */
  async tell(name: string, event: unknown = {}): Promise<void> {
    const isHeard = await this.page.evaluate(
      ([name, event]) => Reflect.get(window, 'tellPage')?.(name, event) ?? false,
      [name, event] as const,
    )
    if (!isHeard) this.missed.set(name, [...(this.missed.get(name) ?? []), event])
  }

  /** Stores a session, as if the person had signed in before the application was closed. */
  async keepSignedIn({ tokens }: Session): Promise<void> {
    const { access_token: token, refresh_token: refreshToken } = tokens
    const text = JSON.stringify({ token, refreshToken, generation: '1', storedAt: Date.now() })
    this.secureStorage.set('palvano.auth.tokens', text)
    await this.page.addInitScript(() => {
      if (localStorage.getItem('palvano.auth.secure-storage') !== null) return
      localStorage.setItem('palvano.auth.secure-storage', 'tokens')
    })
  }

  /** The addresses of pages that the system has opened outside of the application. */
  get openedOutside(): unknown[] {
    return this.callsOf(OPENED_OUTSIDE).map(({ url }) => url)
  }

  /** Starts the closed application by its icon, a link or a tapped push. */
  async launch(url?: string, tapped?: object): Promise<void> {
    this.launchUrl = url
    this.tapped = tapped
    await this.start()
  }

  /**
   * Starts the application that the system has ended in the background. Android then reports the last launch
   * link and tap again, and what a camera has answered meanwhile.
   */
  async relaunch(cameraAnswer?: object): Promise<void> {
    if (this.platform === 'iphone') this.launchUrl = this.tapped = undefined
    await this.start(cameraAnswer)
  }

  private async start(cameraAnswer?: object): Promise<void> {
    if (this.launchCount > 0) await this.page.evaluate(() => sessionStorage.clear())
    this.launchCount += 1
    this.missed.clear()
    if (this.launchUrl) this.missed.set('App.appUrlOpen', [{ url: this.launchUrl }])
    if (this.tapped) this.missed.set(PUSH_TAP, [{ notification: this.tapped }])
    if (cameraAnswer) this.missed.set('App.appRestoredResult', [cameraAnswer])
    await this.page.goto(`${SHELL_ORIGIN}/`)
  }
}

interface Fixtures {
  platform: Platform
  shell: Shell
}

/**
 * Runs the production build within a simulated native shell. Requests to public addresses go to the local
 * service.
 */
export const test = journey.extend<Fixtures>({
  platform: ['android', { option: true }],
  userAgent: ({ platform }, use) => use(AGENTS[platform]),
  baseURL: SHELL_ORIGIN,
  request: async ({ playwright, service }, use) => {
    const request = await playwright.request.newContext({ baseURL: service.origin })
    await use(request)
    await request.dispose()
  },
  context: async ({ context, request, service, isMobile }, use) => {
    base.skip(!isMobile, 'Shells are for phones')
    const { keycloakUrl } = await (await request.get('/config.json')).json()
    let isOffline = false
    const setOffline = context.setOffline.bind(context)
    context.setOffline = async (isNowOffline) => {
      isOffline = isNowOffline
      await setOffline(isNowOffline)
    }

    async function lead(route: Route): Promise<void> {
      const { origin, pathname, href } = new URL(route.request().url())
      const isFile = origin === SHELL_ORIGIN
      if (isFile && SERVICE_PATH.test(pathname)) return route.fulfill({ status: 404 })
      if (isOffline && !isFile) return route.abort('internetdisconnected')
      const isPublic = isFile || PUBLIC_ORIGINS.includes(origin)
      const target = isPublic ? service.origin : origin === IDENTITY_ORIGIN ? keycloakUrl : origin
      try {
        const response = await route.fetch({ url: href.replace(origin, target), maxRedirects: 0 })
        await route.fulfill({ response })
      } catch {
        await route.abort('connectionfailed').catch(() => undefined) // the page may be closed already
      }
    }
    await context.route('**', lead)
    await use(context)
    await context.unrouteAll({ behavior: 'ignoreErrors' })
  },
  shell: async ({ page, platform }, use) => {
    const shell = new Shell(platform, page)
    await shell.install()
    await use(shell)
  },
})
