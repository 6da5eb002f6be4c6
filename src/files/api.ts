/*
 * Requests for the files attached to a client, all below one path per client. An upload takes two
 * calls here: `generateUploadGrant` before the file is sent, and `confirmUpload` with its storage
 * key afterwards. The `read…` helpers turn each response into the promised type.
 */
import { apiClient, readGone, readJson, readJsonOrNull, readList, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'
import type { UploadGrant, UploadGrantRequest } from '@/core/uploads'
import type { AttachmentContent, ClientAttachment } from '@/domain/attachment'

export interface NewAttachment {
  /** The uploaded file's key in the object storage. */
  storageKey: string
  originalFileName: string
  contentType: string
  sizeBytes: number
  title: string
  note: string | null
}

/**
 * The part of an attachment that can be edited later; `update` sends both fields together.
 */
export type AttachmentWords = Pick<ClientAttachment, 'title' | 'note'>

/** These requests are idempotent, so a lost answer can be asked for again. */
const AGAIN = { retry: { limit: 1, methods: ['patch', 'delete'] } }

const pathOf = (clientId: string) => pathTo`clients/${clientId}/attachments`

export const clientAttachmentsApi = {
  generateUploadGrant: (clientId: string, json: UploadGrantRequest): Promise<UploadGrant> =>
    readJson(apiClient.post(pathTo`${pathOf(clientId)}/upload-grant`, { json })),
  // Sent without `AGAIN`, which covers only patch and delete: repeating a POST could register the
  // file twice.
  confirmUpload: (clientId: string, json: NewAttachment): Promise<unknown> =>
    readJson(apiClient.post(pathOf(clientId), { json })),
  list: (clientId: string): Promise<ClientAttachment[]> =>
    readList(apiClient.get(pathOf(clientId))),
  /** Null for an unknown or deleted attachment. */
  get: (clientId: string, attachmentId: string): Promise<ClientAttachment | null> =>
    readJsonOrNull(apiClient.get(pathTo`${pathOf(clientId)}/${attachmentId}`)),
  getContent: (clientId: string, attachmentId: string): Promise<AttachmentContent> =>
    readJson(apiClient.get(pathTo`${pathOf(clientId)}/${attachmentId}/content`)),
  // Gives an address for the file, not its bytes, so the caller has to open it separately.
  getDownloadUrl: (clientId: string, attachmentId: string): Promise<{ downloadUrl: string }> =>
    readJson(apiClient.get(pathTo`${pathOf(clientId)}/${attachmentId}/download`)),
  // Setting the same title and note twice ends in the same state, which is what allows the retry.
  update: (clientId: string, attachmentId: string, json: AttachmentWords): Promise<void> =>
    readVoid(apiClient.patch(pathTo`${pathOf(clientId)}/${attachmentId}`, { json, ...AGAIN })),
  delete: (clientId: string, attachmentId: string): Promise<void> =>
    readGone(apiClient.delete(pathTo`${pathOf(clientId)}/${attachmentId}`, AGAIN)),
}
