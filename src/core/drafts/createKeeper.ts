import { effectScope, onScopeDispose, type EffectScope } from 'vue'

import { registerIdentityBoundStore } from '../identityChange'

interface Kept<Thing> {
  scope: EffectScope
  thing: Thing
  users: number
}

/**
 * Keeps what would be lost with its component, such as files that only the page has, until somebody
 * comes back for it. It goes with the person whose it is.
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

  /** What is kept under the id; a new one if there is none. */
  return function use(id: string, create: () => Thing): Thing {
    for (const [formerId, former] of all) if (!isNeeded(former)) forget(formerId) // it has ended meanwhile
    const kept = all.get(id) ?? begin(id, create)
    kept.users += 1
    onScopeDispose(() => {
      kept.users -= 1
      if (all.get(id) === kept && !isNeeded(kept)) forget(id)
    })
    return kept.thing
  }
}
