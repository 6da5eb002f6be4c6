import { effectScope, onScopeDispose, type EffectScope } from 'vue'

import { registerIdentityBoundStore } from '../identityChange'

interface Kept<Thing> {
  scope: EffectScope
  thing: Thing
  users: number
}

/**
 * Keeps state beyond its component, such as files that can't be stored on the device, until the component
 * is opened again. Everything is dropped when the person signs out.
 */
export function createKeeper<Thing>(name: string, isWorthKeeping: (thing: Thing) => boolean) {
  const all = new Map<string, Kept<Thing>>()

  function begin(id: string, create: () => Thing): Kept<Thing> {
    const scope = effectScope(true)
    const thing = scope.run(create)
    if (thing === undefined) throw new Error(`The scope of ${name} has ended`)
    const kept = { scope, thing, users: 0 }
    all.set(id, kept)
    return kept
  }

  function forget(id: string): void {
    all.get(id)?.scope.stop()
    all.delete(id)
  }

  const isNeeded = ({ users, thing }: Kept<Thing>): boolean => users > 0 || isWorthKeeping(thing)

  registerIdentityBoundStore(name, () => [...all.keys()].forEach(forget))

  /** Returns the state kept under the id, or creates it. */
  return function use(id: string, create: () => Thing): Thing {
    for (const [formerId, former] of all) if (!isNeeded(former)) forget(formerId) // if its input was sent
    const kept = all.get(id) ?? begin(id, create)
    kept.users += 1
    onScopeDispose(() => {
      kept.users -= 1
      if (all.get(id) === kept && !isNeeded(kept)) forget(id)
    })
    return kept.thing
  }
}
