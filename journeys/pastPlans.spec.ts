/*
 * Checks that a client's past figures stay the same when the trainer changes the plan or pauses
 * the client. The test restarts the service midway, so it starts one of its own. It reads the
 * figures first, then compares them after the plan is edited and again after the pause has ended.
 */
import type { DashboardSummary } from '@/domain/clientHome'
import type { AssignedProgram } from '@/domain/program'
import type { RedFlagEpisode } from '@/domain/redFlag'
import type { ClientWorkoutSummary } from '@/domain/workout'
import type { WorkoutFeed } from '@/domain/workoutFeed'

import { findClient, readBody, statusOf } from './support/answers'
import { expect, test } from './support/journey'
import { startService } from './support/ownService'
import { Session } from './support/session'

test('a changed plan and a pause leave the past as it was', async ({ playwright }) => {
  const service = await startService()
  // Each request context has its own cookies, which keeps the trainer and the client signed in
  // side by side.
  const [first, second] = [
    await playwright.request.newContext(),
    await playwright.request.newContext(),
  ]
  const start = () =>
    Promise.all([
      Session.start(first, 'trainer@palvano.test', service.origin),
      Session.start(second, 'client@palvano.test', service.origin),
    ])
  try {
    // The readers below use these variables and not copies, so after the restart they work with
    // the new sessions.
    let [trainer, client] = await start()
    const id = await findClient(trainer, { searchTerm: 'Ковалёва' })
    const readFigures = async () => {
      const home = await readBody<DashboardSummary>(client.get('my/dashboard'))
      const summary = trainer.get(`workout-results/client-summary/${id}`)
      return {
        streak: home.workoutStreak,
        ...(await readBody<ClientWorkoutSummary>(summary)),
      }
    }
    const readWorkouts = async () => {
      const { sessions } = await readBody<WorkoutFeed>(trainer.get('workout-feed?days=14'))
      return sessions
        .filter(({ clientId }) => clientId === id)
        .map(({ completedExercises, totalExercises }) => [completedExercises, totalExercises])
    }
    const before = await readFigures()
    const workouts = await readWorkouts()
    // With a streak of zero, the comparisons below could pass without proving anything.
    expect(before.streak).toBeGreaterThan(2)

    const [{ id: programId }] = await readBody<[AssignedProgram]>(
      trainer.get(`programs?clientId=${id}`),
    )
    const { trainingDays } = await readBody<AssignedProgram>(trainer.get(`programs/${programId}`))
    for (const { id: dayId, name, dayOfWeek, exercises } of trainingDays) {
      const path = `programs/${programId}/days/${dayId}`
      // Moves the day on by one, with 6 wrapping round to 0. A day without a weekday goes to 1.
      const later = { name, dayOfWeek: ((dayOfWeek ?? 0) + 1) % 7, timesPerWeek: null }
      expect(await statusOf(trainer.put(path, later))).toBe(204)
      // With an exercise fewer in the plan, totals worked out from the current plan would no
      // longer match the earlier ones.
      expect(await statusOf(trainer.delete(`${path}/exercises/${exercises[0]?.id}`))).toBe(204)
    }
    expect(await readFigures()).toEqual(before)
    expect(await readWorkouts()).toEqual(workouts)

    expect(await statusOf(trainer.post(`clients/${id}/pause`))).toBe(204)
    await service.restart('SIGTERM', 14)
    ;[trainer, client] = await start()
    expect(await statusOf(trainer.post(`clients/${id}/resume`))).toBe(204)
    expect(await readFigures()).toEqual(before)
    const signals = await readBody<RedFlagEpisode[]>(
      trainer.get(`dashboard/red-flag-episodes?clientId=${id}`),
    )
    // The paused time must not count as missed workouts.
    expect(signals.filter(({ type }) => type === 'low_compliance')).toEqual([])
  } finally {
    // Runs after a failed check too, so the service doesn't outlive the test.
    await first.dispose()
    await second.dispose()
    await service.stop()
  }
})
