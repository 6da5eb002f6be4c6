import { getAllOps, removeOp } from './outbox'
import { storage } from './queryPersistence'
import { forgetFiles } from './uploads/keptFiles'
import { deviceValues } from './webStorage'

/**
 * Removes a deleted account's data from this device: all keys or values that contain the identity's id,
 * except the one under `keptKey`.
 */
export async function forgetPerson(identityId: string, keptKey: string): Promise<void> {
  const isTheirs = (name: string): boolean => name.includes(identityId)
  deviceValues
    .listKeys()
    .filter((name) => name !== keptKey)
    // Writes saved at the end of a page contain the id in their value only.
    .filter((name) => isTheirs(name) || isTheirs(deviceValues.read(name) ?? ''))
    .forEach(deviceValues.remove)
  const [stored, writes] = await Promise.all([storage.keys(), getAllOps()])
  await Promise.all([
    ...stored.filter(isTheirs).map(storage.removeItem),
    ...writes.filter((op) => op.identityId === identityId).map(({ opId }) => removeOp(opId)),
    forgetFiles(({ place }) => isTheirs(place)),
  ])
}
