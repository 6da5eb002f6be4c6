import { apiClient, readJson, readVoid } from '@/core/http'
import type { UploadGrant, UploadGrantRequest } from '@/core/uploads'

interface Feedback {
  subject: string | null
  message: string
  /** Of the stored picture. */
  screenshotKey: string | null
}

export const feedbackApi = {
  getUploadGrant: (file: Omit<UploadGrantRequest, 'fileName'>): Promise<UploadGrant> =>
    readJson(apiClient.post('feedback/upload-grant', { json: file })),

  create: (feedback: Feedback): Promise<void> =>
    readVoid(apiClient.post('feedback', { json: feedback })),
}
