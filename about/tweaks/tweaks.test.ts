/*
 * Drives the number and radio controls with synthetic pointer events and checks the exact list of
 * values they report. `renderTweak` plays the part of the parent: it records each value and passes
 * it back in. Both the values and the absence of repeated reports are therefore tested with
 * up-to-date properties.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { defineComponent, h, shallowRef, type Component } from 'vue'

import TweakNumber from './TweakNumber.vue'
import TweakRadio from './TweakRadio.vue'

/** Renders a control that gets its last reported value back, as on the page. */
async function renderTweak<Value>(control: Component, value: Value, attributes: object) {
  const reported: Value[] = []
  const current = shallowRef(value)
  const onChange = (changed: Value): void => {
    reported.push(changed)
    current.value = changed
  }
  const page = await render(
    defineComponent(() => () => h(control, { ...attributes, value: current.value, onChange })),
  )
  return { page, reported }
}

/**
 * Moves and releases go to the window by default, where `followPointer` listens. Only the press
 * needs an element.
 */
const point = (type: string, x: number, target: EventTarget = window) =>
  target.dispatchEvent(new PointerEvent(type, { clientX: x, bubbles: true, cancelable: true }))

// The distance counts from the press and not from the previous move: 2 pixels at 0.25 give 1.5,
// although 1.25 was reported in between. Results are held within the limits, so 10 + 20 × 5 ends
// at 100.
test.each([
  { step: 0.1, from: 1, moves: [3], expected: [1.3] },
  { step: 0.1, from: 1, moves: [-30], expected: [0] },
  { step: 0.25, from: 1, moves: [1, 2], expected: [1.25, 1.5] },
  { step: 5, from: 10, moves: [20], expected: [100] },
])('a number is moved by $step a pixel: $expected', async ({ step, from, moves, expected }) => {
  const limits = { label: 'Вес', min: 0, max: 100, step }
  const { page, reported } = await renderTweak(TweakNumber, from, limits)
  point('pointerdown', 50, page.getByText('Вес').element())
  for (const move of moves) point('pointermove', 50 + move)
  point('pointerup', 50)
  // A move after the release must report nothing.
  point('pointermove', 90)
  expect(reported).toEqual(expected)
})

test('a segment is reported once for each time the pointer reaches it', async () => {
  const options = ['a', 'b', 'c']
  const { page, reported } = await renderTweak(TweakRadio, 'a', { label: 'Размер', options })
  const track = page.getByRole('radiogroup').element()
  const { left, width } = track.getBoundingClientRect()
  point('pointerdown', left + 5, track)
  // 0.2 is still in the selected 'a', 0.5 reaches 'b' and 0.6 stays there, and 0.9 reaches 'c'. At
  // 2 the pointer is far outside the track, which still counts as the last segment.
  for (const share of [0.2, 0.5, 0.6, 0.9, 2]) point('pointermove', left + width * share)
  point('pointerup', 0)
  expect(reported).toEqual(['b', 'c'])
})
