import { useQueryClient, type QueryKey } from '@tanstack/vue-query'

import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { PrescriptionSavePayload } from '@/domain/prescription'
import type { AssignedProgram } from '@/domain/program'
import type {
  NewAlternative,
  NewEntry,
  NewExerciseGroup,
  ProgramPeriod,
  ProgramSettings,
} from '@/domain/programRequests'

import { programsApi } from './api'
import { templatesApi } from './templatesApi'

const { programs, workoutLaunch, workouts, dashboard } = queryKeys

const listProgramsAndLaunch = (): QueryKey[] => [
  programs.all(),
  workoutLaunch.data(),
  dashboard.all(),
]

export const useAssignProgramFromTemplate = () =>
  useWrite(programsApi.assignFromTemplate, listProgramsAndLaunch)

export const useCreateProgramFromScratch = () =>
  useWrite(programsApi.createFromScratch, listProgramsAndLaunch)

export const useCopyFromClientProgram = () =>
  useWrite(programsApi.copyFromClientProgram, listProgramsAndLaunch)

export const useActivateProgram = () => useWrite(programsApi.activate, listProgramsAndLaunch)

export const useDeleteProgram = () => useWrite(programsApi.deleteProgram, listProgramsAndLaunch)

export const useStartNewMesocycle = () =>
  useWrite(
    ({ id, data }: { id: string; data: ProgramPeriod }) => programsApi.startNewMesocycle(id, data),
    listProgramsAndLaunch,
  )

/** Another schedule changes how many workouts the client's summary expects. */
export function useEditProgram() {
  const queryClient = useQueryClient()
  return useWrite(
    ({ id, data }: { id: string; data: ProgramSettings }) => programsApi.edit(id, data),
    ({ id, data }) => {
      const program = queryClient.getQueryData<AssignedProgram>(programs.assignedDetail(id))
      const isSummaryStale = data.scheduleModeId !== undefined && program?.clientId
      const summary = isSummaryStale ? [workouts.clientSummary(program.clientId)] : []
      return [...summary, ...listProgramsAndLaunch()]
    },
  )
}

export const useSaveProgramAsTemplate = () =>
  useWrite(
    ({ programId, data }: { programId: string; data: { templateName: string } }) =>
      programsApi.saveAsTemplate(programId, data),
    () => [programs.all()],
  )

export const useDeleteTemplate = () =>
  useWrite(templatesApi.deleteTemplate, () => [programs.all(), dashboard.all()])

export const useDuplicateTemplate = () =>
  useWrite(
    ({ id, newName }: { id: string; newName: string }) =>
      templatesApi.duplicateTemplate(id, newName),
    () => [programs.all()],
  )

interface OfProgram {
  programId: string
}

export interface OfDay extends OfProgram {
  dayId: string
}

export interface OfEntry extends OfDay {
  entryId: string
}

export interface OfSubstitution extends OfEntry {
  substitutionId: string
}

/** A write to the exercises of a client's program. */
const useProgramWrite = <Variables extends OfProgram, Data>(
  write: (variables: Variables) => Promise<Data>,
  failure: string,
) =>
  useWrite(
    write,
    ({ programId }) => [programs.assignedDetail(programId), workoutLaunch.data()],
    failure,
  )

export const useAddExerciseToDay = () =>
  useProgramWrite(
    ({ programId, dayId, data }: OfDay & { data: NewEntry }) =>
      programsApi.addExerciseToDay(programId, dayId, data),
    'Не удалось добавить упражнение',
  )

export const useRemoveExerciseFromDay = () =>
  useProgramWrite(
    ({ programId, dayId, entryId }: OfEntry) =>
      programsApi.removeExerciseFromDay(programId, dayId, entryId),
    'Не удалось удалить упражнение',
  )

export const useReorderExercises = () =>
  useProgramWrite(
    ({ programId, dayId, orderedEntryIds }: OfDay & { orderedEntryIds: string[] }) =>
      programsApi.reorderExercises(programId, dayId, orderedEntryIds),
    'Не удалось изменить порядок',
  )

export const useUpdateExercisePrescription = () =>
  useProgramWrite(
    ({ programId, dayId, entryId, data }: OfEntry & { data: PrescriptionSavePayload }) =>
      programsApi.updateExercisePrescription(programId, dayId, entryId, data),
    'Не удалось обновить параметры',
  )

export const useUpdateExerciseNote = () =>
  useProgramWrite(
    ({ programId, dayId, entryId, data }: OfEntry & { data: { note: string | null } }) =>
      programsApi.updateExerciseNote(programId, dayId, entryId, data),
    'Не удалось сохранить заметку',
  )

export const useAddExerciseSubstitution = () =>
  useProgramWrite(
    ({ programId, dayId, entryId, data }: OfEntry & { data: NewAlternative }) =>
      programsApi.addExerciseSubstitution(programId, dayId, entryId, data),
    'Не удалось добавить альтернативу',
  )

export const useUpdateSubstitutionPrescription = () =>
  useProgramWrite(
    ({
      programId,
      dayId,
      entryId,
      substitutionId,
      data,
    }: OfSubstitution & { data: PrescriptionSavePayload }) =>
      programsApi.updateExerciseSubstitutionPrescription(
        programId,
        dayId,
        entryId,
        substitutionId,
        data,
      ),
    'Не удалось обновить альтернативу',
  )

export const useRemoveExerciseSubstitution = () =>
  useProgramWrite(
    ({ programId, dayId, entryId, substitutionId }: OfSubstitution) =>
      programsApi.removeExerciseSubstitution(programId, dayId, entryId, substitutionId),
    'Не удалось удалить альтернативу',
  )

export const usePromoteExerciseSubstitution = () =>
  useProgramWrite(
    ({ programId, dayId, entryId, substitutionId }: OfSubstitution) =>
      programsApi.promoteExerciseSubstitution(programId, dayId, entryId, substitutionId),
    'Не удалось сделать альтернативу основной',
  )

export const useCreateExerciseGroup = () =>
  useProgramWrite(
    ({ programId, dayId, data }: OfDay & { data: NewExerciseGroup }) =>
      programsApi.createExerciseGroup(programId, dayId, data),
    'Не удалось создать суперсет',
  )

export const useDissolveExerciseGroup = () =>
  useProgramWrite(
    ({ programId, dayId, groupId }: OfDay & { groupId: string }) =>
      programsApi.dissolveExerciseGroup(programId, dayId, groupId),
    'Не удалось разбить суперсет',
  )

export const useRemoveExerciseFromGroup = () =>
  useProgramWrite(
    ({ programId, dayId, groupId, entryId }: OfEntry & { groupId: string }) =>
      programsApi.removeExerciseFromGroup(programId, dayId, groupId, entryId),
    'Не удалось убрать упражнение из суперсета',
  )

interface Comment {
  data: { text: string }
}

export const useAddTrainerComment = () =>
  useProgramWrite(
    ({ programId, entryId, data }: OfProgram & { entryId: string } & Comment) =>
      programsApi.addComment(programId, entryId, data),
    'Не удалось добавить комментарий',
  )

export const useUpdateTrainerComment = () =>
  useProgramWrite(
    ({ programId, commentId, data }: OfProgram & { commentId: string } & Comment) =>
      programsApi.updateComment(programId, commentId, data),
    'Не удалось обновить комментарий',
  )

export const useDeleteTrainerComment = () =>
  useProgramWrite(
    ({ programId, commentId }: OfProgram & { commentId: string }) =>
      programsApi.deleteComment(programId, commentId),
    'Не удалось удалить комментарий',
  )
