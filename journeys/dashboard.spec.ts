/*
 * Checks the trainer's dashboard through the API alone, against the clients, check-ins and signal
 * episodes it sums up. The tests read the summary, change something through the same API and read
 * again, to see a signal begin, end or get another status. Episode and client ids are looked up
 * while the tests run, but some clients have to be found by surname.
 */
import { expect } from '@playwright/test'

import type { Checkin } from '@/domain/checkin'
import type { ClientPage } from '@/domain/client'
import type { Page } from '@/domain/programRequests'
import type { RedFlagEpisode } from '@/domain/redFlag'
import type { TrainerDashboard } from '@/domain/trainerDashboard'

import { findClient, readBody, statusOf } from './support/answers'
import type { Session } from './support/session'
import { test } from './support/signedIn'

const EPISODES = 'dashboard/red-flag-episodes'

const readDashboard = (trainer: Session) => readBody<TrainerDashboard>(trainer.get('dashboard'))
/**
 * An empty query asks for the episodes of the trainer's clients without a filter. The demo
 * client's are then left out, and come only when its id is asked for.
 */
const readEpisodes = (trainer: Session, query = '') =>
  readBody<RedFlagEpisode[]>(trainer.get(`${EPISODES}?${query}`))

/**
 * Counts in UTC, whatever the local zone: at 01:00 UTC on 10 June, `dayAfter(3)` is 13 June and
 * `dayAfter(-1)` is 9 June.
 */
const dayAfter = (days: number): string =>
  new Date(Date.now() + days * 86_400_000).toISOString().slice(0, 10)

test('the summary counts what the lists hold', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const { overview, ...summary } = await readDashboard(trainer)
  // The active clients are counted from `items`, so one page has to hold them all. With more than
  // 500 clients this count would fall short, while `totalCount` would not.
  const { items, totalCount } = await readBody<ClientPage>(trainer.get('clients?pageSize=500'))
  expect(overview.totalClients).toBe(totalCount)
  expect(overview.activeClients).toBe(items.filter(({ statusId }) => statusId === 3).length)

  // The demo client is left out here because the summary doesn't count its check-ins as waiting.
  const checkIns = await Promise.all(
    items
      .filter(({ isDemo }) => !isDemo)
      .map(({ id }) => readBody<Checkin[]>(trainer.get(`check-ins?clientId=${id}`))),
  )
  const waiting = checkIns.flat().filter(({ status }) => status === 'submitted')
  expect(summary.pendingCheckInsCount).toBe(waiting.length)

  // Open means still detected and either new or in progress. A snoozed or resolved episode isn't
  // expected in the summary, even while its cause lasts.
  const open = (await readEpisodes(trainer)).filter(
    ({ isCurrentlyDetected, triageStatus }) =>
      isCurrentlyDetected && ['new', 'in_progress'].includes(triageStatus),
  )
  const listed = summary.redFlags.flatMap(({ flags }) => flags.map(({ episodeId }) => episodeId))
  // The summary groups episodes by client and the list doesn't, so both are sorted. Equal arrays
  // also rule out an episode that is missing or listed twice.
  expect(listed.sort()).toEqual(open.map(({ episodeId }) => episodeId).sort())
})

test('who has signed up and trains is watched, until a pause', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const clientId = await findClient(trainer, { searchTerm: 'Ильина' })
  const { items: templates } = await readBody<Page<{ id: string }>>(trainer.get('templates'))
  const start = async (startDate: string, weeks: number) => {
    const program = { clientId, templateId: templates[0]?.id, startDate, weeks }
    const id = await readBody<string>(trainer.post('programs/from-template', program))
    await trainer.post(`programs/${id}/activate`)
  }
  const readSignals = async () => {
    const episodes = await readEpisodes(trainer, `clientId=${clientId}`)
    // Episodes that are no longer detected are dropped, and the rest are reduced to their type.
    return episodes.flatMap(({ isCurrentlyDetected, type }) => (isCurrentlyDetected ? [type] : []))
  }
  const isListed = async () => {
    const { inactiveClients, expiringPrograms } = await readDashboard(trainer)
    // The pair keeps this order: first whether the client is listed as inactive, then whether
    // their program is listed as expiring.
    return [inactiveClients, expiringPrograms].map((list) =>
      list.some((row) => row.clientId === clientId),
    )
  }
  expect(await readSignals()).toEqual([])

  // Two weeks are 14 days, and 8 of them are over, so the program is in its last week with 6 days
  // left and no workout recorded by this test. That is enough for both signals and both lists.
  await start(dayAfter(-8), 2)
  expect(await readSignals()).toEqual(
    expect.arrayContaining(['low_compliance', 'mesocycle_phase_end']),
  )
  expect(await isListed()).toEqual([true, true])
  // Eight weeks from today put the end far off, so the signal about the end has to go.
  await start(dayAfter(0), 8)
  expect(await readSignals()).not.toContain('mesocycle_phase_end')
  await trainer.post(`clients/${clientId}/activate`)
  await trainer.post(`clients/${clientId}/pause`)
  // The pause alone silences the signals, since nothing here ends the program.
  expect(await readSignals()).toEqual([])
})

