import { keepPreviousData, useQuery, useQueryClient } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { forgetRecord } from '@/core/forgetRecord'
import { removeSurely, sendSurely } from '@/core/lostAnswers'
import { useQueryById, useWrite, type RecordId, type WriteFailure } from '@/core/queryHooks'
import { listPracticeViews, queryKeys } from '@/core/queryKeys'
import {
  ClientStatus,
  type CheckInAssignment,
  type Client,
  type ClientPage,
  type ClientStatusChange,
} from '@/domain/client'

import { clientsApi, invitationsApi, type ClientFilters, type NewCheckInAssignment } from './api'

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

const CLIENT_LISTS = ['clients', 'list']

/** Queries that show clients or their states. */
export const listClientViews = () => [queryKeys.clients.all(), ...listPracticeViews()]

/** Also the page where trainers start workouts, which lists no deleted and archived clients. */
const listTrainedViews = () => [...listClientViews(), queryKeys.workoutLaunch.data()]

/** After a lost answer, reads the client to see whether the change was made. */
const changeClient = (
  id: string,
  send: () => Promise<void>,
  isDone: (client: Client) => boolean,
): Promise<void> => sendSurely(send, () => clientsApi.getClient(id), isDone)

const { Active, Archived, Paused, Registered } = ClientStatus

const OUTCOMES: Readonly<Record<ClientStatusChange, readonly ClientStatus[]>> = {
  activate: [Active],
  pause: [Paused],
  resume: [Active],
  restore: [Registered, Active, Paused],
  archive: [Archived],
}

export const useChangeClientStatus = (change: ClientStatusChange, failure?: string) =>
  useWrite(
    (id: string) =>
      changeClient(
        id,
        () => clientsApi.changeStatus(id, change),
        ({ statusId }) => OUTCOMES[change].includes(statusId),
      ),
    listTrainedViews,
    failure,
  )

export function useDeleteClient() {
  const queryClient = useQueryClient()
  return useWrite(
    async (id: string) => {
      await removeSurely(
        () => clientsApi.deleteClient(id),
        async () => (await clientsApi.getClient(id)) !== null,
      )
      await forgetRecord(queryClient, id, queryKeys.clients.detail(id))
    },
    listTrainedViews,
    'Не удалось удалить клиента',
  )
}

interface OfClient {
  id: string
}

const listDetail = ({ id }: OfClient) => [queryKeys.clients.detail(id)]

/** Assigning a template may create a check-in, and removing it cancels the open one. */
const listCheckIns = ({ id }: OfClient) => [
  queryKeys.clients.detail(id),
  queryKeys.checkins.list(id),
  queryKeys.dashboard.all(),
]

const hasTemplate =
  (templateId: string, frequencyId?: number) =>
  ({ checkInAssignments = [] }: Client): boolean =>
    checkInAssignments.some(
      (assignment) =>
        assignment.templateId === templateId &&
        assignment.frequencyId === (frequencyId ?? assignment.frequencyId),
    )

export const useAssignCheckInTemplate = (failure: WriteFailure = 'Не удалось назначить шаблон') =>
  useWrite(
    ({ id, ...assignment }: OfClient & NewCheckInAssignment) =>
      changeClient(
        id,
        () => clientsApi.assignCheckInTemplate(id, assignment),
        hasTemplate(assignment.templateId, assignment.frequencyId),
      ),
    listCheckIns,
    failure,
  )

export const useUnassignCheckInTemplate = () =>
  useWrite(
    ({ id, templateId }: OfClient & Pick<CheckInAssignment, 'templateId'>) =>
      changeClient(
        id,
        () => clientsApi.unassignCheckInTemplate(id, templateId),
        (client) => !hasTemplate(templateId)(client),
      ),
    listCheckIns,
    'Не удалось снять шаблон',
  )

export const useChangeCheckInFrequency = () =>
  useWrite(
    ({ id, templateId, frequencyId }: OfClient & CheckInAssignment) =>
      changeClient(
        id,
        () => clientsApi.changeCheckInFrequency(id, templateId, frequencyId),
        hasTemplate(templateId, frequencyId),
      ),
    listDetail,
    'Не удалось изменить частоту',
  )

export function useSetTrainerNote() {
  const queryClient = useQueryClient()
  return useWrite(
    async ({ id, text }: OfClient & { text: string | null }) => {
      await clientsApi.setTrainerNote(id, text)
      // Updates the cache at once: reopening the note must not show the old text.
      queryClient.setQueriesData<ClientPage>(
        { queryKey: CLIENT_LISTS },
        (page) =>
          page && {
            ...page,
            items: page.items.map((item) =>
              item.id === id ? { ...item, trainerNote: text } : item,
            ),
          },
      )
    },
    ({ id }) => [CLIENT_LISTS, queryKeys.clients.detail(id)],
    'Не удалось сохранить заметку',
  )
}

export const useLatestInvitation = (clientId: RecordId) =>
  useQueryById(clientId, queryKeys.clients.invitations, invitationsApi.getLatest)

export const useEnsureInvitation = () =>
  useWrite(
    (clientId: string) => invitationsApi.ensure(clientId),
    (clientId) => [queryKeys.clients.invitations(clientId)],
    'Не удалось создать ссылку',
  )

export const useResendInvitation = () =>
  useWrite(
    (id: string) => invitationsApi.resend(id),
    () => [['clients', 'invitations']],
    'Не удалось отправить приглашение',
  )
