import { getAllOps, removeOp } from './outbox'
import { storage } from './queryPersistence'
import { forgetFiles } from './uploads/keptFiles'
import { deviceValues } from './webStorage'

/** Removes what this device keeps of somebody whose account is gone: all of it names its owner. */
export async function forgetPerson(identityId: string): Promise<void> {
  const isTheirs = (name: string): boolean => name.includes(identityId)
  deviceValues
    .listKeys()
    // What a page wrote down at its end names them only there.
    .filter((name) => isTheirs(name) || isTheirs(deviceValues.read(name) ?? ''))
    .forEach(deviceValues.remove)
  const [stored, writes] = await Promise.all([storage.keys(), getAllOps()])
  await Promise.all([
    ...stored.filter(isTheirs).map(storage.removeItem),
    ...writes.filter((op) => op.identityId === identityId).map(({ opId }) => removeOp(opId)),
    forgetFiles(({ place }) => isTheirs(place)),
  ])
}
