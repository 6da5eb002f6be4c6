/*
 * Drives the prescription editor through its own functions and checks the working sets or the
 * payload that would be saved. Each test opens an entry, changes sets directly or by a technique,
 * and compares the result. Several feed the payload back into an entry and open it again, since a
 * value can look right in the payload and still be read back differently.
 */
import { expect, test } from 'vitest'

import { defaultPrescriptionForType } from '@/domain/prescription'
import type { ProgramDayEntry } from '@/domain/program'
import { IntensityTechnique } from '@/domain/technique'

import { benchPress, ownSet } from '../entry.fixture'
import { usePrescriptionEditor } from './usePrescriptionEditor'

const { None, DropSet, MyoReps } = IntensityTechnique

/**
 * Makes a new editor per call, so opened entries share no state. The spread copies the refs
 * themselves, so later changes stay visible through the returned object. `save` is bound to the
 * opened entry because the payload takes its tempo from there.
 */
function open(entry: ProgramDayEntry) {
  const editor = usePrescriptionEditor()
  editor.startEditing(entry)
  return { ...editor, save: () => editor.buildSavePayload(entry) }
}

/** Opens the entry with its saved values. */
function reopen(entry: ProgramDayEntry, saved: ReturnType<ReturnType<typeof open>['save']>) {
  // The payload is flat, while an entry keeps its targets under `prescription` and the technique
  // and the sets beside it.
  const { intensityTechniqueId, individualSetPrescriptions, ...prescription } = saved
  return open({ ...entry, prescription, intensityTechniqueId, individualSetPrescriptions })
}

test('a target that was cleared in one set stays cleared, and the others keep theirs', () => {
  const editor = open(benchPress)
  const [, second, third] = editor.editIndividualSets.value
  // If a set were missing, the change would land in the throwaway object and the expectations
  // below would fail.
  Object.assign(second ?? {}, { weight: null, repsMax: null })
  Object.assign(third ?? {}, { weight: 90 })

  const saved = editor.save()
  // Weights of 80, null and 90 have nothing in common, and neither have maxima of 12, null and 12,
  // so both common targets are null. The minimum and the rest are equal in all three sets and
  // stay.
  expect(saved).toMatchObject({ weight: null, repsMax: null, repsMin: 8, restSeconds: 120 })
  const sets = reopen(benchPress, saved).editIndividualSets.value
  expect(sets.map(({ weight }) => weight)).toEqual([80, null, 90])
  expect(sets.map(({ repsMax }) => repsMax)).toEqual([12, null, 12])
})

test('a drop set has no rest, which says nothing about the other sets', () => {
  const editor = open(benchPress)
  editor.applyTechniqueDefaults(0, DropSet)
  editor.applyTechniqueDefaults(2, DropSet)
  const saved = editor.save()
  // Rests of null, 120 and null still give a common 120, unlike the cleared weight above: the drop
  // sets are left out of the comparison. Reopened, they must not take over the 120.
  expect(saved.restSeconds).toBe(120)
  const rests = reopen(benchPress, saved).editIndividualSets.value.map((set) => set.restSeconds)
  expect(rests).toEqual([null, 120, null])
})

test('stored sets win over their number and are counted from 1', () => {
  // Both stored sets are created with the number 2, and the exercise itself plans three sets. The
  // editor has to keep the two and number them by their position.
  const editor = open({
    ...benchPress,
    individualSetPrescriptions: [ownSet(2, { weight: 70 }), ownSet(2, { weight: 60 })],
  })
  expect(editor.editPrescription.value.sets).toBe(2)
  expect(editor.editIndividualSets.value).toMatchObject([
    { setNumber: 1, weight: 70, repsMin: 8 },
    { setNumber: 2, weight: 60, repsMin: 8 },
  ])
  expect(editor.save().sets).toBe(2)
})

