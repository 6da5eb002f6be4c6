import { isProgramLength, type TrainingSplit } from '@/domain/program'
import type { ProgramPeriod } from '@/domain/programRequests'

/** What is asked about a new program; each way to make one takes its part. */
export interface ProgramDraft {
  /** Null while the field is empty. */
  weeks: number | null
  startDate: string
  name: string
  splitId: TrainingSplit
  templateId: string
  /** Somebody else's program to copy, and whose it is. */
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

/** Null while the draft has none that could be sent. */
export function toPeriod({ weeks, startDate }: ProgramDraft): ProgramPeriod | null {
  return isProgramLength(weeks) ? { weeks, startDate } : null
}

/** How somebody new begins to train. */
export type FirstProgramWay = 'from-scratch' | 'from-template' | 'skip'

/** What has to be entered first, apart from the period. */
export function findMissingChoice(
  way: FirstProgramWay,
  { name, templateId }: ProgramDraft,
): string | undefined {
  if (way === 'from-scratch' && !name.trim()) return 'Обязательное поле'
  return way === 'from-template' && !templateId ? 'Выберите шаблон' : undefined
}
