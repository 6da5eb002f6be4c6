import { isProgramLength, type TrainingSplit } from '@/domain/program'
import type { ProgramPeriod } from '@/domain/programRequests'

/** The fields of a new program. Each way of creating one uses some of them. */
export interface ProgramDraft {
  /** The duration; null while the field is empty. */
  weeks: number | null
  startDate: string
  name: string
  splitId: TrainingSplit
  templateId: string
  /** Another client's program to copy, with that client. */
  sourceProgramId: string
  sourceClientId: string
}

export const createDraft = (known: Partial<ProgramDraft>): ProgramDraft => ({
  weeks: 8,
  startDate: '',
  name: '',
  splitId: 1,
  templateId: '',
  sourceProgramId: '',
  sourceClientId: '',
  ...known,
})

/** Null for an invalid period. */
export function toPeriod({ weeks, startDate }: ProgramDraft): ProgramPeriod | null {
  return isProgramLength(weeks) ? { weeks, startDate } : null
}

/** Ways of creating a new client's first program. */
export type FirstProgramWay = 'from-scratch' | 'from-template' | 'skip'

/** The message for a missing choice, apart from the period. */
export function findMissingChoice(
  way: FirstProgramWay,
  { name, templateId }: ProgramDraft,
): string | undefined {
  if (way === 'from-scratch' && !name.trim()) return 'Обязательное поле'
  return way === 'from-template' && !templateId ? 'Выберите шаблон' : undefined
}