test('a new set is like the last one, its technique included; what is taken away is the end', () => {
  const editor = open(benchPress)
  editor.applyTechniqueDefaults(2, DropSet)
  editor.changeSetCount(5)
  // The last set dropped from 80 to 60, and the added sets copy that 60. They don't drop again
  // from the set before them.
  const added = { weight: 60, restSeconds: null, intensityTechniqueId: DropSet }
  expect(editor.editIndividualSets.value.slice(3)).toMatchObject([
    { ...added, setNumber: 4 },
    { ...added, setNumber: 5 },
  ])
  // Going from five sets to two removes the three drop sets at the end, which leaves the untouched
  // sets with 80.
  editor.changeSetCount(2)
  expect(editor.save().individualSetPrescriptions).toMatchObject([{ weight: 80 }, { weight: 80 }])
})

// The expected weights are three quarters of the weight before, rounded to whole kilograms: 85
// gives 63.75 and so 64, 90 gives 67.5 and so 68. No weight and a weight of 0 offer nothing to
// start from, so the set keeps its own 33.
test.each([
  ['80 kg', 80, 60],
  ['85 kg', 85, 64],
  ['90 kg', 90, 68],
  ['no weight', null, 33],
  ['0 kg', 0, 33],
])('a drop set after %s', (_, before, expected) => {
  const editor = open({
    ...benchPress,
    individualSetPrescriptions: [ownSet(1, { weight: before }), ownSet(2, { weight: 33 })],
    prescription: { ...benchPress.prescription, weight: null },
  })
  editor.applyTechniqueDefaults(1, DropSet)
  expect(editor.editIndividualSets.value[1]?.weight).toBe(expected)
})

test('techniques bring their usual repetitions, effort and rest along, and take them away again', () => {
  const editor = open(benchPress)
  editor.changeSetCount(4)
  // The first of adjacent sets with this technique becomes the activation set with 12 to 15
  // repetitions and a long rest. Those after it become mini-sets with 3 to 5 repetitions and 10
  // seconds. The order of the calls matters, since each looks at the sets before it.
  for (const index of [1, 2, 3]) editor.applyTechniqueDefaults(index, MyoReps, 2)
  const mini = { repsMin: 3, repsMax: 5, restSeconds: 10, rpe: null, rir: null, weight: 80 }
  expect(editor.editIndividualSets.value.slice(1)).toMatchObject([
    { repsMin: 12, repsMax: 15, restSeconds: 120, rpe: 8, rir: 1, weight: 80 },
    mini,
    mini,
  ])

  // The last argument decides about the effort: with 2 a drop set gets an `rpe` of 10 and a `rir`
  // of 0, with 1 both are null.
  editor.applyTechniqueDefaults(3, DropSet, 2)
  expect(editor.editIndividualSets.value[3]).toMatchObject({ rpe: 10, rir: 0, restSeconds: null })
  editor.applyTechniqueDefaults(3, DropSet, 1)
  expect(editor.editIndividualSets.value[3]).toMatchObject({ rpe: null, rir: null })
  // Brings back the 8 to 12 repetitions and the weight from before the first technique, not those
  // of the one applied last.
  editor.applyTechniqueDefaults(3, None, 2)
  expect(editor.editIndividualSets.value[3]).toMatchObject({ repsMin: 8, repsMax: 12, weight: 80 })
})

// The columns are the stored technique of the second set, the techniques chosen before it is
// removed, and the expected targets. A set stored without a technique returns to its own targets.
// One stored as a drop set has no earlier targets to return to, so it takes those of the first
// set.
test.each([
  ['what it had before', null, [DropSet], { repsMin: 5, repsMax: 6, weight: 90, restSeconds: 60 }],
  ['the same after two techniques', null, [MyoReps, DropSet], { repsMin: 5, weight: 90 }],
  [
    'what the first one has',
    DropSet,
    [],
    { repsMin: 8, repsMax: 12, weight: 70, restSeconds: 120 },
  ],
])('a set without its technique has %s', (_, stored, chosen, expected) => {
  // These targets differ from those of the first set, so the result shows where the values came
  // from.
  const second = { repsMin: 5, repsMax: 6, weight: 90, restSeconds: 60 }
  const editor = open({
    ...benchPress,
    // The third set has no weight, so the common weight must be null.
    prescription: { ...benchPress.prescription, weight: null },
    individualSetPrescriptions: [
      ownSet(1, { weight: 70 }),
      ownSet(2, { ...second, intensityTechniqueId: stored }),
      ownSet(3),
    ],
  })
  for (const technique of [...chosen, None]) editor.applyTechniqueDefaults(1, technique, 2)
  expect(editor.save().individualSetPrescriptions[1]).toMatchObject(expected)
})

