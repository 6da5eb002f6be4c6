/*
 * Tests the auth store from start through refresh and sign-out to changes of profile, against a
 * fake identity server. Several stores in one page play browser tabs: each has its own pinia,
 * while `localStorage` and the web lock are shared. Tests steer the server through `isDown`,
 * `onRefresh` and `knows`, and read from `refreshed` which refresh tokens it was given. What
 * remains in storage matters as much as the state of the store, because other tabs go on from
 * there.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'

import { loadAppConfig } from '@/core/config'
import { markServerHealthy } from '@/core/connectivity'
import { getIdentitySignal } from '@/core/identityChange'
import { clearKeyValues } from '@/testing/clearKeyValues'
import { fakeToken, issueTokens, startFakeIdentityServer } from '@/testing/fakeIdentityServer'

import { useAuthStore, type AuthStore, type IdentityProfile } from './authStore'
import { onFarewell } from './farewell'
import { decodeJwtPayload } from './jwt'
import { setRouteReplacer } from './navigation'
import { readProfileHint, writeProfileHint } from './profileHint'
import { wasSignedOut } from './signedOutMark'
import { WEB_SESSION_LOCK_NAME } from './webSessionLock'
import { readStoredWebTokens, webTokenStorage } from './webTokenStorage'

/**
 * A consistent trainer: the three ids agree and there is no client id. The profile tests start
 * from this one and break one rule at a time.
 */
const trainer: IdentityProfile = {
  userType: 'Trainer',
  businessUserId: 't1',
  trainerId: 't1',
  clientId: null,
  tenantId: 't1',
  permissions: ['trainers:read'],
}

let server: ReturnType<typeof startFakeIdentityServer>
const tabs: AuthStore[] = []

/** A store with modules of its own, which shares only storage and locks with others, as tabs do. */
function openTab(): AuthStore {
  setActivePinia(createPinia())
  const tab = useAuthStore()
  tabs.push(tab)
  return tab
}

async function openSignedInTab(lifeSeconds?: number): Promise<AuthStore> {
  webTokenStorage.write(issueTokens('u1', lifeSeconds))
  const tab = openTab()
  expect(await tab.init()).toBe(true)
  // Plays the server's confirmation of the profile. After `init` alone, the durable scope would
  // still be null.
  tab.applyAuthoritativeIdentityProfile('u1', trainer)
  return tab
}

beforeEach(async () => {
  localStorage.clear()
  await clearKeyValues()
  server = startFakeIdentityServer()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  await loadAppConfig()
})

afterEach(() => {
  // `splice(0)` empties the list while handing over its stores, so none is disposed of again after
  // the next test.
  for (const tab of tabs.splice(0)) tab.$dispose()
  vi.useRealTimers()
  vi.unstubAllGlobals()
  markServerHealthy()
})

