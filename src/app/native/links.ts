import type { Router } from 'vue-router'

import type { NativeApp } from '@/core/nativeApp'
import { parseUrl } from '@/core/parseUrl'
import { settings } from '@/core/settings'
import { tabValues } from '@/core/webStorage'

const FOLLOWED_KEY = 'palvano.native.followedLinks'
/** Shells tell of the link that they were opened by twice: when asked, and as an event. */
const ECHO_TIME = 2000

const SCHEME = `${settings.urlScheme}://`.toLowerCase()
/** The identity server's answers belong to whoever asked it; no page of ours has such an address. */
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
  /** A link in a message may lead back while its page for signing in is still open. */
  closeSignIn: () => void
}

/** A reload of the web view forgets none, and a new start of the application all. */
const readFollowed = (): string[] => tabValues.read(FOLLOWED_KEY)?.split('\n') ?? []

/** Opens what links lead to, from now on; tells whether one has opened the application. */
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
  // After a reload of the web view the shell still names the link that it was opened by.
  const isNew = launchUrl && !readFollowed().includes(launchUrl)
  const isOpenedByLink = isNew ? await follow(launchUrl) : false
  await app.addListener('appUrlOpen', ({ url }) => void follow(url))
  return isOpenedByLink
}
