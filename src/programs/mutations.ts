import { useQueryClient, type QueryKey } from '@tanstack/vue-query'

import { ApiError } from '@/core/errors'
import { forgetRecord } from '@/core/forgetRecord'
import { inTurn } from '@/core/inTurn'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import {
  changeSettings,
  dissolveGroup,
  leaveGroup,
  prescribe,
  prescribeAlternative,
  removeAlternative,
  removeComment,
  removeEntry,
  reorderEntries,
  rewriteComment,
  writeNote,
} from '@/domain/planChanges'
import type { PrescriptionSavePayload } from '@/domain/prescription'
import type { AssignedProgram, ProgramSummary } from '@/domain/program'
import type {
  NewAlternative,
  NewEntry,
  NewExerciseGroup,
  ProgramPeriod,
  ProgramSettings,
} from '@/domain/programRequests'

import { programsApi } from './api'
import {
  failedOrder,
  useProgramWrite,
  type OfDay,
  type OfEntry,
  type OfProgram,
  type OfSubstitution,
} from './programWrites'
import { templatesApi } from './templatesApi'

const { programs, workoutLaunch, workouts, dashboard, clients } = queryKeys

/** Lists of clients tell whether these have a program. */
const listProgramsAndLaunch = (): QueryKey[] => [
  programs.all(),
  workoutLaunch.data(),
  dashboard.all(),
  clients.all(),
]

export const useAssignProgramFromTemplate = () =>
  useWrite(programsApi.assignFromTemplate, listProgramsAndLaunch)

export const useCreateProgramFromScratch = () =>
  useWrite(programsApi.createFromScratch, listProgramsAndLaunch)

export const useCopyFromClientProgram = () =>
  useWrite(programsApi.copyFromClientProgram, listProgramsAndLaunch)

export const useStartNewMesocycle = () =>
  useWrite(
    ({ id, data }: { id: string; data: ProgramPeriod }) => programsApi.startNewMesocycle(id, data),
    listProgramsAndLaunch,
  )

type ClientProgram = Pick<AssignedProgram, 'id' | 'clientId'>

/** Another current program changes how many workouts the client's summary expects. */
const listOfClient = ({ clientId }: ClientProgram): QueryKey[] => [
  workouts.clientSummary(clientId),
  ...listProgramsAndLaunch(),
]

export const useActivateProgram = () =>
  useWrite(({ id }: ClientProgram) => programsApi.activate(id), listOfClient)

export function useDeleteProgram() {
  const queryClient = useQueryClient()
  return useWrite(async ({ id, clientId }: ClientProgram) => {
    await programsApi.deleteProgram(id)
    // At once: nobody is led back to it.
    queryClient.setQueryData<ProgramSummary[]>(programs.assigned(clientId), (list) =>
      list?.filter((program) => program.id !== id),
    )
    await forgetRecord(queryClient, id, programs.assignedDetail(id))
  }, listOfClient)
}

/** Each change carries the program's other settings along. */
const editProgram = inTurn(programsApi.edit)

/** Another schedule changes how many workouts the client is expected to do. */
export const useEditProgram = (failure: string) =>
  useProgramWrite({
    write: ({ programId, data }: OfProgram & { data: ProgramSettings }) =>
      editProgram(programId, data),
    foresee: ({ data }) => changeSettings(data),
    listStale: (program, { data }) =>
      program && data.scheduleModeId
        ? [workouts.clientSummary(program.clientId), programs.assigned(program.clientId)]
        : [],
    failure,
  })

export const useSetClientSubstitutionPolicy = () =>
  useProgramWrite({
    write: ({
      programId,
      allowClientAdHocSubstitutions,
      concurrencyVersion,
    }: OfProgram & Pick<AssignedProgram, 'allowClientAdHocSubstitutions' | 'concurrencyVersion'>) =>
      programsApi.setClientSubstitutionPolicy(
        programId,
        allowClientAdHocSubstitutions,
        concurrencyVersion,
      ),
    failure: (error) =>
      error instanceof ApiError && error.isConflict
        ? 'Программа уже изменилась. Настройки обновлены — повторите действие.'
        : 'Не удалось изменить настройку',
  })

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

export const useAddExerciseToDay = () =>
  useProgramWrite({
    write: ({ programId, dayId, data }: OfDay & { data: NewEntry }) =>
      programsApi.addExerciseToDay(programId, dayId, data),
    failure: 'Не удалось добавить упражнение',
  })

export const useRemoveExerciseFromDay = () =>
  useProgramWrite({
    write: ({ programId, dayId, entryId }: OfEntry) =>
      programsApi.removeExerciseFromDay(programId, dayId, entryId),
    learn: ({ dayId, entryId }) => removeEntry(dayId, entryId),
    failure: 'Не удалось удалить упражнение',
  })

const reorderExercises = inTurn(programsApi.reorderExercises)

