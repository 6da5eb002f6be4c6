/*
 * Gathers the writes to the exercises of a training day: the entries themselves, their
 * prescriptions, supersets and alternatives. Each one passes usePlanWrite a request and describes
 * its result as a plan change or as a check on the plan read afterwards. New entries and
 * alternatives go through useNewPart, which finds the created part among the listed ones.
 * Reordering shares one queue-like wrapper across all users of the hook.
 */
import { inTurn } from '@/core/inTurn'
import { isSame } from '@/core/isSame'
import { isInOrder } from '@/domain/order'
import {
  dissolveGroup,
  leaveGroup,
  prescribe,
  prescribeAlternative,
  removeAlternative,
  removeEntry,
  reorderEntries,
  writeNote,
} from '@/domain/planChanges'
import type { PrescriptionSavePayload } from '@/domain/prescription'
import type { ProgramDayEntry, ProgramPlan } from '@/domain/program'
import type { NewAlternative, NewEntry, NewExerciseGroup } from '@/domain/programRequests'

import { useNewPart } from './newParts'
import type { PlanScope } from './plans'
import {
  failedOrder,
  usePlanWrite,
  type OfDay,
  type OfEntry,
  type OfSubstitution,
} from './programWrites'

/**
 * Undefined means that the plan has no such day, which differs from a day without exercises.
 * Callers handle both cases.
 */
const listEntries = ({ trainingDays }: ProgramPlan, { dayId }: Pick<OfDay, 'dayId'>) =>
  trainingDays.find(({ id }) => id === dayId)?.exercises

const listAlternatives = (plan: ProgramPlan, place: Pick<OfEntry, 'dayId' | 'entryId'>) =>
  listEntries(plan, place)?.find(({ id }) => id === place.entryId)?.allowedSubstitutions

/**
 * The request carries only data. The entry is there for recognising the result: an entry without
 * an original exercise id is compared by name, type, equipment and sorted muscle ids, so muscles
 * 9, 1 equal 1, 9.
 */
interface AddedExercise extends OfDay {
  data: NewEntry
  /** The entry as the service will store it, apart from its id. */
  entry: ProgramDayEntry
}

/** The entry's exercise without its id, which entries of templates lack. */
const describeExercise = ({
  exerciseName,
  exerciseTypeId,
  equipmentTypeId,
  muscleGroups,
}: ProgramDayEntry) => [
  exerciseName,
  exerciseTypeId,
  equipmentTypeId ?? null,
  muscleGroups.map(({ id }) => id).sort((one, other) => one - other),
]

/** Whether the stored entry is for the same exercise as the added one. */
export const isAddedExercise = (
  stored: ProgramDayEntry,
  { data, entry }: Pick<AddedExercise, 'data' | 'entry'>,
): boolean =>
  stored.originalExerciseId === undefined
    ? isSame(describeExercise(stored), describeExercise(entry))
    : stored.originalExerciseId === data.exerciseId

interface EntryOrder extends OfDay {
  orderedEntryIds: string[]
}

/**
 * Wrapped once for the module, so that all components using the hook share the same turns. Wrapped
 * inside the hook, each of them would get its own. The scope is therefore an argument.
 */
const reorderExercises = inTurn(
  ({ api }: PlanScope, { programId, dayId, orderedEntryIds }: EntryOrder) =>
    api.reorderExercises(programId, dayId, orderedEntryIds),
)

interface Prescribed extends OfEntry {
  data: PrescriptionSavePayload
  /** The trainer's note, saved with the prescription; undefined keeps the stored one. */
  note?: string | null
}

