interface OpenPrescription {
  /** Stores what was changed, and closes; tells whether nothing typed is left. */
  finish: () => Promise<boolean>
}

const open = new Set<OpenPrescription>()

/** Returns the function that takes it back. */
export function registerOpenPrescription(prescription: OpenPrescription): () => void {
  open.add(prescription)
  return () => void open.delete(prescription)
}

/**
 * For everybody who goes on to something else: what is being edited is stored first. False when that
 * was refused; it stays open then.
 */
export async function finishEditing(): Promise<boolean> {
  const results = await Promise.all([...open].map(({ finish }) => finish()))
  return results.every(Boolean)
}
