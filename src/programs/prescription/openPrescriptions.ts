import { ref } from 'vue'

interface OpenPrescription {
  /** Marks invalid values. False if there are any. */
  check: () => boolean
  /** Saves and closes. Resolves to false if the service refused the values. */
  finish: () => Promise<boolean>
  drop: () => void
}

const open = new Set<OpenPrescription>()
let openedCount = 0

/** Call this when something else than fields is opened on the shown day. */
export const noteOpening = (): void => void (openedCount += 1)

/** Returns a function that tells whether nothing was opened since. */
export function watchOpenings(): () => boolean {
  const before = openedCount
  return () => openedCount === before
}

/** Returns the function that unregisters it. */
export function registerOpenPrescription(prescription: OpenPrescription): () => void {
  open.add(prescription)
  noteOpening()
  return () => void open.delete(prescription)
}

/** Synchronous validation of all open fields, so that typing can continue at once. */
export const checkEditing = (): boolean => [...open].every(({ check }) => check())

/** Saves and closes the open fields. Resolves to false if the service refused them. */
export async function saveEditing(): Promise<boolean> {
  const results = await Promise.all([...open].map(({ finish }) => finish()))
  return results.every(Boolean)
}

/**
 * Call this before an action that leaves the open fields: saves them first. Resolves to false if the
 * service refused them, or if the trainer has opened something else meanwhile.
 */
export async function finishEditing(): Promise<boolean> {
  const isLatest = watchOpenings()
  return (await saveEditing()) && isLatest()
}

/** Like `finishEditing`, but ignores repeated presses while it is waiting. */
export function useFinishing() {
  const isFinishing = ref(false)

  async function finishOnce(): Promise<boolean> {
    if (isFinishing.value) return false
    isFinishing.value = true
    try {
      return await finishEditing()
    } finally {
      isFinishing.value = false
    }
  }

  return { isFinishing, finishOnce }
}

/** Drops typed values when their program is deleted. */
export const dropEditing = (): void => open.forEach(({ drop }) => drop())
