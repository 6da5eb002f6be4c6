import type { Locator } from '@playwright/test'

/** What failed is also asked for again by itself, which takes the button away. */
export const pressUnlessGone = (button: Locator): Promise<void> =>
  button.click({ timeout: 3000 }).catch(() => undefined)