describe('start', () => {
  test('nobody is signed in', async () => {
    const tab = openTab()
    expect(await tab.init()).toBe(false)
    expect(tab).toMatchObject({ isInitialized: true, isAuthenticated: false, user: null })
  })

  test('a stored session goes on, its scope waits for the server', async () => {
    // The hint is what a former visit left behind. It restores ids and scope at once, but the
    // permissions stay empty and the durable scope null until the server has confirmed them.
    writeProfileHint('u1', trainer)
    webTokenStorage.write(issueTokens('u1'))
    const tab = openTab()
    await tab.init()
    expect(tab.user).toMatchObject({ firstName: 'Анна', trainerId: 't1', permissions: [] })
    expect(tab.authorizationScopeId).toBe('authz-v2:u1:Trainer:t1:t1:none')
    expect(tab.durableAuthorizationScopeId).toBeNull()
    // The stored token is still good for a while, so the start costs no refresh.
    expect(server.refreshed).toEqual([])
  })

  test('a new name outlives the tokens that tell the old one, and no later ones', async () => {
    const tab = await openSignedInTab()
    tab.updateUserName('Анна', 'Орлова')
    const next = await openSignedInTab() // its token still contains the old name
    expect(next.user).toMatchObject({ firstName: 'Анна', lastName: 'Орлова' })
    next.updateUserName('Анна', 'Лебедева')
    const { token, ...tokens } = issueTokens('u1')
    // This family name is neither the old one nor the one set by hand, which marks the tokens as
    // later news, and they win.
    const claims = { ...decodeJwtPayload(token), family_name: 'Галкина' }
    webTokenStorage.write({ ...tokens, token: fakeToken(claims) })
    const last = openTab()
    await last.init()
    expect(last.user?.lastName).toBe('Галкина')
  })

  test('an outage never costs the session, however often the page is loaded', async () => {
    writeProfileHint('u1', trainer)
    // Ten seconds of life are so few that `init` wants to refresh at once.
    webTokenStorage.write(issueTokens('u1', 10))
    server.isDown = true
    // Several loads in a row, because failures must not add up to a sign-out.
    for (let load = 0; load < 4; load += 1) {
      const tab = openTab()
      expect(await tab.init()).toBe(true)
      expect(tab).toMatchObject({ authMode: 'offline', isAuthenticated: true })
      // Offline, the scope from the hint is durable straight away, as no server can confirm it.
      expect(tab.durableAuthorizationScopeId).toBe('authz-v2:u1:Trainer:t1:t1:none')
    }
    server.isDown = false
    expect(await openTab().init()).toBe(true)
    // Failed attempts during the outage are not counted, so this is the one refresh that got
    // through.
    expect(server.refreshed).toHaveLength(1)
  })

  test('a slow identity server is not waited for nor called away, and its late answer serves', async () => {
    webTokenStorage.write(issueTokens('u1', 10))
    const answer = server.onRefresh
    // Answers later than `init` is willing to wait, so the start goes on offline in the meantime.
    server.onRefresh = (token) =>
      new Promise((resolve) => setTimeout(() => resolve(answer(token)), 3300))
    const tab = openTab()
    expect(await tab.init()).toBe(true)
    expect(tab).toMatchObject({ authMode: 'offline', isCutOff: false })
    await expect.poll(() => tab.authMode, { timeout: 2000 }).toBe('online')
    expect(tab.isCutOff).toBe(false)
    // Still one request: the late answer itself brought the tab online, not a second attempt.
    expect(server.refreshed).toHaveLength(1)
  })

  test('a clock that runs two days ahead costs neither the session nor a refresh', async () => {
    const tokens = issueTokens('u1')
    // Keeps the real function, since the mock would otherwise call itself. The tokens are issued
    // before the clock is moved.
    const { now } = Date
    vi.spyOn(Date, 'now').mockImplementation(() => now() + 48 * 60 * 60 * 1000)
    webTokenStorage.write(tokens)
    const tab = openTab()
    await tab.init()
    expect(tab).toMatchObject({ isAuthenticated: true, authMode: 'online' })
    expect(server.refreshed).toEqual([])
  })

  test('a refused session is cleared away', async () => {
    writeProfileHint('u1', trainer)
    webTokenStorage.write(issueTokens('u1', 10))
    // `invalid_grant` is how OAuth refuses a refresh token. Unlike an outage it is final, so
    // tokens and hint are both removed.
    server.onRefresh = () => Response.json({ error: 'invalid_grant' }, { status: 400 })
    const tab = openTab()
    expect(await tab.init()).toBe(false)
    // Nobody had been signed in since this load, so there is no expired session to report.
    expect(tab).toMatchObject({ isAuthenticated: false, isSessionExpired: false })
    expect([readStoredWebTokens(), readProfileHint('u1')]).toEqual([null, null])
  })

  test('a refusal to sign in silently is no failure', async () => {
    // OpenID Connect answers a silent sign-in with `login_required` when the person has no session
    // at the identity server.
    history.replaceState(null, '', '#error=login_required&state=unknown')
    expect(await openTab().init()).toBe(false)
    // Takes the fragment away again, so that later starts do not read it.
    history.replaceState(null, '', ' ')
  })
})

