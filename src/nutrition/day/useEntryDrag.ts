import { useEventListener, useMediaQuery } from '@vueuse/core'
import { onScopeDispose, readonly, shallowRef, watch, type Ref } from 'vue'

import { MEAL_TYPE_OPTIONS, type MealType } from '@/domain/foodDiary'

import { scrollAtEdges } from './edgeScroll'
import { followLongPress, type Point } from './longPress'

/** After a drop, browsers may send a click to the dragged card; clicks within this time are ignored. */
const CLICK_SUPPRESSION_MS = 300

/** A touch this soon after the page has scrolled only stops it. */
const SCROLL_REST_MS = 100

const CARD = '[data-entry-id]'
/** A drag can't begin on a card's buttons, except on its grip. */
const BUTTON = 'button:not([data-grip])'

interface EntryDragPayload {
  entryId: string
  sourceMealTypeId: MealType
}

interface EntryDragRules {
  isOff: () => boolean
  /** False when the dragged entry was deleted meanwhile, for example on another device. */
  isThere: (entryId: string) => boolean
  move: (entryId: string, mealTypeId: MealType) => void
}

const SECTION = '[data-meal-type]'

function mealTypeOf(element: Element | null): MealType | null {
  const section = element?.closest<HTMLElement>(SECTION)
  const meal = MEAL_TYPE_OPTIONS.find(({ id }) => String(id) === section?.dataset.mealType)
  return meal?.id ?? null
}

const findSection = ({ x, y }: Point): Element | null =>
  document.elementFromPoint(x, y)?.closest(SECTION) ?? null

const mealTypeAtPoint = (point: Point): MealType | null => mealTypeOf(findSection(point))

/** Finds the card by coordinates, not by `event.target`: for touches, browsers choose a nearby button. */
function findCardAt({ x, y }: Point): HTMLElement | null {
  const pressed = document.elementFromPoint(x, y)
  return pressed?.closest(BUTTON) ? null : (pressed?.closest<HTMLElement>(CARD) ?? null)
}

/**
 * Moves entries between meals: by the browser's drag and drop with a mouse, after a long press by touch.
 */
export function useEntryDrag(
  area: Readonly<Ref<HTMLElement | null>>,
  { isOff, isThere, move }: EntryDragRules,
) {
  /** Whether the browser's own drag and drop is used. On touch screens it would end the pointer events. */
  const isNative = useMediaQuery('(hover: hover) and (pointer: fine)')
  const dragged = shallowRef<EntryDragPayload | null>(null)
  const target = shallowRef<MealType | null>(null)

  let point: Point = { x: 0, y: 0 }
  let heldCard: HTMLElement | null = null
  let quietUntil = 0
  let scrolledAt = -Infinity
  let forgetPress = (): void => undefined
  let stopScrolling = (): void => undefined

  function carryTo(next: Point): void {
    point = next
    target.value = mealTypeAtPoint(point)
  }

  function lift(card: HTMLElement, from: Point): void {
    const sourceMealTypeId = mealTypeOf(card)
    if (!sourceMealTypeId) return
    heldCard = card
    point = from
    dragged.value = { entryId: card.dataset.entryId ?? '', sourceMealTypeId }
    target.value = sourceMealTypeId
    stopScrolling = scrollAtEdges(
      card,
      () => point,
      findSection,
      () => carryTo(point),
    )
  }

  function end(): void {
    forgetPress()
    stopScrolling()
    if (dragged.value) quietUntil = performance.now() + CLICK_SUPPRESSION_MS
    dragged.value = null
    target.value = null
  }

  function drop(at: Point): void {
    const source = dragged.value
    const meal = mealTypeAtPoint(at)
    end()
    if (!source || !meal || meal === source.sourceMealTypeId) return
    setTimeout(() => move(source.entryId, meal)) // after the release: rendering the day is slow
  }

  useEventListener(area, 'pointerdown', (press) => {
    if (isNative.value || isOff() || !press.isPrimary || press.button !== 0) return
    const card = findCardAt(press)
    if (!card || performance.now() - scrolledAt < SCROLL_REST_MS) return
    end()
    forgetPress = followLongPress(press, {
      lift: (from) => lift(card, from),
      move: carryTo,
      drop,
      cancel: end,
    })
  })

  const noteScroll = () => (scrolledAt = performance.now())
  useEventListener(window, 'scroll', noteScroll, { capture: true, passive: true })

  // Safari ignores `preventDefault` of `touchmove` listeners added after the touch has begun.
  useEventListener(
    area,
    'touchmove',
    (event) => {
      if (dragged.value) event.preventDefault()
    },
    { passive: false },
  )

  useEventListener(area, 'dragstart', (event) => {
    const card = findCardAt(event)
    if (!card || !event.dataTransfer || !isNative.value || isOff()) return event.preventDefault()
    event.dataTransfer.effectAllowed = 'move'
    event.dataTransfer.setData('text/plain', card.dataset.entryId ?? '')
    lift(card, event)
  })
  useEventListener(document, 'dragover', (event) => {
    if (!dragged.value) return
    carryTo(event)
    if (target.value) event.preventDefault() // allows dropping here
  })
  useEventListener(document, 'drop', (event) => {
    if (!dragged.value) return
    event.preventDefault()
    drop(event)
  })
  useEventListener(document, 'dragend', end)

  useEventListener(
    area,
    'click',
    (event) => {
      const isOfDrag = dragged.value !== null || performance.now() < quietUntil
      if (isOfDrag && event.target instanceof Node && heldCard?.contains(event.target)) {
        event.stopPropagation()
      }
    },
    { capture: true },
  )

  watch(
    () => dragged.value !== null && !isThere(dragged.value.entryId),
    (isGone) => isGone && end(),
  )
  onScopeDispose(end)

  return { isNative, dragged: readonly(dragged), target: readonly(target) }
}
