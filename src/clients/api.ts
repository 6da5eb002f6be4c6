/*
 * Holds the requests about clients and their invitations. Each method builds a path, sends the
 * request and passes it to one of the readers from `@/core/http`, which turns the answer into
 * data, null or nothing. No state is kept here, and the calls that read take an optional signal to
 * abort them.
 */
import {
  apiClient,
  readGone,
  readJson,
  readJsonOrNull,
  readVoid,
  toSearchParams,
} from '@/core/http'
import { pathTo } from '@/core/path'
import type {
  CheckInAssignment,
  Client,
  ClientPage,
  ClientStatusChange,
  NewClient,
} from '@/domain/client'
import type { Invitation } from '@/domain/invitation'

/**
 * Unset filters stay out of the address: page 2 with an empty `searchTerm` and a null `statusId`
 * asks for `clients?page=2`.
 */
export interface ClientFilters {
  page?: number
  pageSize?: number
  searchTerm?: string | null
  statusId?: number | null
}

export interface NewCheckInAssignment extends CheckInAssignment {
  /** False: the first check-in is due after one interval. */
  firstCheckInImmediate?: boolean
}

export const clientsApi = {
  getClients: (filters: ClientFilters, signal?: AbortSignal): Promise<ClientPage> =>
    readJson(apiClient.get('clients', { searchParams: toSearchParams({ ...filters }), signal })),

  /** Null for an unknown or deleted client. */
  getClient: (id: string, signal?: AbortSignal): Promise<Client | null> =>
    readJsonOrNull(apiClient.get(pathTo`clients/${id}`, { signal })),

  /** Resolves to the new client's id. */
  createClient: (client: NewClient): Promise<string> =>
    readJson(apiClient.post('clients', { json: client })),

  // The change itself is the last part of the path, as in `clients/anna/archive`, so renaming a
  // `ClientStatusChange` value changes the address.
  changeStatus: (id: string, change: ClientStatusChange): Promise<void> =>
    readVoid(apiClient.post(pathTo`clients/${id}/${change}`)),
  deleteClient: (id: string): Promise<void> => readGone(apiClient.delete(pathTo`clients/${id}`)),

  // A null text is sent as `{"text":null}`; undefined would drop out of the JSON.
  setTrainerNote: (id: string, text: string | null): Promise<void> =>
    readVoid(apiClient.put(pathTo`clients/${id}/trainer-note`, { json: { text } })),

  assignCheckInTemplate: (id: string, assignment: NewCheckInAssignment): Promise<void> =>
    readVoid(apiClient.post(pathTo`clients/${id}/check-in-templates`, { json: assignment })),

  unassignCheckInTemplate: (id: string, templateId: string): Promise<void> =>
    readGone(apiClient.delete(pathTo`clients/${id}/check-in-templates/${templateId}`)),

  changeCheckInFrequency: (id: string, templateId: string, frequencyId: number): Promise<void> =>
    readVoid(
      apiClient.put(pathTo`clients/${id}/check-in-templates/${templateId}/frequency`, {
        json: { frequencyId },
      }),
    ),
}

/**
 * The first two methods take the client's id, but `resend` takes the invitation's. Both are
 * strings, so the compiler doesn't notice a mix-up.
 */
export const invitationsApi = {
  getLatest: (clientId: string, signal?: AbortSignal): Promise<Invitation | null> =>
    readJsonOrNull(apiClient.get(pathTo`invitations/client/${clientId}`, { signal })),

  /** Creates an invitation unless there is a valid one. */
  ensure: (clientId: string): Promise<void> =>
    readVoid(apiClient.post(pathTo`invitations/client/${clientId}/ensure`)),

  resend: (id: string): Promise<void> => readVoid(apiClient.post(pathTo`invitations/${id}/resend`)),
}
