/*
 * Reads, recreates and deletes the demo client, with one cached query as the shared state.
 * Recreating puts the service into "Seeding", which makes the query poll until the status changes.
 * Arriving at "Ready" then refreshes the views that list clients and their data, as those were
 * loaded before the data was complete.
 */
import { useQuery, useQueryClient } from '@tanstack/vue-query'

import { forgetRecord } from '@/core/forgetRecord'
import { followNews, refreshSoon, useWrite } from '@/core/queryHooks'
import { listPracticeViews, queryKeys } from '@/core/queryKeys'
import type { DemoSeed } from '@/domain/demo'

import { trainerProfileApi } from './api'

const ASK_EVERY = 2000
const ASK_SELDOM = 10_000
/**
 * At two seconds each, 30 answers take about a minute. From the 31st on, the query asks every ten
 * seconds.
 */
const PATIENT_ANSWERS = 30

const listClientViews = () => [queryKeys.clients.all(), ...listPracticeViews()]

/** The state of a new trainer's demo client; polled while the service is generating its data. */
export function useDemoSeed() {
  const queryClient = useQueryClient()
  return useQuery({
    queryKey: queryKeys.demo.all(),
    async queryFn({ signal }) {
      const demo = await trainerProfileApi.getDemoStatus(signal)
      // The cache still holds the previous answer here, because the new one is stored after this
      // function returns. Comparing the two finds the moment of completion, so an ordinary reload
      // of a ready client refreshes nothing else.
      const before = queryClient.getQueryData<DemoSeed>(queryKeys.demo.all())
      if (before?.status === 'Seeding' && demo.status === 'Ready') {
        followNews(queryClient, [...listClientViews(), queryKeys.workoutLaunch.data()])
      }
      return demo
    },
    refetchInterval(query) {
      const { data, dataUpdateCount } = query.state
      const interval = dataUpdateCount > PATIENT_ANSWERS ? ASK_SELDOM : ASK_EVERY
      return refreshSoon(data?.status === 'Seeding' && interval)(query)
    },
  })
}

/** Resolves after the state was reloaded, so that no panel offers to create the client again. */
export function useRecreateDemoClient() {
  const queryClient = useQueryClient()
  let formerId: string | null = null
  return useWrite({
    write() {
      // Remembered before the request, because afterwards the old id may be gone from the cache.
      formerId = queryClient.getQueryData<DemoSeed>(queryKeys.demo.all())?.clientId ?? null
      return trainerProfileApi.recreateDemoClient()
    },
    // Tells whether the recreation took place by looking at the state. "Ready" with the id
    // "second" after "first" means yes; "Ready" with "first" is still the old client.
    async wasDone() {
      const { status, clientId } = await trainerProfileApi.getDemoStatus()
      return status === 'Seeding' || (status === 'Ready' && clientId !== formerId)
    },
    whenDone: () => queryClient.invalidateQueries({ queryKey: queryKeys.demo.all() }),
    listStale: listClientViews,
    failure: 'Не удалось создать демо-клиента',
  })
}

/** Use it wherever the demo client is deleted: it also removes the client from all cached panels. */
export function useDeleteDemoClient(failure = 'Не удалось удалить клиента') {
  const queryClient = useQueryClient()
  return useWrite({
    write: trainerProfileApi.deleteDemoClient,
    ifLost: 'sendAgain',
    async whenDone(clientId) {
      const gone: DemoSeed = { status: 'Absent', clientId: null }
      // Written straight into the cache, so panels stop offering the client even if the service
      // can't be asked again.
      queryClient.setQueryData(queryKeys.demo.all(), gone)
      await forgetRecord(queryClient, clientId, queryKeys.clients.detail(clientId))
    },
    listStale: () => [queryKeys.demo.all(), ...listClientViews()],
    failure,
  })
}
