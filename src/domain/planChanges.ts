/*
 * Builds functions that apply an edit to a plan held in a cache, so that the plan shows the edit
 * in the same shape as the rest of its data. Each exported builder takes the details of one edit
 * and returns a function from plan to plan. The edits narrow down through shared helpers, from the
 * plan to its days, one day's entries, one entry and its alternatives, and each level copies what
 * it changes instead of mutating it. Edits aimed at an id that isn't there add nothing.
 */
import { renumberOrder, reorderByIds } from './order'
import type { PrescriptionSavePayload } from './prescription'
import type { AllowedSubstitution, ProgramDayEntry, TrainerComment, TrainingDay } from './program'
import type { NewTrainingDay, ProgramSettings } from './programRequests'
import { arrange, dissolveSuperset, leaveSuperset } from './supersets'

interface AnyPlan {
  trainingDays: TrainingDay[]
  trainerComments?: TrainerComment[]
}

/** The effect of a write on a cached plan. Must be idempotent: the cache may already contain the change. */
export type PlanChange = <Plan extends AnyPlan>(plan: Plan) => Plan

/**
 * Items with other ids keep their object identity. If no id matches, the result is a new array
 * with the same items.
 */
const changeById = <Item extends { id: string }>(
  items: readonly Item[],
  id: string,
  change: (item: Item) => Item,
): Item[] => items.map((item) => (item.id === id ? change(item) : item))

const withoutId = <Item extends { id: string }>(items: readonly Item[], id: string): Item[] =>
  items.filter((item) => item.id !== id)

/**
 * Takes the change first and the plan later, so the builders below can return its result directly
 * as a `PlanChange`.
 */
const changeDays =
  (change: (days: TrainingDay[]) => TrainingDay[]): PlanChange =>
  (plan) => ({ ...plan, trainingDays: change(plan.trainingDays) })

/** Plans in `workout-launch` have no `scheduleModeId`, and must not get one. */
export const changeSettings =
  (settings: Partial<ProgramSettings>): PlanChange =>
  (plan) => {
    const { clientFeedbackModeId, scheduleModeId, weekdaysByDayId } = settings
    // The two modes are filtered differently: a null feedback mode is passed on, while a null
    // schedule mode is dropped and leaves the plan's value alone.
    const modes = {
      ...(clientFeedbackModeId !== undefined && { clientFeedbackModeId }),
      ...(scheduleModeId && { scheduleModeId }),
    }
    // A day without an entry in the map keeps its weekday, as do all days when no map is given.
    const trainingDays = plan.trainingDays.map((day) => ({
      ...day,
      dayOfWeek: weekdaysByDayId?.[day.id] ?? day.dayOfWeek,
    }))
    // The test is for the key, not its value, so a plan whose `scheduleModeId` is null still gets
    // the modes. Without the key neither mode is written, but the weekdays are.
    return { ...plan, ...('scheduleModeId' in plan && modes), trainingDays }
  }

/**
 * Dropping a day with the same id first keeps a repeated run from adding it twice. Order 0 is only
 * a placeholder: numbering starts at 1, so the day gets its place at the end, such as 3 after two
 * others.
 */
export const addDay = (day: NewTrainingDay & { id: string }): PlanChange =>
  changeDays((days) =>
    renumberOrder([...withoutId(days, day.id), { ...day, order: 0, exercises: [] }]),
  )

/**
 * The merge is shallow, so a list of exercises among the changes replaces the day's whole list.
 */
export const updateDay = (dayId: string, changes: Partial<TrainingDay>): PlanChange =>
  changeDays((days) => changeById(days, dayId, (day) => ({ ...day, ...changes })))

/**
 * Closes the gap in the numbering: days 1, 2, 3 without the second become 1, 2. A second run finds
 * nothing to remove.
 */
export const removeDay = (dayId: string): PlanChange =>
  changeDays((days) => renumberOrder(withoutId(days, dayId)))

/** Ignored when days were added or removed since the order was chosen. */
export const reorderDays = (dayIds: readonly string[]): PlanChange =>
  changeDays((days) => reorderByIds(days, dayIds) ?? days)

/**
 * Narrows a change to the exercises of one day; the other days are passed through as they are.
 */
const changeEntries = (
  dayId: string,
  change: (entries: ProgramDayEntry[]) => ProgramDayEntry[],
): PlanChange =>
  changeDays((days) =>
    changeById(days, dayId, (day) => ({ ...day, exercises: change(day.exercises) })),
  )

const changeEntry = (
  dayId: string,
  entryId: string,
  change: (entry: ProgramDayEntry) => ProgramDayEntry,
): PlanChange => changeEntries(dayId, (entries) => changeById(entries, entryId, change))

