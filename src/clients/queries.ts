import { keepPreviousData, useQuery } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { useQueryById, useWrite, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { CheckInAssignment, NewClient } from '@/domain/client'

import { clientsApi, type ClientFilters, type NewCheckInAssignment } from './api'

export function useClients(filters: MaybeRefOrGetter<ClientFilters>) {
  return useQuery(() => {
    const current = { ...toValue(filters) }
    return {
      queryKey: queryKeys.clients.list(current),
      queryFn: ({ signal }) => clientsApi.getClients(current, signal),
      placeholderData: keepPreviousData,
    }
  })
}

export const useClient = (id: RecordId) =>
  useQueryById(id, queryKeys.clients.detail, clientsApi.getClient)

export const useCreateClient = () =>
  useWrite(
    (client: NewClient) => clientsApi.createClient(client),
    () => [queryKeys.clients.all(), queryKeys.dashboard.data()],
  )

const useClientAction = (act: (id: string) => Promise<void>) =>
  useWrite(act, () => [queryKeys.clients.all()])

export const useActivateClient = () => useClientAction(clientsApi.activateClient)
export const usePauseClient = () => useClientAction(clientsApi.pauseClient)
export const useArchiveClient = () => useClientAction(clientsApi.archiveClient)
export const useRestoreClient = () => useClientAction(clientsApi.restoreClient)
export const useResumeClient = () => useClientAction(clientsApi.resumeClient)
export const useDeleteClient = () => useClientAction(clientsApi.deleteClient)

interface OfClient {
  id: string
}

const listDetail = ({ id }: OfClient) => [queryKeys.clients.detail(id)]

export const useAssignCheckInTemplate = () =>
  useWrite(
    ({ id, ...assignment }: OfClient & NewCheckInAssignment) =>
      clientsApi.assignCheckInTemplate(id, assignment),
    listDetail,
  )

export const useUnassignCheckInTemplate = () =>
  useWrite(
    ({ id, templateId }: OfClient & Pick<CheckInAssignment, 'templateId'>) =>
      clientsApi.unassignCheckInTemplate(id, templateId),
    listDetail,
  )

export const useChangeCheckInFrequency = () =>
  useWrite(
    ({ id, templateId, frequencyId }: OfClient & CheckInAssignment) =>
      clientsApi.changeCheckInFrequency(id, templateId, frequencyId),
    listDetail,
  )

export const useSetTrainerNote = () =>
  useWrite(
    ({ id, text }: OfClient & { text: string | null }) => clientsApi.setTrainerNote(id, text),
    ({ id }) => [['clients', 'list'], queryKeys.clients.detail(id)],
  )