describe('refresh', () => {
  test.each([true, false])('tabs use each refresh token once; locks: %s', async (hasLocks) => {
    if (!hasLocks) {
      const { onLine, userAgent } = navigator
      // Leaves out `navigator.locks`, so the tabs have to agree without web locks.
      vi.stubGlobal('navigator', { onLine, userAgent })
    }
    const first = await openSignedInTab()
    const second = openTab()
    await second.init()
    // Both start at the same moment. One refresh has to serve the two of them, as a refresh token
    // can be used once.
    expect(await Promise.all([first.refreshToken(), second.refreshToken()])).toEqual([true, true])
    expect(server.refreshed).toHaveLength(1)
    expect(first.accessToken).toBe(second.accessToken)
  })

  test('an answer without a new refresh token is not accepted', async () => {
    const tab = await openSignedInTab()
    // Hands the old refresh token back instead of a new one. The store treats that as a failure
    // and goes offline, without giving up the session.
    server.onRefresh = (refreshToken) =>
      Response.json({ access_token: issueTokens('u1').token, refresh_token: refreshToken })
    await tab.refreshToken()
    expect(tab.authMode).toBe('offline')
  })

  test('a lost connection leads offline and back again', async () => {
    const tab = await openSignedInTab(90)
    const identity = getIdentitySignal()
    const scope = tab.durableAuthorizationScopeId
    server.isDown = true
    // True means that the session goes on, not that new tokens have arrived.
    expect(await tab.refreshToken()).toBe(true)
    expect(tab).toMatchObject({ authMode: 'offline', durableAuthorizationScopeId: scope })
    server.isDown = false
    window.dispatchEvent(new Event('online'))
    await expect.poll(() => tab.authMode).toBe('online')
    // Back online the profile is still unconfirmed, but the durable scope is kept, so data stored
    // under it remains in reach.
    expect(tab).toMatchObject({ isUnconfirmed: true, durableAuthorizationScopeId: scope })
    // Going offline and back is no change of identity, so running work is not aborted.
    expect(identity.aborted).toBe(false)
  })

  test('a session that went offline gets back without any event', async () => {
    const tab = await openSignedInTab(90)
    // `shouldAdvanceTime` lets the faked clock also move along with the real one.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
    server.isDown = true
    await tab.refreshToken()
    expect(tab.authMode).toBe('offline')
    server.isDown = false
    // No `online` event is sent here: the store has to try again by its own timeout.
    await vi.advanceTimersByTimeAsync(15_000)
    await expect.poll(() => tab.authMode).toBe('online')
  })

  test('a server that answers 503 for a while does not cost the session', async () => {
    const answer = server.onRefresh
    // The server can be reached but does not serve. That must count as an outage and not as a
    // refusal.
    server.onRefresh = () => new Response(null, { status: 503 })
    webTokenStorage.write(issueTokens('u1', 10))
    for (let load = 0; load < 4; load += 1) expect(await openTab().init()).toBe(true)
    server.onRefresh = answer
    const tab = openTab()
    await tab.init()
    expect(tab.authMode).toBe('online')
  })

  test('a full storage does not bring used tokens back', async () => {
    const tab = await openSignedInTab()
    // The new tokens cannot be stored, so storage still holds the used ones.
    const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
      throw new DOMException('full', 'QuotaExceededError')
    })
    await tab.refreshToken()
    full.mockRestore()
    expect(await tab.refreshToken()).toBe(true)
    // Two different refresh tokens show that the second refresh took the newer one from memory and
    // not the used one from storage.
    expect(new Set(server.refreshed).size).toBe(2)
    expect(readStoredWebTokens()?.token).toBe(tab.accessToken)
  })

  test.each([true, false])(
    'a sign-out in another tab ends this one; offline: %s',
    async (isOffline) => {
      const tab = await openSignedInTab()
      server.isDown = isOffline
      if (isOffline) await tab.refreshToken()
      // Emptying the shared storage is all that this tab can notice of a sign-out elsewhere.
      webTokenStorage.clear()
      server.isDown = false
      // An offline tab finds out when the connection returns, an online one at its next refresh.
      if (isOffline) window.dispatchEvent(new Event('online'))
      else await tab.refreshToken()
      await expect.poll(() => tab.isSessionExpired).toBe(true)
      expect(tab.user).toBeNull()
    },
  )

  /** Sends the storage event that browsers send to all other tabs, except frozen ones. */
  const tellOthers = () => {
    const key = 'palvano.auth.kcTokens'
    // Sent by hand, because browsers do not send this event to the window that made the change.
    // After a sign-out the value is null.
    window.dispatchEvent(new StorageEvent('storage', { key, newValue: localStorage.getItem(key) }))
  }
  // A page restored from the back/forward cache gets `pageshow` with `persisted` set. It has
  // missed the storage events, so it must look at the storage itself.
  const wakeUp = () =>
    window.dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }))

  test.each([
    ['signs out', null, tellOthers, true],
    ['signs out while this one sleeps', null, wakeUp, true],
    ['signs somebody else in while this one sleeps', 'u2', wakeUp, true],
    ['refreshes the tokens', 'u1', tellOthers, false],
  ])('another tab %s: this one ends at once, or goes on', async (_, owner, tell, isOver) => {
    const tab = await openSignedInTab()
    if (owner) webTokenStorage.write(issueTokens(owner))
    else webTokenStorage.clear()
    tell()
    // Checked without waiting: the tab has to react within the event handler.
    expect(tab).toMatchObject({ isSessionExpired: isOver, isAuthenticated: !isOver })
    // A tab that ends must leave the tokens of the other person in place.
    expect(readStoredWebTokens()?.ownerIdentityId ?? null).toBe(owner)
  })

  test.each([
    ['the same person', 'u1', true],
    ['somebody else', 'u2', false],
    ['nobody', null, false],
  ])('tokens are refused and the server knows %s: goes on %s', async (_, knows, goesOn) => {
    const tab = await openSignedInTab()
    const identity = getIdentitySignal()
    server.onRefresh = () => Response.json({ error: 'invalid_grant' }, { status: 400 })
    // Sets whom the identity server itself still has signed in. After a refused token the tab can
    // get new ones from that session, but just for the same person.
    server.knows = knows
    expect(await tab.refreshToken()).toBe(goesOn)
    expect(tab).toMatchObject({ isSessionExpired: !goesOn, isAuthenticated: goesOn })
    // Tab and storage have to agree in both outcomes: the same new token, or none at all.
    expect(readStoredWebTokens()?.token ?? null).toBe(tab.accessToken)
    // Running requests are aborted exactly when the session ends.
    expect(identity.aborted).toBe(!goesOn)
  })

  test('a tab lets go when somebody else signed in next to it', async () => {
    const tab = await openSignedInTab()
    const theirs = webTokenStorage.write(issueTokens('u2'))
    // The tab must let go even though no server can be asked: the owner of the stored tokens is
    // enough.
    server.isDown = true
    expect(await tab.refreshToken()).toBe(false)
    expect(tab).toMatchObject({ isSessionExpired: true, user: null })
    // The same generation shows that the other person's tokens were neither removed nor written
    // anew.
    expect(readStoredWebTokens()?.generation).toBe(theirs?.generation)
  })
})

