/*
 * Checks that the functions which change a program on the client's side arrive at the same plan as
 * the service. For each write, the change is applied to the program as read before and compared
 * with the program as read after. The steps share one program and build on each other, so a later
 * one depends on the groups, order and entries left by those before it.
 */
import { expect, type APIResponse } from '@playwright/test'

import {
  addDay,
  dissolveGroup,
  leaveGroup,
  prescribe,
  prescribeAlternative,
  removeAlternative,
  removeComment,
  removeDay,
  removeEntry,
  reorderDays,
  reorderEntries,
  rewriteComment,
  updateDay,
  writeNote,
  type PlanChange,
} from '@/domain/planChanges'
import { defaultPrescriptionForType } from '@/domain/prescription'
import type { AssignedProgram } from '@/domain/program'

import { findClient, readBody, statusOf } from './support/answers'
import { test } from './support/signedIn'

/** Fields that only the service can fill in, so they aren't compared. */
const OWN_NOTES = ['intensityTechniqueName', 'prescriptionModifiedOnUtc']

/**
 * The replacer leaves the listed fields out at every depth. The trip through JSON also removes
 * undefined fields, so a field that is missing on one side and undefined on the other makes no
 * difference.
 */
const whatIsPlanned = ({ trainingDays, trainerComments }: AssignedProgram): unknown =>
  JSON.parse(
    JSON.stringify({ trainingDays, trainerComments }, (key, value) =>
      OWN_NOTES.includes(key) ? undefined : value,
    ),
  )

test('screens show after a write what the service makes of it', async ({ signIn }) => {
  const trainer = await signIn('trainer')
  const clientId = await findClient(trainer, { searchTerm: 'Ковалёва' })
  const [{ id }] = await readBody<[AssignedProgram]>(trainer.get(`programs?clientId=${clientId}`))
  const path = `programs/${id}`
  const read = () => readBody<AssignedProgram>(trainer.get(path))
  // Takes the write as a function, so that it is sent only after the earlier state has been read.
  const check = async (change: PlanChange, write: () => Promise<APIResponse>): Promise<void> => {
    const before = await read()
    expect(await statusOf(write())).toBe(204)
    expect(whatIsPlanned(change(before))).toEqual(whatIsPlanned(await read()))
  }

  const [day] = (await read()).trainingDays
  const entryIds = day?.exercises.map((entry) => entry.id) ?? []
  // The day needs at least four exercises. With fewer, the empty defaults would end up in the
  // paths.
  const [a = '', b = '', c = '', d = ''] = entryIds
  const dayId = day?.id ?? ''
  const dayPath = `${path}/days/${dayId}`
  const entryPath = (entryId: string) => `${dayPath}/exercises/${entryId}`

  const note = { note: 'Беречь плечо' }
  await check(writeNote(dayId, a, note.note), () => trainer.put(`${entryPath(a)}/note`, note))
  const set = { ...defaultPrescriptionForType(1), intensityTechniqueId: 1 } as const
  // Drops `sets` from the targets, since an entry for an individual set has a set number instead.
  const { sets: _, ...targets } = set
  const work = { ...set, individualSetPrescriptions: [{ ...targets, setNumber: 1 }] }
  await check(prescribe(dayId, a, work), () => trainer.put(`${entryPath(a)}/prescription`, work))

  // Takes an exercise with at least one alternative, which is first given a prescription and then
  // removed.
  const varied = day?.exercises.find((entry) => entry.allowedSubstitutions?.length)
  const entryId = varied?.id ?? ''
  const alternativeId = varied?.allowedSubstitutions?.[0]?.id ?? ''
  const alternativePath = `${entryPath(entryId)}/substitutions/${alternativeId}`
  await check(prescribeAlternative(dayId, entryId, alternativeId, work), () =>
    trainer.put(`${alternativePath}/prescription`, work),
  )
  await check(removeAlternative(dayId, entryId, alternativeId), () =>
    trainer.delete(alternativePath),
  )

  // Creates a group without `check`, as its id comes from the service and can't be predicted. The
  // path returned ends with that id, which dissolveGroup needs below.
  const join = async (...ids: string[]) =>
    `${dayPath}/groups/${await readBody<string>(trainer.post(`${dayPath}/groups`, { entryIds: ids }))}`
  const trio = await join(a, b, c)
  await check(leaveGroup(dayId, b), () => trainer.delete(`${trio}/exercises/${b}`))
  await check(dissolveGroup(dayId, trio.split('/').at(-1) ?? ''), () => trainer.delete(trio))
  await join(a, b)
  // Reverses the day: [a, b, c, d] becomes [d, c, b, a]. The two exercises just joined stay next
  // to each other.
  const orderedEntryIds = [a, ...entryIds.filter((id) => id !== a)].toReversed()
  await check(reorderEntries(dayId, orderedEntryIds), () =>
    trainer.put(`${dayPath}/exercises/order`, { orderedEntryIds }),
  )
  // Takes one of the two exercises out of the group made above, so the change must also handle a
  // group left with one member.
  await check(removeEntry(dayId, b), () => trainer.delete(entryPath(b)))

  await trainer.post(`${path}/exercises/${d}/comments`, { text: 'Медленно' })
  // The service gives the comment its id, so the program is read again and the comment found by
  // its exercise.
  const comment = (await read()).trainerComments.find((own) => own.exerciseEntryId === d)?.id ?? ''
  const commentPath = `${path}/comments/${comment}`
  const text = 'Ещё медленнее'
  await check(rewriteComment(comment, text), () => trainer.put(commentPath, { text }))
  await check(removeComment(comment), () => trainer.delete(commentPath))

  const schedule = { name: 'Ноги', dayOfWeek: 0, timesPerWeek: null }
  const before = await read()
  // The new day's id is known only from the answer, so this step is compared by hand, with the id
  // passed to addDay.
  const newDay = await readBody<string>(trainer.post(`${path}/days`, schedule))
  const added = addDay({ ...schedule, id: newDay })(before)
  expect(whatIsPlanned(added)).toEqual(whatIsPlanned(await read()))
  const later = { ...schedule, dayOfWeek: 3 }
  await check(updateDay(newDay, later), () => trainer.put(`${path}/days/${newDay}`, later))
  // Taken from the program with the new day in it, so the order names every day. That day is
  // removed last because the steps before still need it.
  const orderedDayIds = added.trainingDays.map((own) => own.id).toReversed()
  await check(reorderDays(orderedDayIds), () =>
    trainer.put(`${path}/days/order`, { orderedDayIds }),
  )
  await check(removeDay(newDay), () => trainer.delete(`${path}/days/${newDay}`))
})
