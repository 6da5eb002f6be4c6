/*
 * Builds the mutations for programs, templates, and the notes and comments in a client's plan.
 * Each hook hands its request to `useWrite` or, for a change inside a stored plan, to
 * `usePlanWrite`, along with the error text and whatever else that write needs, such as the
 * queries it makes outdated. Requests that create a client's program or a comment are wrapped
 * first, so that a record whose answer was lost can be recognised among the stored ones instead of
 * being created twice.
 */
import { useQueryClient, type QueryKey } from '@tanstack/vue-query'

import { ApiError, ExplainedError } from '@/core/errors'
import { forgetRecord } from '@/core/forgetRecord'
import { changeAnswer, useWrite } from '@/core/queryHooks'
import { listPracticeViews, queryKeys } from '@/core/queryKeys'
import { changeSettings, removeComment, rewriteComment, writeNote } from '@/domain/planChanges'
import {
  afterActivation,
  isStarted,
  splitIdFromName,
  type AssignedProgram,
  type ProgramPlan,
  type ProgramSummary,
  type TemplateSummary,
} from '@/domain/program'
import type { ProgramCopy, ProgramPeriod, ProgramSettings } from '@/domain/programRequests'
import { buildWeekdaysByDayId } from '@/domain/schedule'

import { programsApi } from './api'
import { useNewPart } from './newParts'
import { outline, useNewClientProgram } from './newPrograms'
import { clientPlans, type ProgramScope } from './plans'
import { usePlanWrite, type OfEntry, type OfProgram } from './programWrites'
import { isStored } from './template/header'
import { templatesApi } from './templatesApi'
import { useNewTemplate } from './useNewTemplate'

const { programs, workoutLaunch, workouts, dashboard, clients } = queryKeys

type ClientProgram = Pick<AssignedProgram, 'id' | 'clientId'>

/** Queries to reload after a change. Lists of clients show whether a client has a program. */
const listProgramsAndLaunch = (): QueryKey[] => [
  programs.all(),
  workoutLaunch.data(),
  ...listPracticeViews(),
  clients.all(),
]

/** `failure` is null if the caller shows the error. */
export const useAssignProgramFromTemplate = (failure?: null) =>
  useWrite({
    write: useNewClientProgram({
      send: programsApi.assignFromTemplate,
      // After a lost answer, the template's days are compared with those of a program found in the
      // client's list: day names, exercise names, sets and repetitions. Without an original, the
      // entered values alone would decide.
      readOriginal: ({ templateId }) => templatesApi.readTemplate(templateId),
    }),
    ifLost: 'looksItself',
    listStale: listProgramsAndLaunch,
    failure,
  })

/**
 * There is no original to compare with here. A program with the same start date counts as the new
 * one if its name, split and weeks also agree, as far as these were entered.
 */
export const useCreateProgramFromScratch = (failure?: null) =>
  useWrite({
    write: useNewClientProgram({ send: programsApi.createFromScratch }),
    ifLost: 'looksItself',
    listStale: listProgramsAndLaunch,
    failure,
  })

export const useCopyFromClientProgram = () =>
  useWrite({
    write: useNewClientProgram({
      // The client's list is found by `clientId`, but the request calls the same value
      // `targetClientId`, so it is renamed here.
      send: ({ clientId, ...copy }: Omit<ProgramCopy, 'targetClientId'> & { clientId: string }) =>
        programsApi.copyFromClientProgram({ ...copy, targetClientId: clientId }),
      readOriginal: ({ sourceProgramId }) => programsApi.getById(sourceProgramId),
    }),
    ifLost: 'looksItself',
    listStale: listProgramsAndLaunch,
  })

export const useStartNewMesocycle = () =>
  useWrite({
    write: useNewClientProgram({
      send: ({ id, startDate, weeks }: ClientProgram & ProgramPeriod) =>
        programsApi.startNewMesocycle(id, { startDate, weeks }),
      // The program that is repeated also serves as the original: the new mesocycle must have the
      // same outline of days.
      readOriginal: ({ id }) => programsApi.getById(id),
    }),
    ifLost: 'looksItself',
    listStale: listProgramsAndLaunch,
  })

/** Queries to reload after a change. The client's summary contains the number of planned workouts. */
const listOfClient = ({ clientId }: ClientProgram): QueryKey[] => [
  workouts.clientSummary(clientId),
  ...listProgramsAndLaunch(),
]

