import { apiClient, readJson, readJsonOrNull, toSearchParams } from '@/core/http'
import { pathTo } from '@/core/path'
import type { ClientDraft, ClientDraftListItem, ClientDraftStatus } from '@/domain/client'

export interface ClientDraftListParams {
  page?: number
  pageSize?: number
  searchTerm?: string
  statusId?: ClientDraftStatus
}

export interface ClientDraftPage {
  items: ClientDraftListItem[]
  totalCount: number
}

/** Requests for recording aren't here: they go through the outbox, see `draftChanges.ts`. */
export const clientDraftsApi = {
  getDrafts: (params: ClientDraftListParams, signal?: AbortSignal): Promise<ClientDraftPage> =>
    readJson(
      apiClient.get('client-drafts', { searchParams: toSearchParams({ ...params }), signal }),
    ),

  /** The draft; null if it is unknown or deleted. */
  getDraft: (draftId: string, signal?: AbortSignal): Promise<ClientDraft | null> =>
    readJsonOrNull(apiClient.get(pathTo`client-drafts/${draftId}`, { signal })),

  /** Resolves to the client's id. */
  convertToClient: (draftId: string): Promise<string> =>
    readJson(apiClient.post(pathTo`client-drafts/${draftId}/convert-to-client`)),
}
