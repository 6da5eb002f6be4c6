/*
 * Reads the sheets of a spreadsheet into the training days of one week, or explains in a message
 * why that isn't possible. One `PlanReader` takes all prepared sheets in order, so its days and
 * the end of the first week carry over from sheet to sheet. `findProblem` then judges the whole
 * result.
 */
import type { AttachmentContent } from '@/domain/attachment'

import { PlanReader, type RecognisedDay } from './reader'
import { hasWork } from './rows'
import { prepareSheet } from './sheets'

/**
 * The `never` members let a caller destructure both fields and have `days` narrowed by a check of
 * `problem`.
 */
type Recognition = { days: RecognisedDay[]; problem?: never } | { problem: string; days?: never }

const DAYS_IN_A_WEEK = 7
const MOST_EXERCISES = 30
const NOTHING =
  'В таблице не нашлось упражнений с подходами. Нужны столбцы «Упражнение», «Подходы» и «Повторы» или записи вида «Присед 3х10».'

const quote = (names: readonly string[]): string =>
  names
    .slice(0, 3)
    .map((name) => `«${name}»`)
    .join(', ')

/** Journals have one row for each set of an exercise, which isn't supported. */
function findSplitExercise(days: readonly RecognisedDay[]): string | undefined {
  return days
    .flatMap(({ exercises }) =>
      exercises.filter(({ name, work }, at) => {
        const former = exercises[at - 1]
        // Numbered sets look like counts of sets: rows 1 and 2 of one exercise are caught here,
        // two rows of 3 sets aren't.
        return former?.name === name && former.work.sets === 1 && (work.sets ?? 0) <= 2
      }),
    )
    .at(0)?.name
}

function findProblem(days: readonly RecognisedDay[]): string | undefined {
  const exercises = days.flatMap((day) => day.exercises)
  const unclear = exercises.filter((exercise) => !hasWork(exercise)).map(({ name }) => name)
  // Without days this is -Infinity, but the next check returns before it is used.
  const longest = Math.max(...days.map((day) => day.exercises.length))
  if (exercises.length === 0) return NOTHING
  // Up to a third may be unclear: 1 of 3 passes, as 3 isn't more than 3, while 2 of 5 fails with 6
  // against 5.
  if (unclear.length * 3 > exercises.length) {
    return `Не удалось понять, сколько подходов и повторов у упражнений: ${quote(unclear)}. Подпишите столбцы «Подходы» и «Повторы» или пишите «3х10».`
  }
  const split = findSplitExercise(days)
  if (split) {
    return `Подходы упражнения «${split}» записаны отдельными строками. Запишите их одной: например, «3х10».`
  }
  if (days.length > DAYS_IN_A_WEEK) {
    return `В таблице больше семи тренировок (${days.length}), и непонятно, где кончается неделя. Оставьте в ней одну неделю.`
  }
  if (longest > MOST_EXERCISES) {
    return `В одном дне получилось ${longest} упражнений. Разделите таблицу на дни: например, строками «День 1», «День 2».`
  }
  return undefined
}

/** The training days of the table's first week, or the reason why the table can't be read. */
export function recogniseProgram(
  { sheets, warning }: AttachmentContent,
  isKnownExercise: (name: string) => boolean,
): Recognition {
  if (sheets.length === 0) return { problem: warning ?? NOTHING }
  const reader = new PlanReader(isKnownExercise)
  for (const sheet of sheets.flatMap(prepareSheet)) reader.read(sheet)
  const problem = findProblem(reader.days)
  if (problem) return { problem }
  return { days: reader.days.map((day, at) => ({ ...day, name: day.name || `День ${at + 1}` })) }
}
