/*
 * Sends feedback in two steps: a grant to upload the screenshot, then the letter that names its
 * storage key.
 */
import { apiClient, readJson, readVoid } from '@/core/http'
import type { UploadGrant, UploadGrantRequest } from '@/core/uploads'

interface Feedback {
  subject: string | null
  message: string
  /** The storage key of the screenshot. */
  screenshotKey: string | null
}

export const feedbackApi = {
  // Picks the two fields, so that nothing else in the request object is sent.
  getUploadGrant: ({ contentType, sizeBytes }: UploadGrantRequest): Promise<UploadGrant> =>
    readJson(apiClient.post('feedback/upload-grant', { json: { contentType, sizeBytes } })),

  create: (feedback: Feedback): Promise<void> =>
    readVoid(apiClient.post('feedback', { json: feedback })),
}