/** Writes to the exercises of a day. */
export function useEntryMutations(plans: PlanScope) {
  const { api } = plans

  return {
    addExercise: usePlanWrite(plans, {
      write: useNewPart(plans, {
        send: ({ programId, dayId, data }: AddedExercise) =>
          api.addExercise(programId, dayId, data),
        listParts: listEntries,
        isIt: isAddedExercise,
      }),
      failure: 'Не удалось добавить упражнение',
    }),

    removeExercise: usePlanWrite(plans, {
      write: ({ programId, dayId, entryId }: OfEntry) =>
        api.removeExercise(programId, dayId, entryId),
      // Described with learn, whereas the reordering below uses foresee, which takes the expected
      // order from the request alone.
      learn: ({ dayId, entryId }) => removeEntry(dayId, entryId),
      failure: 'Не удалось удалить упражнение',
    }),

    reorderExercises: usePlanWrite(plans, {
      write: (order: EntryOrder) => reorderExercises(plans, order),
      foresee: ({ dayId, orderedEntryIds }) => reorderEntries(dayId, orderedEntryIds),
      // A day that is gone counts as an empty list here, so the check still gets an array to
      // compare.
      wasDone: (now, { dayId, orderedEntryIds }) =>
        isInOrder(listEntries(now, { dayId }) ?? [], orderedEntryIds),
      failure: failedOrder('Не удалось изменить порядок'),
    }),

    updatePrescription: usePlanWrite(plans, {
      async write({ programId, dayId, entryId, data, note }: Prescribed): Promise<void> {
        // The requests run one after the other. If the first fails, the note isn't sent; if the
        // second fails, the write fails although the prescription was accepted.
        await api.updateExercisePrescription(programId, dayId, entryId, data)
        // Null is a value to send, and only undefined skips the request.
        if (note !== undefined) await api.updateExerciseNote(programId, dayId, entryId, { note })
      },
      learn:
        ({ dayId, entryId, data, note }) =>
        (plan) => {
          // Mirrors the two requests: the prescription is applied first, then the note on top of
          // its result, and only if a note was given.
          const prescribed = prescribe(dayId, entryId, data)(plan)
          return note === undefined ? prescribed : writeNote(dayId, entryId, note)(prescribed)
        },
      failure: 'Не удалось обновить параметры',
    }),

    createGroup: usePlanWrite(plans, {
      write: ({ programId, dayId, data }: OfDay & { data: NewExerciseGroup }): Promise<unknown> =>
        api.createGroup(programId, dayId, data),
      // The group's id isn't known in advance, so the chosen entries are compared with each other.
      // Groups g, g mean that it was done; g, null or g, h mean that it wasn't. If no entry is
      // found, groupId is undefined and the result is false.
      wasDone(plan, { dayId, data }) {
        const entries = listEntries(plan, { dayId })?.filter(({ id }) => data.entryIds.includes(id))
        const [groupId] = entries?.map(({ exerciseGroupId }) => exerciseGroupId) ?? []
        return Boolean(
          groupId && entries?.every(({ exerciseGroupId }) => exerciseGroupId === groupId),
        )
      },
      failure: 'Не удалось создать суперсет',
    }),

    dissolveGroup: usePlanWrite(plans, {
      write: ({ programId, dayId, groupId }: OfDay & { groupId: string }) =>
        api.dissolveGroup(programId, dayId, groupId),
      learn: ({ dayId, groupId }) => dissolveGroup(dayId, groupId),
      failure: 'Не удалось разбить суперсет',
    }),

    removeFromGroup: usePlanWrite(plans, {
      write: ({ programId, dayId, groupId, entryId }: OfEntry & { groupId: string }) =>
        api.removeFromGroup(programId, dayId, groupId, entryId),
      // Needs no group id, as the entry's place in the day is enough to take it out of its group.
      learn: ({ dayId, entryId }) => leaveGroup(dayId, entryId),
      failure: 'Не удалось убрать упражнение из суперсета',
    }),

    addAlternative: usePlanWrite(plans, {
      write: useNewPart(plans, {
        send: ({ programId, dayId, entryId, data }: OfEntry & { data: NewAlternative }) =>
          api.addExerciseSubstitution(programId, dayId, entryId, data),
        listParts: listAlternatives,
        // An alternative is recognised by its library exercise, because its own id isn't known
        // before the service gives it one.
        isIt: ({ exerciseId }, { data }) => exerciseId === data.exerciseId,
      }),
      failure: 'Не удалось добавить альтернативу',
    }),

    updateAlternative: usePlanWrite(plans, {
      write: (path: OfSubstitution & { data: PrescriptionSavePayload }) =>
        api.updateExerciseSubstitutionPrescription(
          path.programId,
          path.dayId,
          path.entryId,
          path.substitutionId,
          path.data,
        ),
      learn: ({ dayId, entryId, substitutionId, data }) =>
        prescribeAlternative(dayId, entryId, substitutionId, data),
      failure: 'Не удалось обновить альтернативу',
    }),

    removeAlternative: usePlanWrite(plans, {
      write: ({ programId, dayId, entryId, substitutionId }: OfSubstitution) =>
        api.removeExerciseSubstitution(programId, dayId, entryId, substitutionId),
      learn: ({ dayId, entryId, substitutionId }) =>
        removeAlternative(dayId, entryId, substitutionId),
      failure: 'Не удалось удалить альтернативу',
    }),

    promoteAlternative: usePlanWrite(plans, {
      write: ({ programId, dayId, entryId, substitutionId }: OfSubstitution) =>
        api.promoteExerciseSubstitution(programId, dayId, entryId, substitutionId),
      // After a lost answer: the request was executed if alternative and main exercise were swapped.
      wasDone(now, place, before) {
        // The alternative is looked up by the same id in both plans, and its exerciseId is
        // compared: "row" before and "press" now means that the swap took place.
        const [former, current] = [before, now].map(
          (plan) =>
            plan &&
            listAlternatives(plan, place)?.find(({ id }) => id === place.substitutionId)
              ?.exerciseId,
        )
        // Without an earlier plan, or without the alternative in it, there is nothing to compare
        // with, so the request doesn't count as executed.
        return former !== undefined && former !== current
      },
      failure: 'Не удалось сделать альтернативу основной',
    }),
  }
}
