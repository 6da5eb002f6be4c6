import { Ivya } from 'ivya'

/** What the other side asks a page; the answers have to survive JSON. */
export interface Finder {
  /** Where a finger meets the element, or why it can't. */
  locate: (selector: string) => { x: number; y: number } | string
  /** Whether a press at the place clicked on the element, and not on what had moved there. */
  confirm: () => boolean
  /** Of those that can be seen. */
  count: (selector: string) => number
}

declare global {
  var finder: Finder | undefined
}

const isFirefox = navigator.userAgent.includes('Firefox')
const ivya = Ivya.create({ browser: isFirefox ? 'firefox' : 'webkit' })

const findAll = (selector: string) => ivya.queryLocatorSelectorAll(`${selector} >> visible=true`)

/** What slides in is pressed once it is there. */
const isMoving = (element: Element) =>
  document.getAnimations().some(({ effect, playState }) => {
    const isPassing = playState === 'running' && effect?.getComputedTiming().endTime !== Infinity
    return isPassing && effect instanceof KeyframeEffect && effect.target?.contains(element)
  })

const describe = (element: Element) => element.outerHTML.slice(0, 200)

/** What the next press is meant for: when something else gets below the finger, it hears of nothing. */
let aim: Element | undefined
let isMissed = false
/** A page that moves between down and up makes no click of them. */
let isClicked = false
for (const name of ['pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click']) {
  const keepFromOthers = (event: Event) => {
    if (!aim || !(event.target instanceof Node)) return
    const isAimed = aim.contains(event.target)
    if (name === 'pointerdown') isMissed = !isAimed
    if (name === 'click') isClicked ||= isAimed
    if (!isMissed) return
    event.stopImmediatePropagation()
    event.preventDefault()
  }
  addEventListener(name, keepFromOthers, { capture: true })
}

globalThis.finder = {
  locate(selector) {
    const [element, ...others] = findAll(selector)
    if (!element) return 'it is not there'
    if (others.length) return `it is one of ${others.length + 1}, the first ${describe(element)}`
    if (element.matches(':disabled')) return 'it is disabled'
    if (isMoving(element)) return 'it still moves'
    const { x, y, width, height } = element.getBoundingClientRect()
    const middle = { x: Math.round(x + width / 2), y: Math.round(y + height / 2) }
    const hit = document.elementFromPoint(middle.x, middle.y)
    if (element.contains(hit)) {
      aim = element
      isMissed = false
      isClicked = false
      return middle
    }
    element.scrollIntoView({ block: 'center', behavior: 'instant' })
    return hit ? `it lies below ${describe(hit)}` : 'it lies beyond the window'
  },
  confirm() {
    aim = undefined
    return isClicked && !isMissed
  },
  count: (selector) => findAll(selector).length,
}

// The window in which people choose files belongs to the system: the driver fills in the field instead.
addEventListener('click', (event) => {
  const { target } = event
  if (target instanceof HTMLInputElement && target.type === 'file') event.preventDefault()
})
