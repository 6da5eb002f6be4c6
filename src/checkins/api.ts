/*
 * Maps check-in operations to HTTP requests, in separate objects for a trainer's view of clients,
 * the trainer's templates and a client's own check-ins. Each method builds a relative path, sends
 * the request through the shared client and hands the pending response to the reader that fits its
 * result type. Ids enter paths through the `pathTo` tag, and the reading methods accept a signal
 * with which the caller can cancel them.
 */
import { apiClient, readGone, readJson, readJsonOrNull, readList, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'
import type { UploadGrant, UploadGrantRequest } from '@/core/uploads'
import type {
  Checkin,
  CheckinSubmission,
  CheckinTemplate,
  CheckinTemplateSummary,
  NewCheckinFeedback,
  NewCheckinTemplate,
  TrainerCheckinSubmission,
} from '@/domain/checkin'

/** The check-ins of a trainer's clients. */
export const checkinsApi = {
  // The client is chosen by a query parameter, while the other methods here address a check-in by
  // its own id.
  getCheckins: (clientId: string, signal?: AbortSignal): Promise<Checkin[]> =>
    readList(apiClient.get('check-ins', { searchParams: { clientId }, signal })),

  /**
   * Null if it no longer exists: taking a template from a client deletes the client's pending check-ins.
   */
  getCheckin: (id: string, signal?: AbortSignal): Promise<Checkin | null> =>
    readJsonOrNull(apiClient.get(pathTo`check-ins/${id}`, { signal })),

  // Takes the trainer's submission type, which is distinct from the one that clients send to
  // `my/check-ins`.
  submitCheckin: (id: string, submission: TrainerCheckinSubmission): Promise<void> =>
    readVoid(apiClient.post(pathTo`check-ins/${id}/submit`, { json: submission })),

  giveFeedback: (id: string, feedback: NewCheckinFeedback): Promise<void> =>
    readVoid(apiClient.post(pathTo`check-ins/${id}/feedback`, { json: feedback })),
}

/** The trainer's check-in templates. */
export const checkinTemplatesApi = {
  getTemplates: (signal?: AbortSignal): Promise<CheckinTemplateSummary[]> =>
    readList(apiClient.get('check-in-templates', { signal })),

  /** Null if the template doesn't exist. */
  getTemplate: (id: string, signal?: AbortSignal): Promise<CheckinTemplate | null> =>
    readJsonOrNull(apiClient.get(pathTo`check-in-templates/${id}`, { signal })),

  // The result is typed as unknown, so callers can't use the created template without checking its
  // shape.
  createTemplate: (template: NewCheckinTemplate): Promise<unknown> =>
    readJson(apiClient.post('check-in-templates', { json: template })),

  // Sends the fields alone, wrapped in an object; measurement points have their own request.
  updateFields: (id: string, fields: NewCheckinTemplate['fields']): Promise<void> =>
    readVoid(apiClient.put(pathTo`check-in-templates/${id}/fields`, { json: { fields } })),

  configureMeasurementPoints: (id: string, measurementPoints: number[]): Promise<void> =>
    readVoid(
      apiClient.put(pathTo`check-in-templates/${id}/measurement-points`, {
        json: { measurementPoints },
      }),
    ),

  deleteTemplate: (id: string): Promise<void> =>
    readGone(apiClient.delete(pathTo`check-in-templates/${id}`)),
}

/** A client's own check-ins. */
export const myCheckinsApi = {
  // Takes no client id, since the `my/` paths stand for the signed-in client.
  getMyCheckins: (signal?: AbortSignal): Promise<Checkin[]> =>
    readList(apiClient.get('my/check-ins', { signal })),

  getMyCheckin: (id: string, signal?: AbortSignal): Promise<Checkin | null> =>
    readJsonOrNull(apiClient.get(pathTo`my/check-ins/${id}`, { signal })),

  submitMyCheckin: (id: string, submission: CheckinSubmission): Promise<void> =>
    readVoid(apiClient.post(pathTo`my/check-ins/${id}/submit`, { json: submission })),

  markMyCheckinFeedbackViewed: (id: string): Promise<void> =>
    readVoid(apiClient.post(pathTo`my/check-ins/${id}/view-feedback`)),

  // The request names no check-in in its path, unlike the submission.
  requestCheckinUploadGrant: (request: UploadGrantRequest): Promise<UploadGrant> =>
    readJson(apiClient.post('my/check-ins/upload-grant', { json: request })),
}
