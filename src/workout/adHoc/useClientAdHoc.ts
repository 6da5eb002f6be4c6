import type { ProgramDayEntry } from '@/domain/program'

/** Exercises that a client does instead of prescribed ones, by the program's leave. */
export function useClientAdHoc() {
  return {
    /** The program lets the client replace the exercise by any other. */
    isOffered: (_entry: ProgramDayEntry): boolean => false,
    /** Why that can't be begun now. */
    blockedReasonOf: (_entryId: string): string | null => null,
    operationStateOf: (_entryId: string): 'submitting' | 'unknown' | null => null,
    /** Asks for the other exercise. */
    request: (_entry: ProgramDayEntry): void => undefined,
    /** Back to the prescribed exercise. */
    clear: (_entry: ProgramDayEntry): void => undefined,
    /** Takes back what was recorded, so that another exercise can be chosen. */
    remove: (_entry: ProgramDayEntry): void => undefined,
  }
}
