/*
 * Maps error codes of the service to messages for the client; when one is found, `record` in
 * useClientAdHoc drops the pick and invalidates the program query.
 */
import { ApiError } from '@/core/errors'

const PROGRAM_CHANGED = 'Программа изменилась или больше не активна. Обновите тренировку.'

/**
 * Listing a code here also discards the client's pick, so a passing failure doesn't belong.
 * Unlisted codes give undefined, and `record` keeps the pick.
 */
const REFUSALS: Readonly<Record<string, string | undefined>> = {
  'WorkoutResults.ApprovedSubstitutionsAvailable':
    'Тренер добавил альтернативы. Выберите одну из них в обновлённой тренировке.',
  'WorkoutResults.ClientAdHocSubstitutionsDisabled':
    'Свободная замена больше недоступна. Тренер изменил настройку программы.',
  'AssignedPrograms.NotFound': PROGRAM_CHANGED,
  'AssignedPrograms.ProgramNotActive': PROGRAM_CHANGED,
  'AssignedPrograms.TrainingDayNotFound': PROGRAM_CHANGED,
  'AssignedPrograms.ExerciseEntryNotFound': PROGRAM_CHANGED,
}

/** The service's reason for refusing a pick from the library; undefined for other errors. */
export const findRefusal = (error: unknown): string | undefined =>
  error instanceof ApiError ? REFUSALS[error.problem?.error_code ?? ''] : undefined
