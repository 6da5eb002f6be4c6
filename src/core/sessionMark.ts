/** Marks that last as long as the tab. A closed storage counts as one without marks. */
export function readSessionMark(key: string): boolean {
  try {
    return sessionStorage.getItem(key) === '1'
  } catch {
    return false
  }
}

/** Tells whether the tab will remember it. */
export function writeSessionMark(key: string, isSet: boolean): boolean {
  try {
    if (isSet) sessionStorage.setItem(key, '1')
    else sessionStorage.removeItem(key)
    return true
  } catch {
    return false
  }
}
