/*
 * Checks what two writes do to the query cache: an edit of a program's settings and an activation.
 * The first test replaces the request with a spy and looks at which queries become outdated. The
 * second fails each GET, so the new states can come only from the write's own changes to the
 * cache.
 */
import { QueryClient, VueQueryPlugin } from '@tanstack/vue-query'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { defineComponent, h } from 'vue'

import { queryKeys } from '@/core/queryKeys'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { programsApi } from './api'
import { useActivateProgram, useEditProgram } from './mutations'
import { clientPlans } from './plans'

const settings = { name: 'Сила', splitId: 1, clientFeedbackModeId: 2 } as const

// The last column tells whether the summary becomes outdated: it counts planned workouts, which
// depend on the schedule but not on the feedback mode.
test.each([
  ['the feedback mode', settings, false],
  ['the schedule mode', { ...settings, scheduleModeId: 2, weekdaysByDayId: null } as const, true],
])('a change of %s: what it means for the client’s workout summary', async (_, data, isStale) => {
  vi.spyOn(programsApi, 'edit').mockResolvedValue()
  const queryClient = new QueryClient()
  const program = queryKeys.programs.assignedDetail('program')
  const summary = queryKeys.workouts.clientSummary('client')
  queryClient.setQueryData(program, { clientId: 'client', trainingDays: [] })
  queryClient.setQueryData(summary, { completedDays: 3, expectedDays: 12 })

  const Editor = defineComponent(() => {
    const { mutate } = useEditProgram(clientPlans, 'Не удалось', (plan) => plan)
    return () => h('button', { onClick: () => mutate({ programId: 'program', data }) }, 'Изменить')
  })
  const plugins: [[typeof VueQueryPlugin, object]] = [[VueQueryPlugin, { queryClient }]]
  const screen = await render(Editor, { global: { plugins } })
  await screen.getByRole('button').click()
  // Waiting for the program's invalidation comes first. Without it, the `false` case could pass
  // before the write has had any effect.
  await expect.poll(() => queryClient.getQueryState(program)?.isInvalidated).toBe(true)
  expect(queryClient.getQueryState(summary)?.isInvalidated).toBe(isStale)
})

test('after an activation both programs show their new state, though nothing can be read again', async () => {
  await startFakeService(
    ({ method }) => new Response(null, { status: method === 'GET' ? 500 : 204 }),
  )
  const { result, queryClient } = await openScreen(() => ({ activation: useActivateProgram() }))
  const { assigned, assignedDetail } = queryKeys.programs
  const [running, draft] = [
    { id: 'running', status: 'Active' },
    { id: 'draft', status: 'Draft' },
  ]
  // Both the list and the two details are filled, because the activation has to change each of
  // them.
  queryClient.setQueryData(assigned('anna'), [running, draft])
  for (const program of [running, draft]) {
    queryClient.setQueryData(assignedDetail(program.id), program)
  }
  await result.activation.mutateAsync({ id: 'draft', clientId: 'anna', status: 'Active' })

  // Activating `draft` also completes `running`, which the call itself never mentions.
  const after = [
    { id: 'running', status: 'Completed' },
    { id: 'draft', status: 'Active' },
  ]
  expect(queryClient.getQueryData(assigned('anna'))).toEqual(after)
  expect(after.map(({ id }) => queryClient.getQueryData(assignedDetail(id)))).toEqual(after)
})
