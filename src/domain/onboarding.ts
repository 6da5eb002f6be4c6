import type { NewClientAccount } from './registration'

/** A trainer's reusable link: whoever opens it may become their client. */
export interface OnboardingLink {
  id: string
  /** The last part of the link's address. */
  code: string
  title: string | null
  questionnaireTemplateName: string | null
  /** "Active", "Deactivated"; any other status counts as expired. */
  status: string
  /** After this date the link has expired, even if its status is still "Active". */
  expiryDate: string
  usageCount: number
  /** Null or 0 without a limit. */
  maxUses: number | null
}

export type OnboardingLinkState = 'active' | 'usedUp' | 'expired' | 'deactivated'

export function getLinkState(
  {
    status,
    expiryDate,
    usageCount,
    maxUses,
  }: Pick<OnboardingLink, 'status' | 'expiryDate' | 'usageCount' | 'maxUses'>,
  now: Date,
): OnboardingLinkState {
  if (status === 'Deactivated') return 'deactivated'
  if (Date.parse(expiryDate) < now.getTime()) return 'expired'
  if (maxUses && usageCount >= maxUses) return 'usedUp'
  return status === 'Active' ? 'active' : 'expired'
}

const DAY = 86_400_000

/** The last, incomplete day counts as a whole one. */
export const countLinkDaysLeft = (expiryDate: string, now: Date): number =>
  Math.max(0, Math.ceil((Date.parse(expiryDate) - now.getTime()) / DAY))

export const LINK_EXPIRY_OPTIONS = { 7: '7 дней', 14: '14 дней', 30: '30 дней', 90: '90 дней' }

export const LONGEST_LINK_TITLE = 100

/** Empty fields are left out of the request. */
export interface CreateOnboardingLinkRequest {
  title?: string
  questionnaireTemplateId?: string
  maxUses?: number
  expiryDays: number
}

export type PublicQuestionType =
  | 'ShortText'
  | 'LongText'
  | 'MultipleChoice'
  | 'Checkbox'
  | 'Number'
  | 'Date'

export interface PublicQuestion {
  id: string
  text: string
  type: PublicQuestionType
  required: boolean
  options: string[]
}

export interface PublicPhotoGuide {
  instructions: string | null
  referenceImageUrls: string[]
  videoUrl: string | null
}

/** How a trainer presents themself to people who open one of their links. */
export interface PublicBranding {
  trainerName: string
  logoUrl: string | null
  primaryColor: string | null
  welcomeMessage: string | null
}

/** What people see who open a trainer's link. */
export interface PublicOnboardingForm extends PublicBranding {
  /** False when the link exists but no longer works. */
  isValid: boolean
  /** The service's error code when the link no longer works. */
  errorCode?: string
  questions?: PublicQuestion[]
  /** Null when the form asks for no photos. */
  photoGuide: PublicPhotoGuide | null
}

export interface OnboardingPhoto {
  /** The storage key from the upload's answer. */
  key: string
  /** 1 front, 2 side, 3 back. */
  poseId: number
  /** From 1 to 4, as sent with the upload. */
  uploadSlot: number
}

export const ONBOARDING_PHOTO_SLOTS = [1, 2, 3, 4] as const

export interface OnboardingRegistration extends NewClientAccount {
  /**
   * The same for all photos and repeated tries of one sign-up, so that the service recognises repetitions.
   */
  uploadAttemptId: string
  firstName: string
  lastName?: string
  goalId: number
  levelId: number
  age?: number
  height?: number
  startWeight?: number
  contraindications?: string[]
  answers?: { questionId: string; answerText: string }[]
  photos?: OnboardingPhoto[]
}

/** The first steps of a new trainer. */
export type OnboardingStepKey =
  | 'profile'
  | 'program'
  | 'client'
  | 'program-assigned'
  | 'schedule'
  | 'client-active'
  | 'progress'
  | 'feedback'

export interface OnboardingProgress {
  /** `weight` is a percentage. Other versions of the service may send fewer steps or unknown ones. */
  steps: { key: string; weight: number; done: boolean }[]
  progressPercent: number
  /** The trainer has closed the list of first steps. */
  isCompleted: boolean
}
