import { tabValues } from './webStorage'

/** Marks that last as long as the tab. */
export const readSessionMark = (key: string): boolean => tabValues.read(key) === '1'

/** Tells whether the tab will remember it. */
export function writeSessionMark(key: string, isSet: boolean): boolean {
  if (isSet) return tabValues.write(key, '1')
  tabValues.remove(key)
  return true
}
