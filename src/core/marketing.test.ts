import { beforeEach, expect, test, vi } from 'vitest'

import { buildRegistrationAttribution, trackMarketingEvent } from './marketing'

const LAST_TOUCH = 'palvano_marketing_last_touch'

beforeEach(() => localStorage.clear())

test('a registration tells how the visitor came, without foreign queries or unfit values', () => {
  localStorage.setItem(
    LAST_TOUCH,
    JSON.stringify({
      anonymousId: 'anon.with dots',
      sessionId: 'sess_1',
      path: '/about/?utm_source=x#top',
      referrer: 'https://search.example/find?q=secret#part',
      utmSource: `${'s'.repeat(120)}`,
      utmTerm: ' \t ',
      lastCtaId: 'hero',
    }),
  )
  const { acquisition } = buildRegistrationAttribution() ?? {}
  expect(acquisition).toMatchObject({
    anonymousId: expect.stringMatching(/^anon_[0-9a-f]{32}$/),
    sessionId: 'sess_1',
    landingPath: '/about/',
    referrer: 'https://search.example/find',
    utmSource: 's'.repeat(100),
    utmTerm: null,
    ctaId: 'hero',
  })
  expect(buildRegistrationAttribution()?.acquisition.anonymousId).toBe(acquisition?.anonymousId)
})

test.each(['[1]', 'null', '{', `"${'x'.repeat(16_384)}"`])(
  'an unfit note of the public site counts as none: %.12s',
  (text) => {
    localStorage.setItem(LAST_TOUCH, text)
    expect(buildRegistrationAttribution()?.acquisition.landingPath).toBe(location.pathname)
  },
)

test('an event says where somebody came from, and nothing of people or sign-ins', () => {
  const fetchUrl = vi.fn<typeof fetch>().mockRejectedValue(new TypeError('Failed to fetch'))
  vi.stubGlobal('fetch', fetchUrl)
  const address = location.pathname + location.search
  localStorage.setItem(
    LAST_TOUCH,
    JSON.stringify({
      landingUrl: 'https://me:key@app.example/about/?utm_source=vk&email=anna#secret',
      referrer: 'https://app.example/join/anna?redirect=/clients/17',
    }),
  )
  history.replaceState(null, '', '/clients/7b1e-4f/overview?redirect=/clients/17#code=secret')
  trackMarketingEvent('welcome_opened', { sectionId: 'welcome' }, { token: 'abc' })
  history.replaceState(null, '', address)
  vi.unstubAllGlobals()
  const [url, request] = fetchUrl.mock.lastCall ?? []
  expect(url).toBe('/api/v1.0/marketing/events')
  expect(request?.headers).toMatchObject({ Authorization: 'Bearer abc' })
  expect(JSON.parse(String(request?.body))).toMatchObject({
    sectionId: 'welcome',
    pageUrl: 'https://app.example/about/?utm_source=vk',
    path: '/clients/:id/overview',
    referrer: 'https://app.example/join/:id',
    properties: { currentUrl: `${location.origin}/clients/:id/overview` },
  })
})
