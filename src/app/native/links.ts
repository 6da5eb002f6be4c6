import type { Router } from 'vue-router'

import type { NativeApp } from '@/core/nativeApp'
import { parseUrl } from '@/core/parseUrl'
import { settings } from '@/core/settings'
import { tabValues } from '@/core/webStorage'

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
}

/** Links already followed; kept in tab storage, which survives reloads but not a restart. */
const readFollowed = (): string[] => tabValues.read(FOLLOWED_KEY)?.split('\n') ?? []

/** Opens the pages of followed links. Resolves to true if a link has started the application. */
export async function followLinks(
  router: Router,
  { app, closeSignIn }: LinkOptions,
): Promise<boolean> {
  let latest: string | undefined
  let followedAt = 0

  async function follow(url: string): Promise<boolean> {
    const isEcho = url === latest && performance.now() - followedAt < ECHO_TIME
    const path = findLinkedPage(url)
    if (isEcho || path === null) return false
    latest = url
    followedAt = performance.now()
    tabValues.write(FOLLOWED_KEY, [...readFollowed(), url].join('\n'))
    if (!hasOwnScheme(url)) closeSignIn()
    await router.push(path).catch((error: unknown) => console.warn('[links] no page:', error))
    return true
  }

  const { url: launchUrl } = (await app.getLaunchUrl().catch(() => undefined)) ?? {}
  // After a reload of the web view, getLaunchUrl still returns the link that started the application.
  const isNew = launchUrl && !readFollowed().includes(launchUrl)
  const isOpenedByLink = isNew ? await follow(launchUrl) : false
  await app.addListener('appUrlOpen', ({ url }) => void follow(url))
  return isOpenedByLink
}