/** `status` is the program's state after the activation. */
export function useActivateProgram() {
  const queryClient = useQueryClient()
  return useWrite({
    write: ({ id }: ClientProgram & Pick<AssignedProgram, 'status'>) => programsApi.activate(id),
    // Reads the program again to learn from its state whether the activation took effect.
    wasDone: async ({ id }) => isStarted(await programsApi.getById(id)),
    // The new states have to be seen even if the next reading fails.
    whenDone({ id, clientId, status }) {
      // One function serves the list and the details, so both show the same states. With `draft`
      // activated as `Active`, a `running` program that was `Active` becomes `Completed`.
      const change = afterActivation(id, status)
      const queryKey = programs.assigned(clientId)
      // If the client's list isn't cached, `known` is empty and only the activated program's own
      // detail is changed below.
      const known = queryClient.getQueryData<ProgramSummary[]>(queryKey) ?? []
      changeAnswer<ProgramSummary[]>(queryClient, queryKey, (list) => list.map(change))
      // The set keeps the activated program from being handled twice, as it is usually in the list
      // too: `draft` plus `running` and `draft` gives two ids.
      for (const programId of new Set([id, ...known.map((program) => program.id)])) {
        changeAnswer<AssignedProgram>(queryClient, programs.assignedDetail(programId), change)
      }
    },
    listStale: listOfClient,
  })
}

export function useDeleteProgram() {
  const queryClient = useQueryClient()
  return useWrite({
    // Deleting twice leaves the same result as deleting once, so this request can be repeated,
    // unlike those that create a program.
    write: ({ id }: ClientProgram) => programsApi.deleteProgram(id),
    ifLost: 'sendAgain',
    // The list is filtered before the wait for `forgetRecord`, so it stops offering the program
    // first. If no list is cached, the updater returns undefined and the cache stays as it was.
    async whenDone({ id, clientId }) {
      // Removed from the cache at once, so that the deleted program isn't opened again.
      queryClient.setQueryData<ProgramSummary[]>(programs.assigned(clientId), (list) =>
        list?.filter((program) => program.id !== id),
      )
      await forgetRecord(queryClient, id, programs.assignedDetail(id))
    },
    listStale: listOfClient,
  })
}

/** A new schedule also changes the number of planned workouts in the client's summary. */
export const useEditProgram = (
  plans: ProgramScope,
  failure: string,
  /** Restores remembered weekdays, where the schedule goes back to them. */
  recall: (plan: ProgramPlan) => ProgramPlan,
) =>
  usePlanWrite(plans, {
    // Settings missing from `data` are taken from the stored plan, so a change of one setting
    // sends the others unchanged. `data` is spread after them and therefore wins.
    writeOver(stored, { programId, data }: OfProgram & { data: Partial<ProgramSettings> }) {
      const { name, split, clientFeedbackModeId } = stored
      // The plan holds its split as a name, while the request needs an id. If the name gives no
      // id, the error is thrown before anything is sent.
      const splitId = splitIdFromName(split)
      if (!splitId) throw new ExplainedError('Не удалось определить сплит программы')
      // A `weekdaysByDayId` object in `data` only signals that weekdays are wanted: its content is
      // replaced by days built from the stored plan after `recall`. Null passes through `...data`
      // unchanged, and an absent value adds no key.
      return plans.api.edit(programId, {
        name,
        splitId,
        clientFeedbackModeId,
        ...data,
        ...(data.weekdaysByDayId && { weekdaysByDayId: buildWeekdaysByDayId(recall(stored)) }),
      })
    },
    foresee: ({ data }) => changeSettings(data),
    // Depends on `scheduleModeId` alone: weekdays changed without it add nothing to this list.
    listStale: (clientId, { data }) =>
      data.scheduleModeId ? [workouts.clientSummary(clientId), programs.assigned(clientId)] : [],
    failure,
  })

export const useSetClientSubstitutionPolicy = () =>
  usePlanWrite(clientPlans, {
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
    // Compares the setting but not the version, so the wish also counts as fulfilled if another
    // change has already set the same value.
    wasDone: (now, wanted) =>
      now.allowClientAdHocSubstitutions === wanted.allowClientAdHocSubstitutions,
    // A conflict means the plan changed after its `concurrencyVersion` was read, so the message
    // asks to repeat the action instead of reporting a plain failure.
    failure: (error) =>
      error instanceof ApiError && error.isConflict
        ? 'Программа уже изменилась. Настройки обновлены — повторите действие.'
        : 'Не удалось изменить настройку',
  })

