/** Local or session storage that never throws, even if it is blocked or full. */
export interface KeptValues {
  read: (key: string) => string | null
  /** False if the storage is blocked or full. */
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

/** Local storage. */
export const deviceValues = keepIn(() => localStorage)
/** Session storage. */
export const tabValues = keepIn(() => sessionStorage)