test('a drop set after a mini-set starts from the weight of the activation', () => {
  const editor = open(benchPress)
  editor.applyTechniqueDefaults(0, MyoReps)
  editor.applyTechniqueDefaults(1, MyoReps)
  // Changes the activation after the mini-set was made. The drop set must start from 40 and get
  // 30; starting from the earlier 80 would give 60.
  Object.assign(editor.editIndividualSets.value[0] ?? {}, { weight: 40 })
  editor.applyTechniqueDefaults(2, DropSet)
  expect(editor.save().individualSetPrescriptions.map(({ weight }) => weight)).toEqual([40, 40, 30])
})

test('mini-sets are done with the weight of their activation set, also when it comes later', () => {
  const editor = open({ ...benchPress, prescription: defaultPrescriptionForType(1) })
  editor.changeSetCount(2)
  for (const index of [0, 1]) editor.applyTechniqueDefaults(index, MyoReps)
  // The second round opens the sets saved by the first, where the mini-set is stored with 10. It
  // still has to follow its activation to 12.5.
  for (const weight of [10, 12.5]) {
    Object.assign(editor.editIndividualSets.value[0] ?? {}, { weight })
    const { individualSetPrescriptions } = editor.save()
    expect(individualSetPrescriptions[1]?.weight).toBe(weight)
    editor.startEditing({ ...benchPress, individualSetPrescriptions })
  }
})

// The exercise gets a technique if all sets share it. With null and a drop set it gets `None`,
// while the sets keep their own values, null included.
test.each([
  ['all of them', [MyoReps, MyoReps], MyoReps],
  ['some', [null, DropSet], None],
])('the technique of the exercise when %s use it', (_, techniques, expected) => {
  const sets = techniques.map((intensityTechniqueId, index) =>
    ownSet(index + 1, { intensityTechniqueId }),
  )
  const saved = open({ ...benchPress, individualSetPrescriptions: sets }).save()
  expect(saved.intensityTechniqueId).toBe(expected)
  expect(saved.individualSetPrescriptions.map((set) => set.intensityTechniqueId)).toEqual(
    techniques,
  )
})

/**
 * Fills targets of all exercise types at once, so that each type has foreign ones to remove.
 */
const everything = {
  sets: 2,
  repsMin: 8,
  repsMax: 12,
  rpe: 7,
  rir: 2,
  tempo: '3010',
  restSeconds: 60,
  weight: 40,
  durationSeconds: 300,
  targetHrMin: 120,
  targetHrMax: 140,
  distanceMeters: 1000,
  holdSeconds: 30,
}

// The columns are the type, the targets it keeps, and the number of saved single sets: two for
// strength, as `sets` is 2, and none where one prescription covers all sets.
test.each([
  ['strength', 1, ['repsMin', 'repsMax', 'rpe', 'rir', 'restSeconds', 'weight'], 2],
  [
    'cardio',
    2,
    ['rpe', 'restSeconds', 'durationSeconds', 'targetHrMin', 'targetHrMax', 'distanceMeters'],
    0,
  ],
  ['mobility', 3, ['repsMin', 'repsMax', 'restSeconds', 'holdSeconds'], 0],
] as const)('%s keeps its own targets, hidden ones and the tempo too', (_, type, kept, rows) => {
  const entry = { ...benchPress, exerciseTypeId: type, prescription: everything }
  const saved = open(entry).save()
  // A target that isn't kept must be null in the payload; leaving it out would not match. `sets`
  // and `tempo` are kept for all three types.
  const targets = Object.entries(everything).map(([name, value]) => [
    name,
    ['sets', 'tempo', ...kept].includes(name) ? value : null,
  ])
  expect(saved).toMatchObject(Object.fromEntries(targets))
  expect(saved.individualSetPrescriptions).toHaveLength(rows)
})
