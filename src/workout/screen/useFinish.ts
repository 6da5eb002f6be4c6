import { until } from '@vueuse/core'
import { ref } from 'vue'

import { getErrorMessage } from '@/core/errors'
import { useWrite } from '@/core/queryHooks'
import { countExercises } from '@/domain/exercise'
import type { ProgramDayEntry } from '@/domain/program'
import { toast } from '@/ui/toast'
import { checkTyping } from '@/ui/useTypedNumber'

import { tell } from '../adHoc/findings'
import { performedTypeOf } from '../adHoc/request'
import { toChange } from '../card/correction'
import { toEffectiveEntry } from '../card/effectiveEntry'
import { hideScales } from '../card/hiddenScales'
import { prefillSets, renewSets } from '../card/prefill'
import type { EnteredExercise } from '../drafts/content'
import type { RecordingActions } from './useRecordingActions'
import type { Workout } from './useWorkout'

/** Finishes a workout: records the remaining entered exercises, then shows the summary. */
export function useFinish(workout: Workout, { record, recordPick, correct }: RecordingActions) {
  const { exercises, blocks, draft, results, settling, sending, stateOf, hasWork, adHoc } = workout
  const { previousResults, deloadReasonId, hiddenScales } = workout
  const isFinished = ref(false)

  /** What was meant to be recorded may have been recorded, skipped or emptied by hand meanwhile. */
  const isStillToRecord = ({ id }: ProgramDayEntry): boolean =>
    stateOf(id) === 'open' && !sending.has(id) && hasWork(id)

  /** In the order of the page. */
  const listOpen = () =>
    blocks.value.flatMap(({ entries }) => entries).filter(({ id }) => stateOf(id) === 'open')

  function goTo({ id }: ProgramDayEntry): void {
    const card = document.getElementById(id)
    card?.querySelector('button')?.focus({ preventScroll: true })
    card?.scrollIntoView()
  }

  /** Removed at the end, when they are no longer true and would cover the summary. */
  const objections = new Set<string>()
  /** Says why the workout can't be finished, and shows the exercise. */
  function object(entry: ProgramDayEntry, kind: 'warning' | 'error', text: string): false {
    objections.add(text)
    toast[kind](text)
    goTo(entry)
    return false
  }

  /** False, with a message, while exercises are postponed, or have a note or a replacement but no sets. */
  function isDecided(idle: readonly ProgramDayEntry[]): boolean {
    const { deferredEntryIds } = draft.plan.value
    const deferred = idle.filter(({ id }) => deferredEntryIds.includes(id))
    const [firstDeferred] = deferred
    if (firstDeferred) {
      const text = `Осталось отложенных упражнений: ${deferred.length}. Запишите или пропустите их.`
      return object(firstDeferred, 'warning', text)
    }
    const begun = idle.find(({ id }) => {
      const { note, substitution, typedFor } = draft.entered(id)
      return note !== '' || substitution !== null || typedFor
    })
    if (!begun) return true
    const { note, substitution, typedFor } = draft.entered(begun.id)
    const name = substitution?.performedExercise.exerciseName ?? begun.exerciseName
    const what = note === '' ? 'выбрана замена' : 'есть заметка'
    const text = typedFor
      ? `В упражнении «${name}» введены подходы для «${typedFor}». Запишите новые или пропустите его.`
      : `В упражнении «${name}» ${what}, но нет подходов. Запишите подходы или пропустите упражнение.`
    return object(begun, 'warning', text)
  }

  const listCorrections = () =>
    exercises.value.flatMap((entry) => {
      const result = results.value.get(entry.id)
      const { correction } = draft.entered(entry.id)
      return result && correction
        ? { entry, result, change: toChange(entry, result, correction) }
        : []
    })
  type Correction = ReturnType<typeof listCorrections>[number]

  function isExplained(
    entered: readonly ProgramDayEntry[],
    corrections: readonly Correction[],
  ): boolean {
    const chosen = [
      ...entered.map((entry) => ({ entry, substitution: draft.entered(entry.id).substitution })),
      ...corrections.map(({ entry, change }) => ({ entry, substitution: change.substitution })),
    ]
    const unexplained = chosen.find(
      ({ substitution }) => substitution?.substitutionReason === '',
    )?.entry
    return (
      !unexplained ||
      object(unexplained, 'error', `Укажите причину замены для "${unexplained.exerciseName}"`)
    )
  }

  /** The exercise's entered values; without entered sets, the prefilled ones of its card. */
  function readCard(entry: ProgramDayEntry): EnteredExercise {
    const entered = draft.entered(entry.id)
    const { sets, substitution } = entered
    const isUnplanned =
      adHoc.isOwnPick(substitution) && performedTypeOf(entry, substitution) !== entry.exerciseTypeId
    if (isUnplanned) return entered
    const source = {
      entry: toEffectiveEntry(entry, substitution?.performedExercise),
      previous: previousResults.value.get(entry.id) ?? null,
      isDeload: deloadReasonId.value !== null,
    }
    const shownSets = sets.length > 0 ? renewSets(source, sets) : prefillSets(source)
    return { ...entered, sets: hideScales(shownSets, hiddenScales.get(entry.id) ?? []) }
  }

  /** Saves open corrections. One that can't be stored shows its error and stays open. */
  async function saveCorrections(corrections: readonly Correction[]): Promise<boolean> {
    const outcomes = await Promise.all(
      corrections.map(async ({ entry, result, change }) => {
        const isStored = await correct(entry, result, change)
        if (isStored) draft.closeCorrection(entry.id)
        return isStored
      }),
    )
    return outcomes.every(Boolean)
  }

  /** Submits library picks one by one and stops at the first failure, which the client has to resolve. */
  async function recordPicks(entries: readonly ProgramDayEntry[]): Promise<boolean> {
    for (const entry of entries) {
      if (!isStillToRecord(entry)) continue
      const card = readCard(entry)
      const { substitution } = card
      if (!adHoc.isOwnPick(substitution)) continue
      // eslint-disable-next-line no-await-in-loop
      const report = await recordPick(entry, card, substitution)
      const isApplied = report.outcome === 'applied'
      if (!isApplied) toast.warning('Тренировка не завершена: замену нужно записать или уточнить')
      tell(report) // last, since the newest toast covers earlier ones
      if (!isApplied) {
        goTo(entry)
        return false
      }
    }
    return true
  }

  /** Records all that was entered. False, with a message, if an exercise fails or needs a decision. */
  async function recordAll(): Promise<boolean> {
    await until(() => settling.size + sending.size).toBe(0) // running requests may still fail
    if (exercises.value.some(({ id }) => adHoc.operationStateOf(id))) {
      toast.warning('Дождитесь уточнения результата замены перед завершением тренировки')
      return false
    }
    if (!exercises.value.every(({ id }) => checkTyping(document.getElementById(id)))) return false
    const open = listOpen()
    const entered = open.filter(({ id }) => hasWork(id))
    const idle = open.filter((entry) => !entered.includes(entry))
    const corrections = listCorrections()
    if (!isDecided(idle) || !isExplained(entered, corrections)) return false
    if (!(await saveCorrections(corrections))) return false
    const queued = entered.filter(({ id }) => !adHoc.isOwnPick(draft.entered(id).substitution))
    if (!(await recordPicks(entered))) return false
    const outcomes = await Promise.allSettled(
      queued.filter(isStillToRecord).map((entry) => record(entry, readCard(entry))),
    )
    const failures = outcomes.filter((outcome) => outcome.status === 'rejected')
    const [failure] = failures
    if (!failure) return true
    const recordedCount = outcomes.length - failures.length
    if (recordedCount > 0) toast.success(`Записано ${countExercises(recordedCount)}`)
    toast.error(getErrorMessage(failure.reason, 'Не удалось записать часть упражнений'))
    toast.warning('Неотправленные упражнения остались в черновике')
    return false
  }

  const finish = useWrite({
    write: async () => {
      do {
        // eslint-disable-next-line no-await-in-loop -- repeats for values entered during the previous pass
        if (!(await recordAll())) return
      } while (listOpen().some(({ id }) => hasWork(id)) || listCorrections().length > 0)
      toast.dismissSuccesses()
      objections.forEach(toast.takeBack)
      isFinished.value = true
      workout.hasRecordedHere.value = false
      draft.clear()
    },
    ifLost: 'looksItself',
  })

  return { isFinished, finish }
}
