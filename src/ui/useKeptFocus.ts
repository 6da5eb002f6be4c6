import { useEventListener } from '@vueuse/core'
import { onScopeDispose, type Ref } from 'vue'

import { OPEN_DIALOG } from './dialogArbitration'
import { isFocusFree } from './isFocusFree'

/**
 * Controls that may get the focus. Not text fields, which open the keyboard on phones, and not irreversible
 * actions (data-final), which a second Enter would trigger.
 */
const CONTROL =
  ':is(a[href], button, [type="checkbox"], [tabindex="0"]):not(:disabled, [data-final])'

/** The selected one of several choices. */
const CURRENT = '[aria-current]:not([aria-current="false"])'

const isOff = (element: Element): boolean => element.matches(':disabled, [inert] *')

function findControl(place: Element): HTMLElement | undefined {
  const controls = [...place.querySelectorAll<HTMLElement>(CONTROL)]
  if (place instanceof HTMLElement && place.matches(CONTROL)) controls.unshift(place)
  const visible = controls.filter((control) => control.getClientRects().length > 0)
  return visible.find((control) => control.matches(CURRENT)) ?? visible[0]
}

/** Finds a control at the index, then after it, then before it. */
function findControlNear(parent: Element, index: number): HTMLElement | undefined {
  const places = [...parent.children]
  const inOrder = [...places.slice(index), ...places.slice(0, index).toReversed()]
  return inOrder.map(findControl).find(Boolean)
}

/** The ancestors of an element up to `area`, innermost first, each with the child's index in it. */
function trace(element: Element, area: Element): [parent: Element, index: number][] {
  const { parentElement: parent } = element
  if (!parent || element === area) return []
  return [[parent, [...parent.children].indexOf(element)], ...trace(parent, area)]
}

/** Focuses a control and scrolls only if it isn't visible. */
function focusInSight(control: HTMLElement): void {
  control.focus({ preventScroll: true })
  control.scrollIntoView({ block: 'nearest', inline: 'nearest' })
}

/**
 * Restores the focus, which browsers drop when its element is removed or disabled. It moves to the control
 * now in that place, or returns to the element when it is enabled again.
 */
export function useKeptFocus(area: Readonly<Ref<HTMLElement | null>>): void {
  let trail: ReturnType<typeof trace> = []
  /** The path from the last focused element to the dialog around it; empty outside of dialogs. */
  let layerTrail: ReturnType<typeof trace> = []
  let lost: HTMLElement | undefined

  function focusNearest(): void {
    const layer = layerTrail.at(-1)?.[0]
    const isOpen = layer instanceof HTMLElement && layer.isConnected && layer.matches(OPEN_DIALOG)
    const controls = (isOpen ? layerTrail : trail).map(
      ([parent, index]) => parent.isConnected && findControlNear(parent, index),
    )
    const nearest = controls.find(Boolean)
    if (nearest) return focusInSight(nearest)
    const rest = isOpen ? layer : area.value
    rest?.focus({ preventScroll: true })
  }

  function recover(): void {
    if (!lost || !isFocusFree()) return changes.disconnect()
    if (lost.isConnected && isOff(lost)) return // wait until the element is enabled again
    changes.disconnect()
    if (lost.isConnected) lost.focus({ preventScroll: true })
    else focusNearest()
  }
  // Wait a moment, since a closing dialog returns the focus by itself.
  const recoverSoon = () => setTimeout(recover)
  const changes = new MutationObserver(recoverSoon)
  onScopeDispose(() => changes.disconnect())

  useEventListener(document, 'focusout', ({ target, relatedTarget }) => {
    if (!(target instanceof HTMLElement)) return
    const layer = target.closest(OPEN_DIALOG) // the focus must stay inside, or the dialog would close
    layerTrail = layer ? trace(target, layer) : []
    if (area.value?.contains(target)) trail = trace(target, area.value)
    if (relatedTarget) return
    const wasOff = isOff(target) // read now, as it may be enabled again before the timeout
    setTimeout(() => {
      if (target.isConnected && !wasOff) return // the user has left the element
      if (!isFocusFree()) return
      lost = target
      changes.observe(document.body, {
        subtree: true,
        childList: true,
        attributeFilter: ['disabled', 'inert'],
      })
      recover()
    })
  })
}
