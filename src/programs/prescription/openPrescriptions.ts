import { ref } from 'vue'

interface OpenPrescription {
  /** Shows what can't be sent, if there is anything. */
  check: () => boolean
  /** Stores what was changed, and closes; tells whether nothing typed is left. */
  finish: () => Promise<boolean>
  drop: () => void
}

const open = new Set<OpenPrescription>()
let openedCount = 0

/** Returns the function that takes it back. */
export function registerOpenPrescription(prescription: OpenPrescription): () => void {
  open.add(prescription)
  openedCount += 1
  return () => void open.delete(prescription)
}

/** Whether all that was typed can be sent. Tells at once: nobody waits for the service to go on typing. */
export const checkEditing = (): boolean => [...open].every(({ check }) => check())

/**
 * For everybody who goes on to something else: what is being edited is stored first. False when that
 * was refused, and when the trainer has opened something else meanwhile; that stays open then.
 */
export async function finishEditing(): Promise<boolean> {
  const before = openedCount
  const results = await Promise.all([...open].map(({ finish }) => finish()))
  return results.every(Boolean) && openedCount === before
}

/** For a step that must not be taken twice because it had to wait. */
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

/** What was typed goes with the program that it belongs to. */
export const dropEditing = (): void => open.forEach(({ drop }) => drop())
