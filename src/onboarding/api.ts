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

const asPublic = <Answer>(answer: Promise<Answer>): Promise<Answer> =>
  answer.catch((error: unknown) => {
    throw toPublicRequestError(error)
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
    asPublic(readJson(getPublicApiClient().get(pathTo`public/onboarding/${code}`, { signal }))),

  submitForm: (code: string, registration: OnboardingRegistration): Promise<unknown> =>
    asPublic(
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
    return asPublic(readText(getPublicUploadClient().post(path, { body, signal })))
  },
}

export const publicInvitationsApi = {
  getInvitation: (code: string, signal?: AbortSignal): Promise<PublicInvitation> =>
    asPublic(readJson(getPublicApiClient().get(pathTo`public/invitations/${code}`, { signal }))),

  acceptInvitation: (code: string, request: AcceptInvitationRequest): Promise<void> =>
    asPublic(
      readVoid(
        getPublicSubmitApiClient().post(pathTo`public/invitations/${code}/accept`, {
          json: request,
        }),
      ),
    ),
}
