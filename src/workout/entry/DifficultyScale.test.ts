/*
 * The scale is mounted in a real browser and driven by keys or by synthetic pointer events, and
 * the tests compare the values it emits. Its width is fixed, so that a pixel position can be
 * traced to one of the bands in `DIFFICULTY_BANDS`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { h, ref } from 'vue'

import DifficultyScale from './DifficultyScale.vue'

const scale = page.getByRole('slider', { name: 'Тяжесть подхода' })
const onChange = vi.fn<(difficulty: number | null) => void>()

async function open(difficulty: number | null, disabled = false): Promise<void> {
  // Feeds the chosen value back as `v-model` would, so that a second tap meets a scale that
  // already has it.
  const bound = ref(difficulty)
  const change = (chosen: number | null) => {
    bound.value = chosen
    onChange(chosen)
  }
  // At 200px, x = 34 is the fraction 0.17, where the second band starts, and x = 164 is 0.82,
  // where the fifth does. The margin leaves room for drags past both ends.
  await render({
    render: () =>
      h('div', { style: 'width: 200px; margin: 60px' }, [
        h(DifficultyScale, { modelValue: bound.value, disabled, 'onUpdate:modelValue': change }),
      ]),
  })
}

/** Moves a touch pointer through points given in pixels from the scale's top left corner. */
function move(...places: [x: number, y: number][]): void {
  const element = scale.element()
  const { left, top } = element.getBoundingClientRect()
  const send = (type: string, [x, y]: [number, number] = [0, 0]) =>
    element.dispatchEvent(
      new PointerEvent(type, { pointerId: 1, clientX: left + x, clientY: top + y }),
    )
  send('pointerdown', places[0])
  // A single point sends no move: the pointer goes down and up in the same place.
  for (const place of places.slice(1)) send('pointermove', place)
  send('pointerup', places.at(-1))
}

/**
 * Adds the click with which a browser completes a tap; `move` alone leaves it out.
 */
function touch(...places: [x: number, y: number][]): void {
  move(...places)
  scale.element().dispatchEvent(new MouseEvent('click'))
}

beforeEach(() => {
  // setPointerCapture throws for synthetic pointers.
  vi.spyOn(Element.prototype, 'setPointerCapture').mockReturnValue()
})

// An unrated scale steps from 0: right gives 1, and left gives -1, which is raised to 1.
test.each([
  [null, '3', 3],
  [4, '0', null],
  [4, '{Backspace}', null],
  [null, '{ArrowRight}', 1],
  [null, '{ArrowLeft}', 1],
  [3, '{ArrowUp}', 4],
  [3, '{End}', 5],
])('from %s the key %s leads to %s', async (difficulty, key, expected) => {
  await open(difficulty)
  await userEvent.tab()
  await userEvent.keyboard(key)
  expect(onChange.mock.calls).toEqual([[expected]])
})

// The first movement decides: 3px across and 12px down is scrolling, and the later 57px across
// don't turn it into a drag. Positions outside are held to the ends: 260 / 200 = 1.3 gives 5, and
// -40 / 200 = -0.2 gives 1.
test.each<[string, [number, number][], number | undefined]>([
  ['a tap where the second value begins', [[34, 20]], 2],
  ['a tap where the fifth value begins', [[164, 20]], 5],
  [
    'a tap that trembles',
    [
      [100, 20],
      [104, 25],
    ],
    3,
  ],
  [
    'a drag beyond the end',
    [
      [20, 20],
      [60, 22],
      [260, 30],
    ],
    5,
  ],
  [
    'a drag beyond the beginning',
    [
      [100, 20],
      [60, 22],
      [-40, 30],
    ],
    1,
  ],
  [
    'a finger that scrolls the page',
    [
      [100, 20],
      [103, 32],
      [160, 40],
    ],
    undefined,
  ],
  [
    'a slip that is neither',
    [
      [100, 20],
      [108, 28],
    ],
    undefined,
  ],
])('%s', async (_, places, expected) => {
  await open(null)
  touch(...places)
  // Exactly one call, also for a drag that crosses several bands on its way.
  expect(onChange.mock.calls).toEqual(expected === undefined ? [] : [[expected]])
})

test('a finger that only stops the scrolling page rates nothing', async () => {
  await open(null)
  move([100, 20]) // browsers send no click then
  expect(onChange).not.toHaveBeenCalled()
})

test('the word is there while the finger moves, and says itself again at a second tap', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await open(null)
  const word = page.getByText('тяжело')
  // 144 / 200 = 0.72 lies in the fourth band, which starts at 0.61.
  touch([144, 20])
  await expect.element(word).toBeVisible()
  await expect.element(scale).toHaveAttribute('aria-valuetext', '4 из 5 — тяжело')
  await vi.advanceTimersByTimeAsync(1800)
  await expect.element(word).not.toBeInTheDocument()
  touch([144, 20])
  await expect.element(word).toBeVisible()
  // The second tap chose the value that was already set, so it shows the word without emitting
  // again.
  expect(onChange).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

test('a scale that is switched off takes neither keys nor touches', async () => {
  await open(null, true)
  // On an active scale this touch, at half the width, and the key below would each choose 3.
  touch([100, 20])
  scale.element().focus()
  await userEvent.keyboard('3')
  expect(onChange).not.toHaveBeenCalled()
})
