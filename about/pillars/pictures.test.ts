/*
 * Renders the pictures at fixed values of `p` and compares their texts and element counts with
 * what should be visible at that progress. The scroll isn't involved, since `p` is passed in
 * directly as a property. The expected numbers for the program follow from `revealBlocks` and
 * `countVolume`.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'

import MorningDashboard from './MorningDashboard.vue'
import ProgramBuilder from './ProgramBuilder.vue'
import WeightTrend from './WeightTrend.vue'
import WorkoutPhone from './WorkoutPhone.vue'

const findTexts = (container: Element, selector: string): string[] =>
  [...container.querySelectorAll(selector)].map(({ textContent }) => textContent.trim())

test('the program fills with exercises and their volume, and empties again', async () => {
  const { container, rerender } = await render(ProgramBuilder, { props: { p: 0.07 } })
  // Updates the same mounted component instead of rendering a new one, so that the last step also
  // proves that going back removes what was added.
  const show = async (p: number) => {
    await rerender({ p })
    return {
      total: findTexts(container, '.total')[0],
      groups: findTexts(container, '.volume li').join(', '),
      placed: findTexts(container, '.is-placed b').length,
    }
  }
  // At 0.39 the build progress is 0.34 / 0.85 = 0.4, which is two of five blocks. Each has 4 sets
  // and two helpers at 2, so the total is 8 + 8 = 16. Equal volumes keep the order in which the
  // groups were first added.
  expect(await show(0.39)).toEqual({
    total: 'ОБЪЁМ 16 sets',
    groups: 'Грудь4, Спина4, Трицепс2, Передние дельты2, Бицепс2, Задние дельты2',
    placed: 2,
  })
  // The last block is partly revealed here and adds about 1.2 sets to the 4 for the back. That
  // rounds to 5 and ties with the legs, which were added later.
  expect((await show(0.8)).groups).toMatch(/^Спина5, Ноги5/)
  expect(await show(0.9)).toEqual({
    total: 'ОБЪЁМ 35 sets',
    groups:
      'Спина7, Ноги5, Грудь4, Трицепс4, Бицепс4, Ягодицы3, Разгибатели спины3, Плечи3, Передние дельты2, Задние дельты2',
    placed: 5,
  })
  // Each group rounds to 0 sets, their sum to 1.
  expect(await show(0.07)).toEqual({ total: 'ОБЪЁМ 1 sets', groups: '', placed: 0 })
  expect(container.textContent).toContain('добавь упражнение…')
})

test.each([
  { p: 0, figures: ['—', '', '—', '', '—', ''], lit: [] },
  { p: 0.37, figures: ['80', '12', '82.5', '', '—', ''], lit: [] },
  { p: 0.78, figures: ['80', '12', '82.5', '12', '82.5', '12'], lit: [] },
  { p: 0.83, figures: ['80', '12', '82.5', '12', '82.5', '12'], lit: ['Видео', 'Заметка'] },
])('the phone shows at $p what was recorded by then', async ({ p, figures, lit }) => {
  const { container } = await render(WorkoutPhone, { props: { p } })
  // The unit is removed so that only the number, the dash or the empty text is compared.
  const shown = findTexts(container, '.figure').map((text) => text.replace('кг', '').trim())
  expect(shown).toEqual(figures)
  expect(findTexts(container, '.is-lit')).toEqual(lit)
  // The phone is only a picture, so nothing inside may take the focus, even when asked to by a
  // script.
  container.querySelector('button')?.focus()
  expect(document.activeElement).toBe(document.body)
})

// One point can't form a line, so the first line comes with the second point. The average needs
// seven days and is the second line at ten points. The five dates stand from the beginning.
test.each([
  { p: 0, weight: '68.5 кг', points: 1, lines: 0 },
  { p: 0.15, weight: '68.3 кг', points: 2, lines: 1 },
  { p: 0.55, weight: '68.0 кг', points: 10, lines: 2 },
])('the weight chart has $points points at $p', async ({ p, weight, points, lines }) => {
  const { container } = await render(WeightTrend, { props: { p } })
  expect(findTexts(container, '.kg')).toEqual([weight])
  expect(container.querySelectorAll('rect')).toHaveLength(points)
  expect(container.querySelectorAll('.line, .average')).toHaveLength(lines)
  expect(findTexts(container, '.tick-date')).toHaveLength(5)
})

// The number in the heading must agree with the rows shown. It stays at 3 between 0.56 and 0.72.
test.each([
  { p: 0, count: 0 },
  { p: 0.22, count: 1 },
  { p: 0.56, count: 3 },
  { p: 0.72, count: 3 },
  { p: 0.9, count: 5 },
])('$count clients need attention at $p', async ({ p, count }) => {
  const { container } = await render(MorningDashboard, { props: { p } })
  expect(findTexts(container, 'h3')).toEqual([`Требует внимания · ${count}`])
  expect(container.querySelectorAll('.is-shown')).toHaveLength(count)
})