export const useCreateTemplate = () =>
  useWrite({
    write: useNewTemplate({
      send: templatesApi.createTemplate,
      // The days are entered as names only, so each gets an empty exercise list, in the shape that
      // `outline` returns: days A and B become `[['A', []], ['B', []]]`.
      outlineDays: ({ days }) => days.map(({ name }) => [name, []]),
      // Days without exercises say little about a template, so its settings are compared as well.
      hasSettings: (template, settings) => isStored(settings, template),
    }),
    ifLost: 'looksItself',
    listStale: () => [programs.all()],
    failure: 'Не удалось сохранить программу',
  })

export const useSaveProgramAsTemplate = () =>
  useWrite({
    write: useNewTemplate({
      // `trainingDays` isn't sent. The input requires it because `outline` reads it to recognise
      // the new template.
      send: ({ name, id }: Pick<AssignedProgram, 'name' | 'id' | 'trainingDays'>) =>
        programsApi.saveAsTemplate(id, { templateName: name }),
      outlineDays: outline,
    }),
    ifLost: 'looksItself',
    listStale: () => [programs.all()],
  })

export function useDeleteTemplate() {
  const queryClient = useQueryClient()
  return useWrite({
    write: templatesApi.deleteTemplate,
    ifLost: 'sendAgain',
    whenDone: (id) => forgetRecord(queryClient, id, programs.templateDetail(id)),
    // Unlike the other template writes here, a deletion also makes the dashboard outdated.
    listStale: () => [programs.all(), dashboard.all()],
  })
}

export const useDuplicateTemplate = () =>
  useWrite({
    write: useNewTemplate({
      send: ({ id, name }: Pick<TemplateSummary, 'id' | 'name'>) =>
        templatesApi.duplicateTemplate(id, name),
      // The input has no days, so the source template is read to know what the copy should
      // contain.
      outlineDays: async ({ id }) => outline(await templatesApi.readTemplate(id)),
    }),
    ifLost: 'looksItself',
    listStale: () => [programs.all()],
  })

export const useUpdateExerciseNote = () =>
  usePlanWrite(clientPlans, {
    write: ({ programId, dayId, entryId, data }: OfEntry & { data: { note: string | null } }) =>
      programsApi.updateExerciseNote(programId, dayId, entryId, data),
    // Uses the same value as the request, neither trimmed nor turned into null here, so the caller
    // has to do both beforehand.
    learn: ({ dayId, entryId, data }) => writeNote(dayId, entryId, data.note),
    failure: 'Не удалось сохранить заметку',
  })

export const useDeleteExerciseNote = () =>
  usePlanWrite(clientPlans, {
    // A deletion is an update with a null note; there is no separate request for it.
    write: ({ programId, dayId, entryId }: OfEntry) =>
      programsApi.updateExerciseNote(programId, dayId, entryId, { note: null }),
    learn: ({ dayId, entryId }) => writeNote(dayId, entryId, null),
    failure: 'Не удалось удалить заметку',
  })

/**
 * Within this module the name hides the DOM's global `Comment` type.
 */
interface Comment {
  data: { text: string }
}

export const useAddTrainerComment = () =>
  usePlanWrite(clientPlans, {
    write: useNewPart(clientPlans, {
      send: ({ programId, entryId, data }: OfProgram & { entryId: string } & Comment) =>
        programsApi.addComment(programId, entryId, data),
      listParts: ({ trainerComments }) => trainerComments,
      // `trainerComments` covers the whole plan, and the same words may stand under several
      // exercises, so the entry's id is compared too. The typed text is trimmed first: " локоть "
      // matches a stored "локоть".
      isIt: ({ exerciseEntryId, text }, { entryId, data }) =>
        exerciseEntryId === entryId && text === data.text.trim(),
    }),
    failure: 'Не удалось добавить комментарий',
  })

export const useUpdateTrainerComment = () =>
  usePlanWrite(clientPlans, {
    write: ({ programId, commentId, data }: OfProgram & { commentId: string } & Comment) =>
      programsApi.updateComment(programId, commentId, data),
    // The comment's id is enough to find it in the plan, whereas a note is addressed by its day
    // and exercise.
    learn: ({ commentId, data }) => rewriteComment(commentId, data.text),
    failure: 'Не удалось обновить комментарий',
  })

export const useDeleteTrainerComment = () =>
  usePlanWrite(clientPlans, {
    write: ({ programId, commentId }: OfProgram & { commentId: string }) =>
      programsApi.deleteComment(programId, commentId),
    learn: ({ commentId }) => removeComment(commentId),
    failure: 'Не удалось удалить комментарий',
  })