/**
 * Adds an entry at the end, as the service does. If the plan already contains the stored entry, that one
 * gets the id by which the page knows it.
 */
export const addEntry = (
  dayId: string,
  entry: ProgramDayEntry,
  findStored: (entries: readonly ProgramDayEntry[]) => ProgramDayEntry | undefined,
): PlanChange =>
  changeEntries(dayId, (entries) => {
    // A stored entry found here keeps its place and its data and only changes its id. Otherwise
    // the new entry goes last, after removal of one with the same id, so it can't appear twice.
    const stored = findStored(entries)
    return stored
      ? changeById(entries, stored.id, () => ({ ...stored, id: entry.id }))
      : renumberOrder([...withoutId(entries, entry.id), entry])
  })

export const removeEntry = (dayId: string, entryId: string): PlanChange =>
  changeEntries(dayId, (entries) => arrange(withoutId(entries, entryId)))

/**
 * If the ids no longer match the entries exactly, the present order is kept, but it still goes
 * through `arrange`.
 */
export const reorderEntries = (dayId: string, entryIds: readonly string[]): PlanChange =>
  changeEntries(dayId, (entries) => arrange(reorderByIds(entries, entryIds) ?? entries))

export const dissolveGroup = (dayId: string, groupId: string): PlanChange =>
  changeEntries(dayId, (entries) => dissolveSuperset(entries, groupId))

export const leaveGroup = (dayId: string, entryId: string): PlanChange =>
  changeEntries(dayId, (entries) => leaveSuperset(entries, entryId))

/**
 * The note is replaced, not appended to, and null clears it.
 */
export const writeNote = (dayId: string, entryId: string, note: string | null): PlanChange =>
  changeEntry(dayId, entryId, (entry) => ({ ...entry, note }))

/**
 * Turns the flat payload into the nested shape that entries and overrides share: the technique and
 * the individual sets stay at the top, and all other fields go under `prescription`.
 */
function toWork(payload: PrescriptionSavePayload) {
  const { intensityTechniqueId, individualSetPrescriptions, ...prescription } = payload
  return { prescription, intensityTechniqueId, individualSetPrescriptions }
}

export const prescribe = (
  dayId: string,
  entryId: string,
  payload: PrescriptionSavePayload,
): PlanChange => changeEntry(dayId, entryId, (entry) => ({ ...entry, ...toWork(payload) }))

/**
 * A missing list counts as empty, so the entry has a list afterwards even if nothing in it
 * changed.
 */
const changeAlternatives = (
  dayId: string,
  entryId: string,
  change: (alternatives: AllowedSubstitution[]) => AllowedSubstitution[],
): PlanChange =>
  changeEntry(dayId, entryId, (entry) => ({
    ...entry,
    allowedSubstitutions: change(entry.allowedSubstitutions ?? []),
  }))

/**
 * The order of the spreads matters: an existing override replaces the empty name, and the new work
 * then replaces the old. For an alternative without an override, spreading null adds nothing and
 * the empty name stays.
 */
export const prescribeAlternative = (
  dayId: string,
  entryId: string,
  alternativeId: string,
  payload: PrescriptionSavePayload,
): PlanChange =>
  changeAlternatives(dayId, entryId, (alternatives) =>
    changeById(alternatives, alternativeId, (alternative) => ({
      ...alternative,
      prescriptionOverride: {
        intensityTechniqueName: '', // only the service knows the name
        ...alternative.prescriptionOverride,
        ...toWork(payload),
      },
    })),
  )

/**
 * The remaining alternatives are numbered from 1 again in their array order.
 */
export const removeAlternative = (
  dayId: string,
  entryId: string,
  alternativeId: string,
): PlanChange =>
  changeAlternatives(dayId, entryId, (alternatives) =>
    renumberOrder(withoutId(alternatives, alternativeId)),
  )

const changeComments =
  (change: (comments: TrainerComment[]) => TrainerComment[]): PlanChange =>
  (plan) =>
    // Plans in `workout-launch` have no comments field; an empty list would mean "no comments".
    plan.trainerComments ? { ...plan, trainerComments: change(plan.trainerComments) } : plan

/**
 * Only changes a comment that is already in the list; an unknown id doesn't create one.
 */
export const rewriteComment = (commentId: string, text: string): PlanChange =>
  changeComments((comments) => changeById(comments, commentId, (old) => ({ ...old, text })))

/**
 * Comments carry no order, so nothing needs renumbering after the removal.
 */
export const removeComment = (commentId: string): PlanChange =>
  changeComments((comments) => withoutId(comments, commentId))
