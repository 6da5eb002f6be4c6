/** Asks for a pass over the writes that wait on this device; resolves to how many it handled. */
export async function requestOutboxSync(): Promise<number> {
  return 0 // every write still goes straight to the server
}
