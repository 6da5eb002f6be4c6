import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'

import type { Page } from '@playwright/test'

const AXE = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')

interface Violation {
  id: string
  nodes: { html: string; failureSummary: string }[]
}

/** What the page as it is now puts in the way of people who see, hear or move differently. */
export async function listViolations(page: Page): Promise<string[]> {
  const violations = await page.evaluate<Violation[]>(`(async () => {
    if (!window.axe) { ${AXE} }
    // What is just fading has the colours of neither state.
    const fades = document.getAnimations().filter(
      ({ effect }) => effect.getComputedTiming().endTime < Infinity,
    )
    await Promise.allSettled(fades.map(({ finished }) => finished))
    await new Promise(requestAnimationFrame)
    const { violations } = await axe.run(
      // The colours of avatars are given: the name stands beside them.
      { exclude: ['[data-slot=avatar]'] },
      // A menu belongs to its button, wherever on the page it hangs.
      { rules: { region: { enabled: !document.querySelector('[role=menu], [role=listbox]') } } },
    )
    return violations
  })()`)
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(({ html, failureSummary }) => `${id}: ${html}\n${failureSummary}`),
  )
}
