import { useEventListener, useMediaQuery } from '@vueuse/core'
import { onScopeDispose, readonly, shallowRef, watch, type Ref } from 'vue'

import { MEAL_TYPE_OPTIONS, type MealType } from '@/domain/foodDiary'

import { scrollAtEdges } from './edgeScroll'
import { followLongPress, type Point } from './longPress'

/** A finger that lets go, or a mouse, may still click on what it held. */
const CLICK_SUPPRESSION_MS = 300

const CARD = '[data-entry-id]'
/** Everything on a card that is pressed for itself; the grip is there to drag by. */
const BUTTON = 'button:not([data-grip])'

interface EntryDragPayload {
  entryId: string
  sourceMealTypeId: MealType
}

interface EntryDragRules {
  isOff: () => boolean
  /** Entries may go while they are held: other devices write too. */
  isThere: (entryId: string) => boolean
  move: (entryId: string, mealTypeId: MealType) => void
}

const SECTION = '[data-meal-type]'

/** The meal whose section an element lies in. */
function mealTypeOf(element: Element | null): MealType | null {
  const section = element?.closest<HTMLElement>(SECTION)
  const meal = MEAL_TYPE_OPTIONS.find(({ id }) => String(id) === section?.dataset.mealType)
  return meal?.id ?? null
}

const findSection = ({ x, y }: Point): Element | null =>
  document.elementFromPoint(x, y)?.closest(SECTION) ?? null

const mealTypeAtPoint = (point: Point): MealType | null => mealTypeOf(findSection(point))

/** By the place: browsers take a finger for one that meant the next button. */
function findCardAt({ x, y }: Point): HTMLElement | null {
  const pressed = document.elementFromPoint(x, y)
  return pressed?.closest(BUTTON) ? null : (pressed?.closest<HTMLElement>(CARD) ?? null)
}

/**
 * Carries the entries in an area from meal to meal: by mouse as the browser drags, by touch after a
 * long press.
 */
export function useEntryDrag(
  area: Readonly<Ref<HTMLElement | null>>,
  { isOff, isThere, move }: EntryDragRules,
) {
  /** Here the browser drags by itself, which would take the finger away from a touch screen. */
  const isNative = useMediaQuery('(hover: hover) and (pointer: fine)')
  const dragged = shallowRef<EntryDragPayload | null>(null)
  const target = shallowRef<MealType | null>(null)

  let point: Point = { x: 0, y: 0 }
  let heldCard: HTMLElement | null = null
  let quietUntil = 0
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
    setTimeout(() => move(source.entryId, meal)) // a slow phone lets go first, and then lays out the day
  }

  useEventListener(area, 'pointerdown', (press) => {
    if (isNative.value || isOff() || !press.isPrimary || press.button !== 0) return
    const card = findCardAt(press)
    if (!card) return
    end()
    forgetPress = followLongPress(press, {
      lift: (from) => lift(card, from),
      move: carryTo,
      drop,
      cancel: end,
    })
  })

  // There before the touch begins: Safari asks nobody who comes later before it scrolls.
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
    if (target.value) event.preventDefault() // else nothing can be dropped here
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
