/*
 * Runs axe-core inside the page once its finite animations have ended, and returns a line of text
 * for each element at fault.
 */
import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'

import type { Page } from '@playwright/test'

const AXE = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

interface Violation {
  id: string
  nodes: { html: string; failureSummary: string }[]
}

/** The page's violations of accessibility rules. */
export async function listViolations(page: Page): Promise<string[]> {
  // The script goes over as a string, so the library's source can be pasted into it; a second call
  // on the same page finds `window.axe` and skips that.
  const violations = await page.evaluate<Violation[]>(`(async () => {
    if (!window.axe) { ${AXE} }
    // Waits for transitions, since colours in between may lack contrast.
    const fades = document.getAnimations().filter(
      ({ effect }) => effect.getComputedTiming().endTime < Infinity,
    )
    await Promise.allSettled(fades.map(({ finished }) => finished))
    await new Promise(requestAnimationFrame)
    const { violations } = await axe.run(
      // Avatars have fixed colours, and the name is beside them.
      { exclude: ['[data-slot=avatar]'] },
      // Open menus are rendered outside of all landmarks.
      { rules: { region: { enabled: !document.querySelector('[role=menu], [role=listbox]') } } },
    )
    return violations
  })()`)
  // A rule broken by three elements gives three strings, and an empty list means no violations.
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ html, failureSummary }) => `${id}: ${html}\n${failureSummary}`),
  )
}
