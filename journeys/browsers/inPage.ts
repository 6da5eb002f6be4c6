import { Ivya } from 'ivya'

/** Called by the driver in the page. Results must be JSON. */
export interface Finder {
  /** The point at which to press the element, or the reason why that isn't possible. */
  locate: (selector: string) => { x: number; y: number } | string
  /** Whether the last press clicked the intended element, which may have moved meanwhile. */
  confirm: () => boolean
  /** The number of visible elements. */
  count: (selector: string) => number
}

declare global {
  var finder: Finder | undefined
}

const isFirefox = navigator.userAgent.includes('Firefox')
const ivya = Ivya.create({ browser: isFirefox ? 'firefox' : 'webkit' })

const findAll = (selector: string) => ivya.queryLocatorSelectorAll(`${selector} >> visible=true`)

/** Elements are pressed only after their animation. */
const isMoving = (element: Element) =>
  document.getAnimations().some(({ effect, playState }) => {
    const isPassing = playState === 'running' && effect?.getComputedTiming().endTime !== Infinity
    return isPassing && effect instanceof KeyframeEffect && effect.target?.contains(element)
  })

const describe = (element: Element) => element.outerHTML.slice(0, 200)

/** The intended element of the next press. Events on other elements are suppressed. */
let aim: Element | undefined
let isMissed = false
/** False if the page moved between press and release, which then cause no click. */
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

// Prevents the system's file dialog, which a driver can't use. The driver sets the field's file instead.
addEventListener('click', (event) => {
  const { target } = event
  if (target instanceof HTMLInputElement && target.type === 'file') event.preventDefault()
})