export const useReorderExercises = () =>
  useProgramWrite({
    write: ({ programId, dayId, orderedEntryIds }: OfDay & { orderedEntryIds: string[] }) =>
      reorderExercises(programId, dayId, orderedEntryIds),
    foresee: ({ dayId, orderedEntryIds }) => reorderEntries(dayId, orderedEntryIds),
    failure: failedOrder('Не удалось изменить порядок'),
  })

export const useUpdateExercisePrescription = () =>
  useProgramWrite({
    write: ({ programId, dayId, entryId, data }: OfEntry & { data: PrescriptionSavePayload }) =>
      programsApi.updateExercisePrescription(programId, dayId, entryId, data),
    learn: ({ dayId, entryId, data }) => prescribe(dayId, entryId, data),
    failure: 'Не удалось обновить параметры',
  })

export const useUpdateExerciseNote = () =>
  useProgramWrite({
    write: ({ programId, dayId, entryId, data }: OfEntry & { data: { note: string | null } }) =>
      programsApi.updateExerciseNote(programId, dayId, entryId, data),
    learn: ({ dayId, entryId, data }) => writeNote(dayId, entryId, data.note),
    failure: 'Не удалось сохранить заметку',
  })

export const useDeleteExerciseNote = () =>
  useProgramWrite({
    write: ({ programId, dayId, entryId }: OfEntry) =>
      programsApi.updateExerciseNote(programId, dayId, entryId, { note: null }),
    learn: ({ dayId, entryId }) => writeNote(dayId, entryId, null),
    failure: 'Не удалось удалить заметку',
  })

export const useAddExerciseSubstitution = () =>
  useProgramWrite({
    write: ({ programId, dayId, entryId, data }: OfEntry & { data: NewAlternative }) =>
      programsApi.addExerciseSubstitution(programId, dayId, entryId, data),
    failure: 'Не удалось добавить альтернативу',
  })

export const useUpdateSubstitutionPrescription = () =>
  useProgramWrite({
    write: ({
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
    learn: ({ dayId, entryId, substitutionId, data }) =>
      prescribeAlternative(dayId, entryId, substitutionId, data),
    failure: 'Не удалось обновить альтернативу',
  })

export const useRemoveExerciseSubstitution = () =>
  useProgramWrite({
    write: ({ programId, dayId, entryId, substitutionId }: OfSubstitution) =>
      programsApi.removeExerciseSubstitution(programId, dayId, entryId, substitutionId),
    learn: ({ dayId, entryId, substitutionId }) =>
      removeAlternative(dayId, entryId, substitutionId),
    failure: 'Не удалось удалить альтернативу',
  })

export const usePromoteExerciseSubstitution = () =>
  useProgramWrite({
    write: ({ programId, dayId, entryId, substitutionId }: OfSubstitution) =>
      programsApi.promoteExerciseSubstitution(programId, dayId, entryId, substitutionId),
    failure: 'Не удалось сделать альтернативу основной',
  })

export const useCreateExerciseGroup = () =>
  useProgramWrite({
    write: ({ programId, dayId, data }: OfDay & { data: NewExerciseGroup }) =>
      programsApi.createExerciseGroup(programId, dayId, data),
    failure: 'Не удалось создать суперсет',
  })

export const useDissolveExerciseGroup = () =>
  useProgramWrite({
    write: ({ programId, dayId, groupId }: OfDay & { groupId: string }) =>
      programsApi.dissolveExerciseGroup(programId, dayId, groupId),
    learn: ({ dayId, groupId }) => dissolveGroup(dayId, groupId),
    failure: 'Не удалось разбить суперсет',
  })

export const useRemoveExerciseFromGroup = () =>
  useProgramWrite({
    write: ({ programId, dayId, groupId, entryId }: OfEntry & { groupId: string }) =>
      programsApi.removeExerciseFromGroup(programId, dayId, groupId, entryId),
    learn: ({ dayId, entryId }) => leaveGroup(dayId, entryId),
    failure: 'Не удалось убрать упражнение из суперсета',
  })

interface Comment {
  data: { text: string }
}

export const useAddTrainerComment = () =>
  useProgramWrite({
    write: ({ programId, entryId, data }: OfProgram & { entryId: string } & Comment) =>
      programsApi.addComment(programId, entryId, data),
    failure: 'Не удалось добавить комментарий',
  })

export const useUpdateTrainerComment = () =>
  useProgramWrite({
    write: ({ programId, commentId, data }: OfProgram & { commentId: string } & Comment) =>
      programsApi.updateComment(programId, commentId, data),
    learn: ({ commentId, data }) => rewriteComment(commentId, data.text),
    failure: 'Не удалось обновить комментарий',
  })

export const useDeleteTrainerComment = () =>
  useProgramWrite({
    write: ({ programId, commentId }: OfProgram & { commentId: string }) =>
      programsApi.deleteComment(programId, commentId),
    learn: ({ commentId }) => removeComment(commentId),
    failure: 'Не удалось удалить комментарий',
  })