test('an answered check-in leaves the summary, and its signal ends', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const [signal] = await readEpisodes(trainer, 'flagType=trainer_feedback_overdue&status=new')
  const before = await readDashboard(trainer)
  const checkIns = await readBody<Checkin[]>(trainer.get(`check-ins?clientId=${signal?.clientId}`))
  const waiting = checkIns.filter(({ status }) => status === 'submitted')
  // Without a waiting check-in the loop would do nothing, and the comparison of the counts would
  // hold without proving anything.
  expect(waiting.length).toBeGreaterThan(0)
  for (const { id } of waiting) await trainer.post(`check-ins/${id}/feedback`, { text: 'Супер' })

  const { pendingCheckInsCount } = await readDashboard(trainer)
  expect(pendingCheckInsCount).toBe(before.pendingCheckInsCount - waiting.length)
  const episodes = await readEpisodes(trainer, `clientId=${signal?.clientId}`)
  const ended = episodes.find(({ episodeId }) => episodeId === signal?.episodeId)
  // The episode may be gone from the list or still be there as no longer detected. Both count as
  // ended.
  expect(ended?.isCurrentlyDetected ?? false).toBe(false)
})

test('a signal is triaged by its own trainer, within the rules', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const [signal] = await readEpisodes(trainer, 'status=new')
  const path = `${EPISODES}/${signal?.episodeId}`
  // The note is null unless the decision brings its own, which the later spread puts in its place.
  const decide = (decision: object) => statusOf(trainer.patch(path, { note: null, ...decision }))
  const decided = async () => {
    const episodes = await readEpisodes(trainer, `clientId=${signal?.clientId}`)
    return episodes.find(({ episodeId }) => episodeId === signal?.episodeId)
  }

  // The spaces around the note are there to be trimmed: it is expected back as "Отпуск".
  const snoozed = { status: 'snoozed', snoozedUntilDate: dayAfter(3), note: ' Отпуск ' }
  expect(await decide(snoozed)).toBe(204)
  expect(await decided()).toMatchObject({
    triageStatus: 'snoozed',
    snoozedUntilDate: dayAfter(3),
    note: 'Отпуск',
  })
  const { redFlags } = await readDashboard(trainer)
  // Searches the whole text of the signals, so the id would be found under any client.
  expect(JSON.stringify(redFlags)).not.toContain(signal?.episodeId)

  // Refused are a snooze without a date, a snooze until yesterday and a note of 501 characters.
  for (const refused of [
    { status: 'snoozed', snoozedUntilDate: '' },
    { status: 'snoozed', snoozedUntilDate: dayAfter(-1) },
    { status: 'resolved', note: 'ы'.repeat(501) },
  ]) {
    expect(await decide(refused)).toBe(400)
  }
  const other = await signIn('trainer2')
  // Another trainer gets 404 and not 403, so the answer doesn't reveal that the episode exists.
  expect(await statusOf(other.patch(path, { status: 'resolved', note: null }))).toBe(404)
  // Neither the refused decisions nor the other trainer's attempt may have replaced the snooze.
  expect(await decided()).toMatchObject({ triageStatus: 'snoozed' })
})

test('the demo client shows signals, but waits for nobody', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const demo = await findClient(trainer, { searchTerm: 'Примеров' })
  const [signal] = await readEpisodes(trainer, `clientId=${demo}`)
  expect(signal).toBeDefined()
  const path = `${EPISODES}/${signal?.episodeId}`
  expect(await statusOf(trainer.patch(path, { status: 'resolved', note: null }))).toBe(403)
  const everyone = await readEpisodes(trainer)
  expect(everyone.filter(({ clientId }) => clientId === demo)).toEqual([])
})
