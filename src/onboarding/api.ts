/*
 * Sends the requests for onboarding links and client invitations. Managing links goes through
 * `apiClient`, and its errors reach the caller as they are. The requests made with a link's code
 * use separate clients for reading, submitting and uploading, and pass through `failAs`, which
 * swaps their errors for ones made by a converter suited to the request. Photos are uploaded
 * before the registration, which refers to them by key.
 */
import {
  apiClient,
  getPublicApiClient,
  getPublicSubmitApiClient,
  getPublicUploadClient,
  readGone,
  readJson,
  readList,
  readText,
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

/** Replaces request errors, since these contain the link's secret code and the entered data. */
const failAs = <Answer>(toError: (error: unknown) => Error, answer: Promise<Answer>) =>
  answer.catch((error: unknown): never => {
    // Throwing keeps the promise rejected, and the return type `never` keeps the result typed as
    // `Answer` alone.
    throw toError(error)
  })

interface PhotoUpload {
  /**
   * Has to equal the `uploadAttemptId` of the registration that is sent later; the join form uses
   * the link's id for both.
   */
  uploadAttemptId: string
  slot: number
  file: File
  signal?: AbortSignal
}

export const onboardingLinksApi = {
  getLinks: (signal?: AbortSignal): Promise<OnboardingLink[]> =>
    readList(apiClient.get('onboarding-links', { signal })),

  createLink: (link: CreateOnboardingLinkRequest): Promise<OnboardingLink> =>
    readJson(apiClient.post('onboarding-links', { json: link })),

  deactivateLink: (id: string): Promise<void> =>
    readGone(apiClient.delete(pathTo`onboarding-links/${id}`)),

  // An abort through `signal` rejects too, so it also passes through `toPublicRequestError`.
  getForm: (code: string, signal?: AbortSignal): Promise<PublicOnboardingForm> =>
    failAs(
      toPublicRequestError,
      readJson(getPublicApiClient().get(pathTo`public/onboarding/${code}`, { signal })),
    ),

  // Shares its client and error converter with `acceptInvitation`, so a refused sign-up is
  // reported alike for both kinds of link.
  submitForm: (code: string, registration: OnboardingRegistration): Promise<unknown> =>
    failAs(
      toRegistrationSubmitError,
      readJson(
        getPublicSubmitApiClient().post(pathTo`public/onboarding/${code}/submit`, {
          json: registration,
        }),
      ),
    ),

  /** Resolves to the photo's key, which the registration request has to contain. */
  uploadPhoto(code: string, { uploadAttemptId, slot, file, signal }: PhotoUpload): Promise<string> {
    // Form data holds strings and files, hence the converted slot number. No content type is set
    // here, since the browser adds it together with the boundary between the parts.
    const body = new FormData()
    body.append('uploadAttemptId', uploadAttemptId)
    body.append('uploadSlot', String(slot))
    body.append('file', file)
    const path = pathTo`public/onboarding/${code}/upload-photo`
    // The answer is read as text because it is the key itself, not an object around it.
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

  /**
   * The service answers without a body. `readJson` fails if a proxy or another server answers with a page.
   */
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
