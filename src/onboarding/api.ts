import {
  apiClient,
  getPublicApiClient,
  getPublicSubmitApiClient,
  getPublicUploadClient,
  readJson,
  readText,
  readVoid,
} from '@/core/http'
import { pathTo } from '@/core/path'
import type { AcceptInvitationRequest, PublicInvitation } from '@/domain/invitation'
import type {
  CreateOnboardingLinkRequest,
  OnboardingLink,
  OnboardingRegistration,
  PublicOnboardingForm,
} from '@/domain/onboarding'

import { toPublicRequestError } from './publicRequestErrors'
import { toPhotoUploadError, toRegistrationSubmitError } from './registrationErrors'

/** Failures go on as something else: they carry the link's code and what people entered. */
const failAs = <Answer>(toError: (error: unknown) => Error, answer: Promise<Answer>) =>
  answer.catch((error: unknown): never => {
    throw toError(error)
  })

interface PhotoUpload {
  uploadAttemptId: string
  slot: number
  file: File
  signal?: AbortSignal
}

export const onboardingLinksApi = {
  getLinks: (signal?: AbortSignal): Promise<OnboardingLink[]> =>
    readJson(apiClient.get('onboarding-links', { signal })),

  createLink: (link: CreateOnboardingLinkRequest): Promise<OnboardingLink> =>
    readJson(apiClient.post('onboarding-links', { json: link })),

  deactivateLink: (id: string): Promise<void> =>
    readVoid(apiClient.delete(pathTo`onboarding-links/${id}`)),

  getForm: (code: string, signal?: AbortSignal): Promise<PublicOnboardingForm> =>
    failAs(
      toPublicRequestError,
      readJson(getPublicApiClient().get(pathTo`public/onboarding/${code}`, { signal })),
    ),

  submitForm: (code: string, registration: OnboardingRegistration): Promise<unknown> =>
    failAs(
      toRegistrationSubmitError,
      readJson(
        getPublicSubmitApiClient().post(pathTo`public/onboarding/${code}/submit`, {
          json: registration,
        }),
      ),
    ),

  /** Answers with the photo's key, by which the registration names it. */
  uploadPhoto(code: string, { uploadAttemptId, slot, file, signal }: PhotoUpload): Promise<string> {
    const body = new FormData()
    body.append('uploadAttemptId', uploadAttemptId)
    body.append('uploadSlot', String(slot))
    body.append('file', file)
    const path = pathTo`public/onboarding/${code}/upload-photo`
    return failAs(
      toPhotoUploadError,
      readText(getPublicUploadClient().post(path, { body, signal })),
    )
  },
}

export const publicInvitationsApi = {
  getInvitation: (code: string, signal?: AbortSignal): Promise<PublicInvitation> =>
    failAs(
      toPublicRequestError,
      readJson(getPublicApiClient().get(pathTo`public/invitations/${code}`, { signal })),
    ),

  /** Answers with nothing; where there is something, somebody else has answered. */
  acceptInvitation: (code: string, request: AcceptInvitationRequest): Promise<unknown> =>
    failAs(
      toRegistrationSubmitError,
      readJson(
        getPublicSubmitApiClient().post(pathTo`public/invitations/${code}/accept`, {
          json: request,
        }),
      ),
    ),
}
