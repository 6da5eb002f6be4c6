import { useEventListener } from '@vueuse/core'
import { onScopeDispose, type Ref } from 'vue'

/**
 * Text fields are left out: on a phone the keyboard would open. So is what can't be taken back: one
 * Enter too many must not do it.
 */
const CONTROL = ':is(a[href], button, [tabindex="0"]):not(:disabled, [data-final])'

/** Of several choices: the one that is made. */
const CURRENT = '[aria-current]:not([aria-current="false"])'

/** What is open over the page: focus that leaves it would close it. */
const LAYER = ':is([role="dialog"], [role="alertdialog"]):not([data-state="closed"])'

const isOff = (element: Element): boolean => element.matches(':disabled, [inert] *')
const isFocusFree = (): boolean => document.activeElement === document.body

function findControl(place: Element): HTMLElement | undefined {
  const controls = [...place.querySelectorAll<HTMLElement>(CONTROL)]
  if (place instanceof HTMLElement && place.matches(CONTROL)) controls.unshift(place)
  const visible = controls.filter((control) => control.getClientRects().length > 0)
  return visible.find((control) => control.matches(CURRENT)) ?? visible[0]
}

/** What stands at a place now, then what follows, then what comes before it. */
function findControlNear(parent: Element, index: number): HTMLElement | undefined {
  const places = [...parent.children]
  const inOrder = [...places.slice(index), ...places.slice(0, index).toReversed()]
  return inOrder.map(findControl).find(Boolean)
}

/** The elements around one, from the inside out, each with the place where it stands there. */
function trace(element: Element, area: Element): [parent: Element, index: number][] {
  const { parentElement: parent } = element
  if (!parent || element === area) return []
  return [[parent, [...parent.children].indexOf(element)], ...trace(parent, area)]
}

/** A page that is read doesn't jump: only what is out of sight is scrolled to. */
function focusInSight(control: HTMLElement): void {
  control.focus({ preventScroll: true })
  control.scrollIntoView({ block: 'nearest', inline: 'nearest' })
}

/**
 * Browsers drop the focus when its element goes or is switched off, as often by its own action. It
 * moves on to what stands there now, or comes back.
 */
export function useKeptFocus(area: Readonly<Ref<HTMLElement | null>>): void {
  let trail: ReturnType<typeof trace> = []
  /** The way out of what was open when the focus was last there. */
  let layerTrail: ReturnType<typeof trace> = []
  let lost: HTMLElement | undefined

  function focusNearest(): void {
    const layer = layerTrail.at(-1)?.[0]
    const isOpen = layer instanceof HTMLElement && layer.isConnected && layer.matches(LAYER)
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
    if (lost.isConnected && isOff(lost)) return // for as long as its work lasts
    changes.disconnect()
    if (lost.isConnected) lost.focus({ preventScroll: true })
    else focusNearest()
  }
  // A dialog that closes gives the focus back by itself, a moment later.
  const recoverSoon = () => setTimeout(recover)
  const changes = new MutationObserver(recoverSoon)
  onScopeDispose(() => changes.disconnect())

  useEventListener(document, 'focusout', ({ target, relatedTarget }) => {
    if (!(target instanceof HTMLElement)) return
    const layer = target.closest(LAYER)
    layerTrail = layer ? trace(target, layer) : []
    if (area.value?.contains(target)) trail = trace(target, area.value)
    if (relatedTarget) return
    const wasOff = isOff(target) // it may be on again in a moment
    setTimeout(() => {
      if (target.isConnected && !wasOff) return // people have left it themselves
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