test('a tab that was starting during a sign-out brings nobody back', async () => {
  webTokenStorage.write(issueTokens('u1', 10))
  const answer = server.onRefresh
  // Places the sign-out between the sending of the refresh and its answer. The tokens in that
  // answer are good but must be dropped, since storage was emptied meanwhile.
  server.onRefresh = (token) => {
    webTokenStorage.clear()
    return answer(token)
  }
  const tab = openTab()
  expect(await tab.init()).toBe(false)
  expect([tab.isAuthenticated, readStoredWebTokens()]).toEqual([false, null])
})

test('a login link comes also while another tab holds the lock', async () => {
  let release = (): void => {}
  // A web lock is held until the promise returned by its callback settles, so this one stays taken
  // until `release` is called.
  const isHeld = new Promise<void>((resolve) => (release = resolve))
  void navigator.locks.request(WEB_SESSION_LOCK_NAME, () => isHeld)
  expect(await openTab().prepareWebLoginUrl('/clients')).toContain('/protocol/openid-connect/auth?')
  release()
})

describe('sign-out', () => {
  const visited = vi.fn((_path: string) => Promise.resolve())

  beforeEach(() => {
    setRouteReplacer(visited)
    // Down by default: a sign-out has to succeed without the network.
    server.isDown = true
  })

  test('lets the service hear of it while the person is still signed in', async () => {
    const tab = await openSignedInTab()
    const seen: unknown[] = []
    // The farewell runs inside `logout`, after the stored tokens are gone but while the tab can
    // still refresh and use its access token.
    const takeBack = onFarewell(async () => {
      server.isDown = false
      await tab.refreshToken()
      seen.push(tab.accessToken, readStoredWebTokens()) // the stored ones are gone already
      server.isDown = true
      // A farewell that fails must not stop the sign-out.
      throw new Error('no network')
    })
    vi.spyOn(console, 'warn').mockReturnValue()
    await tab.logout()
    takeBack()
    expect(seen).toEqual([expect.any(String), null])
    expect(tab.isAuthenticated).toBe(false)
  })

  test('takes tokens along that another tab has refreshed', async () => {
    const tab = await openSignedInTab()
    // Newer tokens of the same person than this tab has in memory. Were just its own compared and
    // cleared, these would stay behind.
    webTokenStorage.write(issueTokens('u1'))
    await tab.logout()
    expect(readStoredWebTokens()).toBeNull()
    expect(tab).toMatchObject({ user: null, isAuthenticated: false, isSessionExpired: false })
    expect(visited).toHaveBeenCalledWith('/welcome')
    expect(wasSignedOut()).toBe(true)
  })

  test('does not leave the tokens behind when another tab holds the lock', async () => {
    const tab = await openSignedInTab()
    let release = (): void => {}
    void navigator.locks.request(
      WEB_SESSION_LOCK_NAME,
      () => new Promise<void>((r) => (release = r)),
    )
    // Has to finish although the lock is not released until afterwards.
    await tab.logout()
    release()
    expect(readStoredWebTokens()).toBeNull()
  })

  test("leaves somebody else's tokens alone", async () => {
    const tab = await openSignedInTab()
    // Storage now belongs to somebody else, so ending this tab's session must not clear it.
    webTokenStorage.write(issueTokens('u2'))
    await tab.terminateForAccountDeletion({ redirectPath: '/account-deletion/confirmed' })
    expect(readStoredWebTokens()?.ownerIdentityId).toBe('u2')
    expect(visited).toHaveBeenCalledWith('/account-deletion/confirmed')
  })

  test('a refresh that is still running brings nothing back', async () => {
    const tab = await openSignedInTab()
    server.isDown = false
    const answer = server.onRefresh
    let release = (): void => {}
    server.onRefresh = async (token) => {
      await new Promise<void>((resolve) => (release = resolve))
      return answer(token)
    }
    const refreshing = tab.refreshToken()
    // Waits until the request has reached the server, so that the sign-out really overlaps with
    // it.
    await expect.poll(() => server.refreshed).toHaveLength(1)
    server.isDown = true
    const leaving = tab.logout()
    // The answer arrives once the sign-out has begun. Its tokens must reach neither the tab nor
    // the storage, and the refresh reports false.
    release()
    expect(await refreshing).toBe(false)
    await leaving
    expect([tab.isAuthenticated, readStoredWebTokens()]).toEqual([false, null])
  })
})

