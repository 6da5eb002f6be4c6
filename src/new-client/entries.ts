/*
 * Holds the wizard's values in the form in which its fields edit them, gives their initial state,
 * and extracts the new client's own data from them.
 */
import type { CheckInAssignment, NewClient } from '@/domain/client'
import type { TypedMacros } from '@/domain/macroTargets'
import { createDraft, type FirstProgramWay, type ProgramDraft } from '@/programs/programDraft'

/** The wizard's values: the new client's data and everything prepared for them. */
export interface Entries extends Omit<NewClient, 'lastName'> {
  lastName: string
  programWay: FirstProgramWay
  program: ProgramDraft
  nutrition: TypedMacros & { recommendations: string }
  isNutritionSkipped: boolean
  checkin: CheckInAssignment
  isCheckinSkipped: boolean
}

/**
 * A check-in template of '' means that none is chosen, so that step blocks until the user chooses
 * one or skips it.
 */
export const beginEntries = (today: string): Entries => ({
  firstName: '',
  lastName: '',
  age: null,
  height: null,
  startWeight: null,
  goalId: 1,
  levelId: 1,
  programWay: 'from-scratch',
  program: createDraft({ startDate: today }),
  nutrition: { calories: null, protein: null, fat: null, carbs: null, recommendations: '' },
  isNutritionSkipped: false,
  checkin: { templateId: '', frequencyId: 1 },
  isCheckinSkipped: false,
})

/**
 * Blank text and zeros become null, so a last name of two spaces or an age of 0 counts as not
 * given. The first name is only trimmed and may stay empty here; the wizard's first step checks
 * it.
 */
export const toNewClient = ({
  firstName,
  lastName,
  age,
  height,
  startWeight,
  goalId,
  levelId,
}: Entries): NewClient => ({
  firstName: firstName.trim(),
  lastName: lastName.trim() || null,
  age: age || null,
  height: height || null,
  startWeight: startWeight || null,
  goalId,
  levelId,
})
