import { apiClient, readJson } from '@/core/http'
import { pathTo } from '@/core/path'
import type { UploadGrant, UploadGrantRequest } from '@/core/uploads'
import type { AttachmentContent, ClientAttachment } from '@/domain/attachment'

export interface NewAttachment {
  /** Of the uploaded file. */
  storageKey: string
  originalFileName: string
  contentType: string
  sizeBytes: number
  title: string
  note: string | null
}

const pathOf = (clientId: string) => pathTo`clients/${clientId}/attachments`

export const clientAttachmentsApi = {
  generateUploadGrant: (clientId: string, json: UploadGrantRequest): Promise<UploadGrant> =>
    readJson(apiClient.post(pathTo`${pathOf(clientId)}/upload-grant`, { json })),
  confirmUpload: (clientId: string, json: NewAttachment): Promise<unknown> =>
    readJson(apiClient.post(pathOf(clientId), { json })),
  list: (clientId: string): Promise<ClientAttachment[]> =>
    readJson(apiClient.get(pathOf(clientId))),
  getContent: (clientId: string, attachmentId: string): Promise<AttachmentContent> =>
    readJson(apiClient.get(pathTo`${pathOf(clientId)}/${attachmentId}/content`)),
}
