/*
 * Checks how a day's exercises form blocks, what message a leaving exercise gets, and how blocks
 * are selected for grouping. Days are written in the fixture's shorthand, and results are compared
 * as joined ids.
 */
import { expect, test } from 'vitest'
import { nextTick, shallowRef } from 'vue'

import { entriesOf } from './entries.fixture'
import { buildExerciseBlocks, supersetRemovalMessage } from './exerciseBlocks'
import { useSupersetSelection } from './useSupersetSelection'

// In "Ag B Cg" the two members of g aren't adjacent, so each becomes a single block. A superset's
// key includes its first exercise, which keeps two runs of g apart.
test.each([
  ['Ag Bg C', ['superset:g:A=AB', 'C=C']],
  ['Ag B Cg', ['A=A', 'B=B', 'C=C']],
  ['Ag Bg C Dg Eg', ['superset:g:A=AB', 'C=C', 'superset:g:D=DE']],
  ['Ag Bg Ch Dh Ei', ['superset:g:A=AB', 'superset:h:C=CD', 'E=E']],
])('the blocks of %s', (day, expected) => {
  const blocks = buildExerciseBlocks(entriesOf(day))
  expect(
    blocks.map(({ key, entries }) => `${key}=${entries.map(({ id }) => id).join('')}`),
  ).toEqual(expected)
})

// With two members one would remain, so the superset breaks up; with three it goes on.
test.each([
  ['Ag Bg C', 'Суперсет разбит: в нём осталось одно упражнение'],
  ['Ag Bg Cg', 'Упражнение убрано из суперсета'],
])('what an exercise that leaves %s does to the superset', (day, message) => {
  const [leaving, ...others] = entriesOf(day)
  expect(leaving && supersetRemovalMessage([leaving, ...others], leaving)).toBe(message)
})

/**
 * Presses one exercise after another, each toggling the whole block it belongs to.
 */
function select(day: string, pressed: string) {
  const blocks = shallowRef(buildExerciseBlocks(entriesOf(day)))
  const selection = useSupersetSelection(blocks)
  for (const id of pressed) {
    const block = blocks.value.find(({ entries }) => entries.some((entry) => entry.id === id))
    if (block) selection.toggle(block)
  }
  return { blocks, ...selection }
}

// In "DAB", A selects the whole superset and B deselects it again, which leaves D. "ED" gives
// "DE", as ids come in the order of the day, not of the presses.
test.each([
  ['D', 'D', false, 'Объединить в суперсет'],
  ['ED', 'DE', true, 'Объединить в суперсет'],
  ['DA', 'ABCD', true, 'Добавить в суперсет'],
  ['FA', 'ABCFG', true, 'Объединить суперсеты'],
  ['DAB', 'D', false, 'Объединить в суперсет'],
])('pressing %s selects %s', (pressed, selected, canGroup, label) => {
  const selection = select('Ag Bg Cg D E Fh Gh', pressed)
  expect(selection.entryIds.value.join('')).toBe(selected)
  expect(selection.canGroup.value).toBe(canGroup)
  expect(selection.actionLabel.value).toBe(label)
})

// C disappears and D joins the superset, so "ABC" becomes "ABD". Once no selected block is left,
// the return of the first day doesn't restore the selection.
test('the selection follows the day, and ends with it', async () => {
  const { blocks, entryIds } = select('Ag Bg C D', 'AC')
  for (const [day, selected] of [
    ['Ag Bg Dg E', 'ABD'],
    ['X Y', ''],
    ['Ag Bg C D', ''],
  ] as const) {
    blocks.value = buildExerciseBlocks(entriesOf(day))
    await nextTick()
    expect(entryIds.value.join('')).toBe(selected)
  }
})
