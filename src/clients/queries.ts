/*
 * Reads clients and invitations through Vue Query and sends the changes made to them. Reading
 * hooks and writing hooks meet in the query keys: a write names in `listStale` the queries whose
 * answers it outdates. Each write gives `useWrite` its request and either a `wasDone` check, which
 * reads the server's state and compares it with the wanted one, or `ifLost: 'sendAgain'`.
 * Archiving and deleting also edit the cached launch page through `leaveLaunch`, and saving a note
 * edits the cached lists.
 */
import { keepPreviousData, useQuery, useQueryClient, type QueryClient } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { forgetRecord } from '@/core/forgetRecord'
import {
  changeAnswer,
  invalidate,
  useQueryById,
  useWrite,
  type RecordId,
  type WriteFailure,
} from '@/core/queryHooks'
import { listPracticeViews, queryKeys } from '@/core/queryKeys'
import { persistQueryByKey } from '@/core/queryPersistence'
import {
  ClientStatus,
  type CheckInAssignment,
  type ClientListItem,
  type ClientPage,
  type ClientStatusChange,
} from '@/domain/client'
import type { Invitation } from '@/domain/invitation'
import type { WorkoutLaunch } from '@/domain/workoutLaunch'

import { clientsApi, invitationsApi, type ClientFilters, type NewCheckInAssignment } from './api'

export function useClients(filters: MaybeRefOrGetter<ClientFilters>) {
  return useQuery(() => {
    // Read inside the getter, so that a change of the filters builds a new key and a new request.
    // The copy touches each field, which makes Vue track the fields of a reactive object too, and
    // gives key and request the same values.
    const current = { ...toValue(filters) }
    return {
      queryKey: queryKeys.clients.list(current),
      // Vue Query aborts the signal when nobody needs the answer any more, for example after the
      // filters have changed. Until the new answer comes, the previous page stays visible as
      // placeholder data.
      queryFn: ({ signal }) => clientsApi.getClients(current, signal),
      placeholderData: keepPreviousData,
    }
  })
}

export const useClient = (id: RecordId) =>
  useQueryById(id, queryKeys.clients.detail, clientsApi.getClient)

/**
 * Vue Query matches keys by their beginning, so this one reaches the lists of all filters and
 * pages. It must stay the beginning of what `queryKeys.clients.list` builds.
 */
const CLIENT_LISTS = ['clients', 'list']

/** Queries that show clients or their states. */
export const listClientViews = () => [queryKeys.clients.all(), ...listPracticeViews()]

const LAUNCH = queryKeys.workoutLaunch.data()

/**
 * Takes the client off the page where trainers start workouts. It lists no deleted and archived clients, and is
 * too large to be read again for one of them.
 */
async function leaveLaunch(queryClient: QueryClient, id: string): Promise<void> {
  changeAnswer<WorkoutLaunch>(queryClient, LAUNCH, (launch) => ({
    ...launch,
    clients: launch.clients.filter(({ clientId }) => clientId !== id),
  }))
  // An answer on its way may still have the client.
  if (queryClient.isFetching({ queryKey: LAUNCH }) > 0) invalidate(queryClient, [LAUNCH])
  // Must follow the change above: the stored copy is taken from the cache, and would otherwise
  // still hold the client.
  await persistQueryByKey(LAUNCH, queryClient)
}

const { Active, Archived, Paused, Registered } = ClientStatus

/**
 * The states that prove a change took place. A restored client may come back in one of three:
 * found as `Paused` after `restore` it counts as restored, found as `Archived` it does not.
 */
const OUTCOMES: Readonly<Record<ClientStatusChange, readonly ClientStatus[]>> = {
  activate: [Active],
  pause: [Paused],
  resume: [Active],
  restore: [Registered, Active, Paused],
  archive: [Archived],
}

export function useChangeClientStatus(change: ClientStatusChange, failure?: string) {
  const queryClient = useQueryClient()
  return useWrite({
    write: (id: string) => clientsApi.changeStatus(id, change),
    // Asks for the client's present state instead of relying on the reply to the write. A client
    // that is not found counts as not changed.
    async wasDone(id) {
      const client = await clientsApi.getClient(id)
      return client !== null && OUTCOMES[change].includes(client.statusId)
    },
    whenDone: (id) => change === 'archive' && leaveLaunch(queryClient, id),
    // A restored client can't be put back by filtering, because the cached launch page lacks its
    // data. That page therefore has to be read again, which the other changes avoid.
    listStale: () => [...listClientViews(), ...(change === 'restore' ? [LAUNCH] : [])],
    failure,
  })
}

export function useDeleteClient() {
  const queryClient = useQueryClient()
  return useWrite({
    write: clientsApi.deleteClient,
    ifLost: 'sendAgain',
    // `leaveLaunch` is awaited, so this step ends only when the launch page without the client has
    // been handed to storage.
    async whenDone(id) {
      forgetRecord(queryClient, id, queryKeys.clients.detail(id))
      await leaveLaunch(queryClient, id)
    },
    listStale: listClientViews,
    failure: 'Не удалось удалить клиента',
  })
}

