import { useEventListener } from '@vueuse/core'
import {
  onScopeDispose,
  readonly,
  ref,
  shallowReactive,
  toValue,
  watch,
  type MaybeRefOrGetter,
} from 'vue'

import { guardAtSignOut } from '../inputAtRisk'
import { isSame } from '../isSame'

/** This much typing is lost at most with a tab that ends without a word. */
const WRITE_DELAY = 500
/** Tabs learn of each other's writes a moment later: one may undo what it has not heard of yet. */
const UNHEARD_OF = WRITE_DELAY + 1000

/** How the parts of one kind of draft lie on the device. */
export interface DraftStore<Part> {
  read: (key: string) => Iterable<[name: string, part: Part]>
  /**
   * Puts the changed parts among those that others have written; undefined for one that is gone.
   * False when the device has no room.
   */
  write: (key: string, changes: ReadonlyMap<string, Part | undefined>) => boolean
  /** For parts of several fields: what becomes of one that two tabs have changed at once. */
  merge?: (mine: Part, theirs: Part, before: Part | undefined) => Part
}

/**
 * What somebody has entered and not sent yet, by name: here as it is now, and on the device, where it
 * outlives the page. Tabs share it: each writes only what was changed in it, and follows the others.
 * Nothing is kept as long as there is no key.
 */
export function useDraftParts<Part>(
  key: MaybeRefOrGetter<string | null>,
  { read, write, merge = (mine) => mine }: DraftStore<Part>,
  onChangedElsewhere: (name: string) => void = () => undefined,
) {
  const parts = shallowReactive(new Map<string, Part>())
  const isKept = ref(true)
  const changed = new Set<string>()
  const changedAt = new Map<string, number>()
  /** As the other tabs may still have it. */
  const before = new Map<string, Part | undefined>()
  let openKey: string | null | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  const readParts = (): Map<string, Part> => new Map(openKey ? read(openKey) : [])

  function stopTimer(): void {
    clearTimeout(timer)
    timer = undefined
  }

  /** False when the device has no room; the next change tries again. */
  function flush(): boolean {
    stopTimer()
    if (!openKey || changed.size === 0) return true
    isKept.value = write(openKey, new Map([...changed].map((name) => [name, parts.get(name)])))
    if (isKept.value) changed.clear()
    return isKept.value
  }

  const scheduleFlush = (): void => void (timer ??= setTimeout(flush, WRITE_DELAY))

  /** What is on the device stays there. */
  function forget(): void {
    stopTimer()
    changed.clear()
    changedAt.clear()
    before.clear()
    parts.clear()
  }

  function put(name: string, part: Part | undefined): void {
    if (part === undefined) parts.delete(name)
    else parts.set(name, part)
  }

  const isUnheardOf = (name: string): boolean =>
    changed.has(name) || Date.now() - (changedAt.get(name) ?? 0) < UNHEARD_OF

  function set(name: string, part: Part | undefined): void {
    if (!isUnheardOf(name)) before.set(name, parts.get(name))
    put(name, part)
    changed.add(name)
    changedAt.set(name, Date.now())
    scheduleFlush()
  }

  function settle(name: string, theirs: Part | undefined): Part | undefined {
    const mine = parts.get(name)
    if (!isUnheardOf(name)) return theirs
    return mine === undefined || theirs === undefined ? mine : merge(mine, theirs, before.get(name))
  }

  /** What was changed here as well stays: it is written a moment later, once more where need be. */
  function follow(): void {
    const stored = readParts()
    for (const name of new Set([...parts.keys(), ...stored.keys()])) {
      const settled = settle(name, stored.get(name))
      if (!isSame(settled, stored.get(name))) {
        changed.add(name)
        scheduleFlush()
      }
      if (isSame(settled, parts.get(name))) continue
      put(name, settled)
      onChangedElsewhere(name)
    }
  }

  watch(
    () => toValue(key),
    (key) => {
      flush()
      const former = new Map(parts)
      const isFirst = openKey === undefined
      forget()
      openKey = key
      for (const [name, part] of readParts()) parts.set(name, part)
      if (isFirst) return
      for (const name of new Set([...former.keys(), ...parts.keys()])) {
        if (!isSame(former.get(name), parts.get(name))) onChangedElsewhere(name)
      }
    },
    { immediate: true, flush: 'sync' },
  )
  useEventListener(window, 'storage', (event) => {
    if (event.key === null || event.key === openKey) follow()
  })
  useEventListener(window, ['blur', 'pagehide', 'beforeunload'], flush) // they may go on in another tab
  useEventListener(document, 'visibilitychange', flush)
  guardAtSignOut({ store: flush })
  onScopeDispose(flush)

  return {
    parts: parts as ReadonlyMap<string, Part>,
    /** Whether the device has it; false when it has no room. */
    isKept: readonly(isKept),
    set,
    flush,
    forget,
  }
}
