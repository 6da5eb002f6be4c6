/*
 * Checks which source decides on a light workout when results, program and draft disagree.
 */
import { expect, test } from 'vitest'

import { DeloadReason } from '@/domain/workout'

import { resolveDeloadReasonId } from './deload'

const { Illness, Fatigue, Other } = DeloadReason
const session = { trainingDayId: 'legs', recordedDate: '2030-05-01' }
const ofProgram = { ...session, reasonId: Fatigue }
const recorded = (isDeload: boolean) => ({ isDeload, deloadReasonId: isDeload ? Illness : null })

// In the third row the program's deload is a week older, so the answer is null: a known list
// without a match still overrides the draft's `Other`.
test.each([
  ['what is recorded', [recorded(false), recorded(true)], [ofProgram], Illness],
  ['the program', [recorded(false)], [ofProgram], Fatigue],
  ['a program that knows none', [], [{ ...ofProgram, recordedDate: '2030-04-24' }], null],
  ['the draft, as long as the program does not tell', [], undefined, Other],
])('%s decides whether a workout is light', (_, results, deloads, expected) => {
  expect(resolveDeloadReasonId(results, deloads, session, Other)).toBe(expected)
})
