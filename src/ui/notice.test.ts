/*
 * Checks that dismissing a notice is stored in the browser and reaches each user of the same key,
 * but no other notice.
 */
import { beforeEach, expect, test } from 'vitest'

import { useDismissibleNotice } from './notice'

beforeEach(() => localStorage.clear())

test('a dismissed notice stays away everywhere in this browser, and takes no other along', () => {
  const banner = useDismissibleNotice('ios-app-store')
  const sameBanner = useDismissibleNotice('ios-app-store')
  const other = useDismissibleNotice('android-download-prompt')
  expect(banner.shown.value).toBe(true)
  // Merely asking for a notice must not write anything.
  expect(localStorage).toHaveLength(0)

  banner.dismiss()

  expect(localStorage.getItem('notice:ios-app-store')).toBe('true')
  // This one was created before the dismissal and follows through the shared reactive set.
  expect(sameBanner.shown.value).toBe(false)
  expect(useDismissibleNotice('ios-app-store').shown.value).toBe(false)
  expect(other.shown.value).toBe(true)
})