describe('profile', () => {
  test.each<[string, string, Partial<IdentityProfile>]>([
    ['somebody else', 'u2', {}],
    ['a trainer with a client id', 'u1', { clientId: 'c1' }],
    ['a trainer in a foreign workspace', 'u1', { tenantId: 't2' }],
    ['a client without an id', 'u1', { userType: 'Client', trainerId: null }],
  ])('%s is refused', async (_, identityId, changes) => {
    const tab = await openSignedInTab()
    const { user } = tab
    const profile = { ...trainer, ...changes }
    expect(tab.applyAuthoritativeIdentityProfile(identityId, profile)).toBe(false)
    // Compares by identity: a refused profile must not even replace the user object.
    expect(tab.user).toBe(user)
  })

  test('the same profile leaves running work alone, another scope ends it', async () => {
    const tab = await openSignedInTab()
    const identity = getIdentitySignal()
    // Permissions are not part of the scope, so changing them takes effect without aborting
    // anything.
    tab.applyAuthoritativeIdentityProfile('u1', { ...trainer, permissions: ['trainers:all'] })
    expect(identity.aborted).toBe(false)
    expect(tab.hasPermission('trainers:all')).toBe(true)

    // All three ids move together; changing the tenant alone would be refused as a foreign
    // workspace.
    const moved = { ...trainer, businessUserId: 't2', trainerId: 't2', tenantId: 't2' }
    expect(tab.applyAuthoritativeIdentityProfile('u1', moved)).toBe(true)
    expect(identity.reason).toMatchObject({ name: 'RequestIdentityChangedError' })
    expect(tab.durableAuthorizationScopeId).toBe('authz-v2:u1:Trainer:t2:t2:none')
  })

  test('a refused scope is forgotten, the person stays signed in', async () => {
    const tab = await openSignedInTab()
    const identity = getIdentitySignal()
    tab.handleAuthorizationScopeMismatch()
    expect(tab).toMatchObject({ authorizationScopeId: null, isAuthenticated: true })
    // The hint goes too, so that the next start cannot restore the refused scope from it.
    expect([identity.aborted, readProfileHint('u1')]).toEqual([true, null])
  })
})
