import type { Router } from 'vue-router'

import type { NativeApp } from '@/core/nativeApp'
import { parseUrl } from '@/core/parseUrl'
import { settings } from '@/core/settings'
import { deviceValues, tabValues } from '@/core/webStorage'

const FOLLOWED_KEY = 'palvano.native.followedLinks'
/** Shells report the opening link twice, by `getLaunchUrl` and as an event: ignore the second one. */
const ECHO_TIME = 2000

const SCHEME = `${settings.urlScheme}://`.toLowerCase()
/** Callbacks of the identity server, which the sign-in code handles itself. */
const ANSWER = /^(logout-)?callback(?![\w-])/

const hasOwnScheme = (url: string): boolean => url.toLowerCase().startsWith(SCHEME)

/** The page that a link leads to, if it is one of ours. */
export function findLinkedPage(url: string): string | null {
  if (hasOwnScheme(url)) {
    const rest = url.slice(SCHEME.length)
    return ANSWER.test(rest) ? null : `/${rest.replace(/^\/+/, '')}`
  }
  const link = parseUrl(url)
  if (!link) return null
  const { host, pathname, search, hash, searchParams } = link
  if (host !== new URL(settings.publicOrigin).host) return null
  const isConfirmed = pathname === '/' && searchParams.get('verified') === '1'
  return isConfirmed ? `/welcome${search}` : `/${pathname.replace(/^\/+/, '')}${search}${hash}`
}

interface LinkOptions {
  app: NativeApp
  /** Closes the sign-in window, which may still be open when a link from an e-mail is followed. */
  closeSignIn: () => void
  /** Whether the page left before the start can be opened again. */
  canRestore: () => boolean
}

/** In place of the link itself, which may contain somebody's invitation. */
async function digest(url: string): Promise<string> {
  const bytes = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(url))
  return btoa(String.fromCharCode(...new Uint8Array(bytes)))
}

/** The tab's storage survives reloads of the web view, the device's also a restart of the application. */
async function noteFollowed(url: string): Promise<void> {
  const mark = await digest(url)
  for (const values of [tabValues, deviceValues]) values.write(FOLLOWED_KEY, mark)
}

/**
 * The link that started the application is reported again after each reload and, on Android, when the system
 * has ended the application in the background. Then the last page opens instead; without one, the person has
 * probably pressed the same link once more.
 */
async function findRepetition(
  url: string,
  canRestore: () => boolean,
): Promise<'reload' | 'restart' | null> {
  const mark = await digest(url)
  if (tabValues.read(FOLLOWED_KEY) === mark) return 'reload'
  return deviceValues.read(FOLLOWED_KEY) === mark && canRestore() ? 'restart' : null
}

/** Opens the pages of followed links. Resolves to true if a link has started the application. */
export async function followLinks(
  router: Router,
  { app, closeSignIn, canRestore }: LinkOptions,
): Promise<boolean> {
  let latest: string | undefined
  let followedAt = 0

  function noteLatest(url = ''): void {
    latest = url
    followedAt = performance.now()
  }

  async function follow(url: string): Promise<boolean> {
    const isEcho = url === latest && performance.now() - followedAt < ECHO_TIME
    const path = findLinkedPage(url)
    if (isEcho || path === null) return false
    noteLatest(url)
    if (!hasOwnScheme(url)) closeSignIn()
    await router.push(path).catch((error: unknown) => console.warn('[links] no page:', error))
    return true
  }

  const { url: launchUrl } = (await app.getLaunchUrl().catch(() => undefined)) ?? {}
  const repetition = launchUrl && (await findRepetition(launchUrl, canRestore))
  if (repetition === 'restart') noteLatest(launchUrl) // its event comes, too
  const isOpenedByLink = Boolean(launchUrl && !repetition && (await follow(launchUrl)))
  if (launchUrl && isOpenedByLink) await noteFollowed(launchUrl)
  await app.addListener('appUrlOpen', ({ url }) => void follow(url))
  return isOpenedByLink
}
