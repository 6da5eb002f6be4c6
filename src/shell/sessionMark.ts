/** Marks that last as long as the tab. A closed storage counts as one without marks. */
export function readSessionMark(key: string): boolean {
  try {
    return sessionStorage.getItem(key) === '1'
  } catch {
    return false
  }
}

export function writeSessionMark(key: string, isSet: boolean): void {
  try {
    if (isSet) sessionStorage.setItem(key, '1')
    else sessionStorage.removeItem(key)
  } catch {
    // see above
  }
}
