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

/** Milliseconds of typing that are lost when a tab crashes. */
const WRITE_DELAY = 500
/** Milliseconds after a change in which another tab may not know it yet, and store an older value. */
const UNHEARD_OF = WRITE_DELAY + 1000

/** Reads and writes the parts of one kind of draft. */
export interface DraftStore<Part> {
  read: (key: string) => Iterable<[name: string, part: Part]>
  /** Stores only the changed parts; undefined removes one. Returns false when the storage is full. */
  write: (key: string, changes: ReadonlyMap<string, Part | undefined>) => boolean
  /** Merges a part that two tabs have changed at the same time. By default, the tab that merges wins. */
  merge?: (mine: Part, theirs: Part, before: Part | undefined) => Part
}

/**
 * The named parts of unsent input, stored on the device and shared by tabs: each tab writes only the parts
 * changed in it, and takes over changes of the others. Without a key nothing is stored.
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
  /** Values before this tab's recent changes, which other tabs may still have. */
  const before = new Map<string, Part | undefined>()
  let openKey: string | null | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  const readParts = (): Map<string, Part> => new Map(openKey ? read(openKey) : [])

  function stopTimer(): void {
    clearTimeout(timer)
    timer = undefined
  }

  /**
   * Stores the changes at once. Returns false when the storage is full; the next change then tries again.
   */
  function flush(): boolean {
    stopTimer()
    if (!openKey || changed.size === 0) return true
    isKept.value = write(openKey, new Map([...changed].map((name) => [name, parts.get(name)])))
    if (isKept.value) changed.clear()
    return isKept.value
  }

  const scheduleFlush = (): void => void (timer ??= setTimeout(flush, WRITE_DELAY))

  /** Empties the draft on this page only; the stored one stays. */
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

  /**
   * Takes over other tabs' changes. Parts changed here recently win, and are written again if necessary.
   */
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
  useEventListener(window, ['blur', 'pagehide', 'beforeunload'], flush) // people may continue in another tab
  useEventListener(document, 'visibilitychange', flush)
  guardAtSignOut({ store: flush })
  onScopeDispose(flush)

  return {
    parts: parts as ReadonlyMap<string, Part>,
    /** Whether all changes could be stored; false when the storage is full. */
    isKept: readonly(isKept),
    set,
    flush,
    forget,
  }
}
