/*
 * Clicks overlapping fixed buttons to check which presses of a quick pair reach them. Each button
 * logs its name in `pressed` and may then remove or change itself; the capture listener on the
 * window, installed once, decides before these handlers run.
 */
import { beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'

import { ignoreStrayPresses } from './doubleClick'

ignoreStrayPresses()

let pressed: string[]

function addButton(name: string, press: (button: HTMLElement) => void = () => undefined) {
  const button = Object.assign(document.createElement('button'), { textContent: name })
  button.style.cssText = 'position: fixed; inset: 0 auto auto 0; width: 99px; height: 99px'
  button.addEventListener('click', () => {
    pressed.push(name)
    press(button)
  })
  // The buttons share one place, so the one appended last lies on top.
  document.body.append(button)
  return button
}

beforeEach(async () => {
  await new Promise((resolve) => setTimeout(resolve, 300)) // or the last test's press would count as the first
  pressed = []
  return () => document.body.replaceChildren()
})

test('a double click presses nothing below what its first press has put away', async () => {
  addButton('below')
  const above = addButton('above', (button) => button.remove())
  await userEvent.dblClick(above)
  expect(pressed).toEqual(['above'])
  // A new single click has `detail` 1 and passes, though the button above is gone.
  await userEvent.click(document.body, { position: { x: 9, y: 9 } })
  expect(pressed).toEqual(['above', 'below'])
})

test('what stays counts each press, also with a new icon', async () => {
  const icon = () => Object.assign(document.createElement('i'), { textContent: '+' })
  // The name changes from "more+" to "+" and the old icon leaves the page, but the button itself
  // stays connected, which is enough for the click to count.
  const more = addButton('more', (button) => button.replaceChildren(icon()))
  more.append(icon())
  await userEvent.dblClick(more)
  expect(pressed).toEqual(['more', 'more'])
})

test('the next one of a series counts each press, though it is made anew', async () => {
  const step = (button: HTMLElement): void => {
    button.remove()
    addButton('next', step)
  }
  await userEvent.dblClick(addButton('next', step))
  expect(pressed).toEqual(['next', 'next'])
})

test('quick presses of two pages count, though their buttons lie in the same place', async () => {
  addButton('second page')
  const start = addButton('start', (button) => button.remove())
  await userEvent.click(start)
  await new Promise((resolve) => setTimeout(resolve, 100))
  // A `detail` of 1 marks a click of its own; 100 ms after the first it would be stray only if the
  // first button had `data-removes-row`.
  const event = { bubbles: true, detail: 1, clientX: 49, clientY: 49 }
  document.querySelector('button')?.dispatchEvent(new MouseEvent('click', event))
  expect(pressed).toEqual(['start', 'second page'])
})
