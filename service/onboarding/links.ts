/*
 * Stores the links by which clients sign up with a trainer, and decides whether a link still
 * works. The status is never stored: it is computed from the row and the clock whenever it is
 * needed, so a link expires without a write. The public form, the refusal of requests and the
 * trainer's own list share that computation and so agree about a link.
 */
import { randomBytes, randomUUID } from 'node:crypto'

import type { OnboardingLink } from '@/domain/onboarding'

import { problem, type ApiContext } from '../api/http'
import { questionnaireTemplates } from '../questionnaires/questionnaires'
import { table, type Row } from '../store'

/**
 * In milliseconds, the unit of `Date.now()`.
 */
const DAY = 86_400_000

export interface OnboardingLinkRow extends Row {
  trainerId: string
  code: string
  title: string | null
  questionnaireTemplateId: string | null
  expiryDate: string
  usageCount: number
  maxUses: number | null
  isDeactivated: boolean
  createdOnUtc: string
}

export const onboardingLinks = table<OnboardingLinkRow>('onboardingLinks')

/**
 * The HTTP status and the error code sent for each reason a link no longer works.
 */
const REFUSALS = {
  Deactivated: [410, 'OnboardingLinks.NotValid'],
  Expired: [410, 'OnboardingLinks.Expired'],
  UsedUp: [409, 'OnboardingLinks.UsageLimitReached'],
} as const

function statusOf(link: OnboardingLinkRow): keyof typeof REFUSALS | 'Active' {
  // The first match wins: a link that is both deactivated and expired is reported as deactivated.
  if (link.isDeactivated) return 'Deactivated'
  // The moment of expiry itself already counts as expired.
  if (Date.parse(link.expiryDate) <= Date.now()) return 'Expired'
  // Without `maxUses` there is no limit. With a limit of 5, the link is active at 4 uses and used
  // up at 5.
  return link.maxUses !== null && link.usageCount >= link.maxUses ? 'UsedUp' : 'Active'
}

/** The error code for a link that no longer works. */
export function findErrorCode(link: OnboardingLinkRow): string | undefined {
  const status = statusOf(link)
  return status === 'Active' ? undefined : REFUSALS[status][1]
}

export function refuseInvalid(link: OnboardingLinkRow): void {
  const linkStatus = statusOf(link)
  if (linkStatus === 'Active') return
  const [status, error_code] = REFUSALS[linkStatus]
  throw problem(status, { error_code })
}

export function findLink(context: ApiContext): OnboardingLinkRow {
  const link = onboardingLinks.find(({ code }) => code === context.req.param('code'))
  if (!link) throw problem(404, { error_code: 'OnboardingLinks.NotFoundByCode' })
  return link
}

export function describeLink(link: OnboardingLinkRow): OnboardingLink {
  const { id, code, title, questionnaireTemplateId, expiryDate, usageCount, maxUses } = link
  // The name is null when no questionnaire is found, so the link can still be described.
  const { name = null } = questionnaireTemplates.get(questionnaireTemplateId ?? '') ?? {}
  const questionnaireTemplateName = name
  const status = statusOf(link)
  return { id, code, title, questionnaireTemplateName, status, expiryDate, usageCount, maxUses }
}

interface NewLink extends Pick<
  OnboardingLinkRow,
  'trainerId' | 'title' | 'questionnaireTemplateId' | 'maxUses'
> {
  expiryDays: number
}

export function addLink({ expiryDays, ...link }: NewLink): OnboardingLinkRow {
  // Read once for both dates, so that the expiry lies exactly `expiryDays` days after the
  // creation.
  const now = Date.now()
  return onboardingLinks.put({
    id: randomUUID(),
    ...link,
    code: randomBytes(9).toString('base64url'),
    expiryDate: new Date(now + expiryDays * DAY).toISOString(),
    usageCount: 0,
    isDeactivated: false,
    createdOnUtc: new Date(now).toISOString(),
  })
}
