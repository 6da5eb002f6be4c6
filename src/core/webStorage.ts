/** Texts that a browser keeps. A closed or full storage remembers nothing, and breaks nothing. */
export interface KeptValues {
  read: (key: string) => string | null
  /** Tells whether it will be remembered. */
  write: (key: string, value: string) => boolean
  remove: (key: string) => void
  listKeys: () => string[]
}

function keepIn(open: () => Storage): KeptValues {
  function attempt<Result>(use: (storage: Storage) => Result, otherwise: Result): Result {
    try {
      return use(open())
    } catch {
      return otherwise
    }
  }
  return {
    read: (key) => attempt((storage) => storage.getItem(key), null),
    write: (key, value) =>
      attempt((storage) => {
        storage.setItem(key, value)
        return true
      }, false),
    remove: (key) => attempt((storage) => storage.removeItem(key), undefined),
    listKeys: () => attempt((storage) => Object.keys(storage), []),
  }
}

/** For all tabs of this browser. */
export const deviceValues = keepIn(() => localStorage)
/** As long as the tab. */
export const tabValues = keepIn(() => sessionStorage)
