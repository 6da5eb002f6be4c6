import { update } from 'idb-keyval'

import { openStore } from './keyValues'
import { repeatAfterReturn } from './visit'

/** Reads and writes in one transaction, also between tabs. */
export const updateValue = <Value>(
  key: string,
  change: (value: Value | undefined) => Value,
): Promise<void> =>
  repeatAfterReturn((hold) =>
    update<Value>(key, change, (mode, use) =>
      openStore(mode, (store) => {
        hold(store.transaction)
        return use(store)
      }),
    ),
  )
