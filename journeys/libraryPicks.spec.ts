/*
 * Checks over HTTP which exercises are offered as substitutes for an entry of a program, and what
 * follows when a trainer records one of them. The client searches the candidates, while the
 * trainer reads the program, records and looks into the library. The entry found at the start is
 * used throughout, so it must have no alternatives yet.
 */
import { expect } from '@playwright/test'

import type { Exercise, ExercisePage, SystemExercise } from '@/domain/exercise'
import type { AssignedProgram, ProgramDayEntry } from '@/domain/program'
import { emptySet, type SubstitutionCandidatePage } from '@/domain/workout'

import { readBody } from './support/answers'
import { test } from './support/signedIn'

test('any other exercise is offered once, and becomes an alternative when a trainer records it', async ({
  signIn,
}) => {
  const client = await signIn('client')
  const trainer = await signIn('trainer')
  const programs = await readBody<AssignedProgram[]>(client.get('my/program'))
  const programId = programs.find(({ status }) => status === 'Active')?.id ?? ''
  // Without an id this finds the first entry that has no alternatives. With an id it finds that
  // same entry again after the recordings, when it would no longer pass as free.
  const readFreeEntry = async (entryId?: string) => {
    const program = await readBody<AssignedProgram>(trainer.get(`programs/${programId}`))
    const isMeant = ({ id, allowedSubstitutions }: ProgramDayEntry): boolean =>
      entryId ? id === entryId : !allowedSubstitutions?.length
    // The same test selects the day and then the entry within it, so the two belong together.
    const day = program.trainingDays.find(({ exercises }) => exercises.some(isMeant))
    return { dayId: day?.id ?? '', entry: day?.exercises.find(isMeant) }
  }
  const { dayId, entry } = await readFreeEntry()
  const find = (search: Record<string, string>) =>
    readBody<SubstitutionCandidatePage>(
      client.get(
        `my/program/${programId}/days/${dayId}/exercises/${entry?.id}/substitution-candidates?${new URLSearchParams(search)}`,
      ),
    )

  const { items: library } = await readBody<ExercisePage<Exercise>>(
    trainer.get('exercises?pageSize=50'),
  )
  // Looks for an exercise of the trainer that stems from a system one and is not what the entry
  // already prescribes.
  const copy = library.find(
    ({ id, systemExerciseId }) => systemExerciseId && id !== entry?.originalExerciseId,
  )
  const found = await find({ searchTerm: copy?.name ?? '', pageSize: '50' })
  // The copy and its system origin could both match the search. The array must have exactly one
  // element, so only the trainer's copy may be offered.
  expect(found.items.filter(({ name }) => name === copy?.name)).toMatchObject([
    { id: copy?.id, source: 'Trainer' },
  ])
  const { items: alike } = await find({ searchTerm: entry?.exerciseName ?? '' })
  // An exercise is no substitute for itself, even when the search is for its own name.
  expect(alike.map(({ name }) => name)).not.toContain(entry?.exerciseName)

  const { items: base } = await readBody<ExercisePage<SystemExercise>>(
    trainer.get('system-exercises?exerciseTypeId=2&pageSize=50'),
  )
  const { items: offered } = await find({ exerciseTypeId: '2', pageSize: '50' })
  // Takes a system exercise that is offered under its own id, not through a copy in the trainer's
  // library.
  const picked = base.find(({ id }) => offered.some((candidate) => candidate.id === id))
  // Recording the same substitute on two days must leave one alternative and one copy, which the
  // checks below establish.
  for (const recordedDate of ['2021-03-01', '2021-03-02']) {
    await readBody(
      trainer.post('workout-results/by-trainer', {
        programId,
        trainingDayId: dayId,
        exerciseEntryId: entry?.id,
        recordedDate,
        status: 1,
        isDeload: false,
        deloadReasonId: null,
        sets: [{ ...emptySet(1), durationSeconds: 600 }],
        adHocSystemExerciseId: picked?.id,
        substitutionReason: 'Занято',
      }),
    )
  }
  const { entry: approved } = await readFreeEntry(entry?.id)
  // The alternative takes its prescription from what was recorded: a single set gives `sets: 1`.
  expect(approved?.allowedSubstitutions).toMatchObject([
    { exerciseName: picked?.name, prescriptionOverride: { prescription: { sets: 1 } } },
  ])
  const { items: copies } = await readBody<ExercisePage<Exercise>>(
    trainer.get(`exercises?${new URLSearchParams({ searchTerm: picked?.name ?? '' })}`),
  )
  // The search goes by name and may find others, so the copies are counted by the system exercise
  // they stem from.
  expect(copies.filter(({ systemExerciseId }) => systemExerciseId === picked?.id)).toHaveLength(1)
})
