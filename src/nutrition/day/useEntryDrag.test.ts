/*
 * Drives the drag through a small rendered day with synthetic pointer events. The outcome is read
 * from the calls to `move`, the clicks that reach `edit`, and the `data-held` attribute, which
 * shows the entry being carried.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { defineComponent, h, nextTick, shallowRef, useTemplateRef } from 'vue'

import { useEntryDrag } from './useEntryDrag'

const move = vi.fn<(entryId: string, mealTypeId: number) => void>()
const edit = vi.fn<() => void>()
/**
 * Lives outside the component so that a test can remove the entry in the middle of a drag.
 */
const entries = shallowRef(['egg'])

/** Breakfast with an entry and, 100 px below, an empty lunch. */
const Day = defineComponent(() => {
  const area = useTemplateRef<HTMLElement>('area')
  const { dragged } = useEntryDrag(area, {
    isOff: () => false,
    isThere: (id) => entries.value.includes(id),
    move,
  })
  const style = 'position: fixed; left: 0; width: 200px; height: 50px;'
  return () =>
    h('div', { ref: 'area', 'data-held': dragged.value?.entryId }, [
      h('section', { 'data-meal-type': 1, style: `${style} top: 0` }, [
        h('div', { 'data-entry-id': 'egg', style: 'height: 100%', onClick: edit }, [
          h('button', { style: 'position: absolute; right: 0; width: 50px; height: 50px' }),
        ]),
      ]),
      h('section', { 'data-meal-type': 2, style: `${style} top: 100px` }),
    ])
})

/**
 * Points as x and y. The meals cover the heights 0 to 50 and 100 to 150, so 75 lies between them;
 * the button covers x from 150 to 200.
 */
const EGG = [20, 20]
const BUTTON = [180, 20]
const BETWEEN = [20, 75]
const LUNCH = [20, 120]

/**
 * Every event starts at the entry, whatever its coordinates, just as a real touch stays bound to
 * the element where it began. The meal below the finger can therefore not be told from the event's
 * target.
 */
function touch(type: string, [clientX, clientY]: number[] = []): void {
  const place = { clientX, clientY, isPrimary: true, bubbles: true, cancelable: true }
  document.querySelector('[data-entry-id]')?.dispatchEvent(new PointerEvent(type, place))
}

const getHeld = () => document.querySelector('[data-held]')?.getAttribute('data-held')

beforeEach(async () => {
  entries.value = ['egg']
  // Taken before the spy is set, or the mock would call itself. The query 'not all' gives a real
  // result that never matches.
  const { matchMedia } = window
  vi.spyOn(window, 'matchMedia').mockImplementation(() => matchMedia('not all')) // no mouse: a phone
  await render(Day)
  // Comes after `render`, which is thus awaited with real timers.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  return () => vi.useRealTimers()
})

// The columns are the starting point, the milliseconds held, the places passed, the expected moves
// and the expected clicks. Holding for 300 ms is too short to lift, 400 is enough. The point [20,
// 31] is 11 px from the start, so the press becomes a scroll, and nothing is lifted although the
// finger stays down beyond 400 ms.
test.each([
  ['a tap opens the entry', EGG, 300, [], [], 1],
  ['a finger that scrolls leaves all as it is', EGG, 300, [[20, 31], LUNCH], [], 1],
  ['held and let go, it stays where it was', EGG, 400, [EGG], [], 0],
  ['carried to another meal, it lies there', EGG, 400, [BETWEEN, LUNCH], [['egg', 2]], 0],
  ['between the meals nothing is dropped', EGG, 400, [LUNCH, BETWEEN], [], 0],
  ['a button is pressed, not carried', BUTTON, 400, [LUNCH], [], 1],
])('%s', (_, from, time, places, moves, clicks) => {
  touch('pointerdown', from)
  vi.advanceTimersByTime(time)
  for (const place of places) {
    touch('pointermove', place)
    vi.advanceTimersByTime(200)
  }
  touch('pointerup', places.at(-1) ?? from)
  // A browser sends the click by itself after a touch, but synthetic events don't cause one. After
  // a lift it must not reach the entry.
  touch('click')
  vi.runAllTimers()
  expect(move.mock.calls).toEqual(moves)
  expect(edit).toHaveBeenCalledTimes(clicks)
})

test('a finger that stops the scrolling page lifts nothing', () => {
  // The press below is long enough to lift the entry; the scroll just before it is what prevents
  // that.
  window.dispatchEvent(new Event('scroll'))
  touch('pointerdown', EGG)
  vi.advanceTimersByTime(400)
  expect(getHeld()).toBeUndefined()
})

test('the page scrolls below a finger until it has lifted something', () => {
  const scrolls = () => {
    const move = new TouchEvent('touchmove', { bubbles: true, cancelable: true })
    // `dispatchEvent` returns false if a listener has called `preventDefault`, so true means that
    // the page may scroll.
    return document.querySelector('[data-entry-id]')?.dispatchEvent(move)
  }
  touch('pointerdown', EGG)
  expect(scrolls()).toBe(true)
  vi.advanceTimersByTime(400)
  expect(scrolls()).toBe(false)
  touch('pointerup', EGG)
  expect(scrolls()).toBe(true)
})

test.each([
  ['the browser takes the finger away', () => touch('pointercancel', LUNCH)],
  ['another device deletes the entry', () => (entries.value = [])],
])('nothing is held any more when %s', async (_, end) => {
  touch('pointerdown', EGG)
  vi.advanceTimersByTime(400)
  touch('pointermove', LUNCH)
  // `data-held` changes only when Vue renders again.
  await nextTick()
  expect(getHeld()).toBe('egg')
  end()
  await nextTick()
  expect(getHeld()).toBeUndefined()
  // Lunch would accept this drop if the entry were still held.
  touch('pointerup', LUNCH)
  vi.runAllTimers()
  expect(move).not.toHaveBeenCalled()
})