interface OfClient {
  id: string
}

/**
 * Enough for a new frequency, which outdates the client's own record but neither the check-in list
 * nor the dashboard.
 */
const listDetail = ({ id }: OfClient) => [queryKeys.clients.detail(id)]

/** Assigning a template may create a check-in, and removing it cancels the open one. */
const listCheckIns = ({ id }: OfClient) => [
  queryKeys.clients.detail(id),
  queryKeys.checkins.list(id),
  queryKeys.dashboard.all(),
]

/**
 * Gives undefined in three cases: there is no such client, it has no assignments, or none of them
 * uses the template.
 */
async function findAssignment({
  id,
  templateId,
}: OfClient & Pick<CheckInAssignment, 'templateId'>): Promise<CheckInAssignment | undefined> {
  const client = await clientsApi.getClient(id)
  return client?.checkInAssignments?.find((assignment) => assignment.templateId === templateId)
}

/**
 * Finding the template is not enough, since it may have been assigned before with another
 * frequency. If 2 is wanted and 1 is found, the write was not done.
 */
const isAssigned = async (wanted: OfClient & CheckInAssignment): Promise<boolean> =>
  (await findAssignment(wanted))?.frequencyId === wanted.frequencyId

export const useAssignCheckInTemplate = (failure: WriteFailure = 'Не удалось назначить шаблон') =>
  useWrite({
    write: ({ id, ...assignment }: OfClient & NewCheckInAssignment) =>
      clientsApi.assignCheckInTemplate(id, assignment),
    wasDone: isAssigned,
    listStale: listCheckIns,
    failure,
  })

export const useUnassignCheckInTemplate = () =>
  useWrite({
    write: ({ id, templateId }: OfClient & Pick<CheckInAssignment, 'templateId'>) =>
      clientsApi.unassignCheckInTemplate(id, templateId),
    // A client that no longer exists also counts as done, since `findAssignment` finds nothing for
    // it.
    wasDone: async (unwanted) => (await findAssignment(unwanted)) === undefined,
    listStale: listCheckIns,
    failure: 'Не удалось снять шаблон',
  })

export const useChangeCheckInFrequency = () =>
  useWrite({
    write: ({ id, templateId, frequencyId }: OfClient & CheckInAssignment) =>
      clientsApi.changeCheckInFrequency(id, templateId, frequencyId),
    wasDone: isAssigned,
    listStale: listDetail,
    failure: 'Не удалось изменить частоту',
  })

interface TrainerNote {
  /**
   * The name is needed besides the id because `wasDone` finds the client by a search.
   */
  client: Pick<ClientListItem, 'id' | 'fullName'>
  text: string | null
}

export function useSetTrainerNote() {
  const queryClient = useQueryClient()
  return useWrite({
    write: ({ client, text }: TrainerNote) => clientsApi.setTrainerNote(client.id, text),
    async wasDone({ client, text }) {
      // Only lists contain the note.
      const namesakes = { page: 1, pageSize: 100, searchTerm: client.fullName }
      // Names can repeat, so the search only narrows the list to at most 100 clients, and the id
      // picks the right one.
      const { items } = await clientsApi.getClients(namesakes)
      return items.some(({ id, trainerNote }) => id === client.id && trainerNote === text)
    },
    // A list without an answer yet passes undefined, which is handed back and leaves that query as
    // it is. Pages and items are copied rather than changed, because cached answers must not be
    // mutated.
    whenDone({ client, text }) {
      // Updates the cache at once: reopening the note must not show the old text.
      queryClient.setQueriesData<ClientPage>(
        { queryKey: CLIENT_LISTS },
        (page) =>
          page && {
            ...page,
            items: page.items.map((item) =>
              item.id === client.id ? { ...item, trainerNote: text } : item,
            ),
          },
      )
    },
    listStale: ({ client }) => [CLIENT_LISTS, queryKeys.clients.detail(client.id)],
    failure: 'Не удалось сохранить заметку',
  })
}

export const useLatestInvitation = (clientId: RecordId) =>
  useQueryById(clientId, queryKeys.clients.invitations, invitationsApi.getLatest)

export const useEnsureInvitation = () =>
  useWrite({
    write: (clientId: string) => invitationsApi.ensure(clientId),
    ifLost: 'sendAgain',
    listStale: (clientId) => [queryKeys.clients.invitations(clientId)],
    failure: 'Не удалось создать ссылку',
  })

interface SentInvitation {
  clientId: string
  invitation: Invitation
}

export const useResendInvitation = () =>
  useWrite({
    write: ({ invitation }: SentInvitation) => invitationsApi.resend(invitation.id),
    // A new invitation is valid for longer.
    async wasDone({ clientId, invitation }) {
      const latest = await invitationsApi.getLatest(clientId)
      // `invitation` is the one known before the request. An equal date means that the latest
      // invitation is still that one, so the comparison has to be strict.
      return latest !== null && latest.expiryDate > invitation.expiryDate
    },
    // Only the beginning of a key, so it covers the invitations of other clients as well.
    listStale: () => [['clients', 'invitations']],
    failure: 'Не удалось отправить приглашение',
  })
