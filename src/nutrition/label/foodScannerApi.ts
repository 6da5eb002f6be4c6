/*
 * Holds the requests of a label scan. A session is created first, and its id is part of the path
 * of every other request except resolve, which needs only a barcode. Each photo gets a grant and
 * is committed after its upload, which happens outside this object.
 */
import { apiV2Client, readJson, readJsonOrNull, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'
import type { UploadGrant } from '@/core/uploads'
import type {
  EvidenceRequest,
  FoodScannerSession,
  LabelSlot,
  LabelSubmission,
} from '@/domain/labelScan'

/** The service reads photos of a package's label. */
export const foodScannerApi = {
  // The session starts without a barcode, which is sent as an explicit null.
  createSession: (): Promise<{ sessionId: string }> =>
    readJson(apiV2Client.post('food-scanner/sessions', { json: { clientGtin: null } })),

  /** Finds the food with this barcode; null if there is none. */
  resolve: (gtin: string): Promise<{ catalogItemId: string } | null> =>
    readJsonOrNull(apiV2Client.post('food-scanner/resolve', { json: { gtin } })),

  // The request announces the type, size and SHA-256 of the photo; the grant is then handed to the
  // upload.
  grantEvidence: (id: string, json: EvidenceRequest): Promise<UploadGrant> =>
    readJson(apiV2Client.post(pathTo`food-scanner/sessions/${id}/evidence/grant`, { json })),

  // Has no body, since the path already names the session and the slot. sendEvidence calls it only
  // after the upload has succeeded.
  commitEvidence: (id: string, slot: LabelSlot): Promise<void> =>
    readVoid(apiV2Client.post(pathTo`food-scanner/sessions/${id}/evidence/${slot}/commit`)),

  submit: (id: string, json: LabelSubmission): Promise<void> =>
    readVoid(apiV2Client.post(pathTo`food-scanner/sessions/${id}/submit`, { json })),

  getSession: (id: string): Promise<FoodScannerSession> =>
    readJson(apiV2Client.get(pathTo`food-scanner/sessions/${id}`)),

  cancel: (id: string): Promise<void> =>
    readVoid(apiV2Client.post(pathTo`food-scanner/sessions/${id}/cancel`)),
}
