import { tabValues } from './webStorage'

/** Reads a flag that lasts until the tab is closed. */
export const readSessionMark = (key: string): boolean => tabValues.read(key) === '1'

/** False when the storage is blocked. */
export function writeSessionMark(key: string, isSet: boolean): boolean {
  if (isSet) return tabValues.write(key, '1')
  tabValues.remove(key)
  return true
}
