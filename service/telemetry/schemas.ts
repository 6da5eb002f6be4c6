/*
 * Describes the bodies that the telemetry routes accept, and the attribution of a new trainer. The
 * objects are strict: a field that isn't listed makes the whole body invalid. Fragments for
 * campaign and visitor are spread into both the marketing event and the attribution, so changing a
 * fragment changes both.
 */
import * as z from 'zod'

const text = z.string().min(1)
/**
 * Null is accepted, an empty string is not. The key itself must be present unless the field adds
 * optional().
 */
const word = (longest: number) => z.string().min(1).max(longest).nullable()

const campaign = {
  utmSource: word(100),
  utmMedium: word(100),
  utmCampaign: word(200),
  utmContent: word(200),
  utmTerm: word(200),
}

/**
 * Letters, digits, underscores and hyphens only, so a UUID with its 36 characters fits.
 */
const visitor = {
  anonymousId: z.string().regex(/^[\w-]{1,100}$/),
  sessionId: z.string().regex(/^[\w-]{1,100}$/),
}

/** Fields that only some of the application's or the public page's events have are optional. */
export const marketingEvent = z.strictObject({
  eventName: z.enum([
    'landing_page_view',
    'landing_scroll_depth',
    'landing_section_view',
    'landing_cta_click',
    'landing_engagement',
    'welcome_opened',
    'registration_started',
    'trainer_registered',
  ]),
  ...visitor,
  pageUrl: word(2000),
  path: word(2000),
  referrer: word(2000),
  ...campaign,
  scrollDepth: z.int().min(0).max(100).optional(),
  activeTimeMs: z.int().min(0).optional(),
  ctaId: word(100).optional(),
  sectionId: word(100).optional(),
  screenWidth: z.number().nullable(),
  screenHeight: z.number().nullable(),
  viewportWidth: z.number(),
  viewportHeight: z.number(),
  language: text.nullable(),
  timeZone: text.nullable(),
  occurredAt: z.iso.datetime({ precision: 3 }),
  properties: z.record(z.string(), z.unknown()),
})

/**
 * Stricter than the sizes in marketingEvent: 0, fractions and values above 10,000 are refused,
 * while null passes.
 */
const size = z.int().min(1).max(10_000).nullable()

/** How a new trainer has found the application. */
export const attribution = z.strictObject({
  client: z.strictObject({
    channel: z.enum(['android', 'ios', 'pwa', 'web']),
    screenWidth: size,
    screenHeight: size,
    viewportWidth: size,
    viewportHeight: size,
  }),
  acquisition: z.strictObject({
    ...visitor,
    landingPath: z.string().startsWith('/').max(300),
    referrer: word(500),
    ...campaign,
    ctaId: word(100),
  }),
})

/**
 * A duration may last up to seven days (604,800,000 ms), and attempts are counted from 1, so 0 is
 * refused.
 */
export const operationalEvent = z.strictObject({
  eventType: text,
  code: z.string().optional(),
  reason: text,
  trigger: text,
  result: text,
  platform: z.enum([
    'android_native',
    'ios_native',
    'ios_pwa',
    'ios_browser',
    'android_browser',
    'desktop_browser',
    'unknown',
  ]),
  navigatorOnline: z.boolean(),
  standalone: z.boolean(),
  serviceWorkerControlled: z.boolean(),
  configSource: z.enum(['server', 'fallback', 'native', 'unknown']),
  durationMs: z.number().min(0).max(604_800_000),
  attemptCount: z.int().min(1).max(100),
})

/**
 * The url and userAgent may be empty strings, unlike the fields declared as text. Optional fields
 * may be left out but not sent as null. The timestamp needs exactly three decimals, as
 * toISOString() writes them.
 */
export const errorReport = z.strictObject({
  type: text,
  appVersion: text,
  runtime: z.enum(['web', 'native']),
  url: z.string(),
  userAgent: z.string(),
  timestamp: z.iso.datetime({ precision: 3 }),
  message: z.string().optional(),
  stack: z.string().optional(),
  reason: z.string().optional(),
  filename: z.string().optional(),
  lineno: z.number().optional(),
  colno: z.number().optional(),
  info: z.string().optional(),
  componentName: z.string().optional(),
})
