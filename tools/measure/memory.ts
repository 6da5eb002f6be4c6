/*
 * Opens and closes the same dialogs and menus many times and reports how much heap and how many
 * DOM nodes remain afterwards. A first visit to the pages and one round of popups come before the
 * first weighing, so that what loads on first use is in both weighings and cancels out. Both
 * weighings use the same page and CDP session. Growth beyond a limit marks the process as failed,
 * but the figures are still returned.
 */
import type { BrowserContext, CDPSession, Page } from '@playwright/test'

import type { Measurement } from './outbox'
import { leavePopup, openPage, trainerPlaces } from './places'

const ROUNDS = 60

interface HeapSnapshot {
  snapshot: { meta: { node_fields: string[]; node_types: (string | string[])[] } }
  nodes: number[]
}

/** The largest permitted growth after opening and closing hundreds of dialogs and menus. */
const LIMITS = { megabytes: 3, nodes: 1000 }

/** The size of all objects, without compiled code: the browser keeps adding that while a page is used. */
async function weighObjects(session: CDPSession): Promise<number> {
  const chunks: string[] = []
  // The snapshot is one JSON text that arrives in pieces as events, so the listener must be
  // attached before the command is sent, and the text can be parsed only once the command has
  // resolved.
  const collect = ({ chunk }: { chunk: string }) => void chunks.push(chunk)
  session.on('HeapProfiler.addHeapSnapshotChunk', collect)
  await session.send('HeapProfiler.takeHeapSnapshot')
  session.off('HeapProfiler.addHeapSnapshotChunk', collect)
  const { snapshot, nodes }: HeapSnapshot = JSON.parse(chunks.join(''))
  const { node_fields: fields, node_types: types } = snapshot.meta
  const [typeAt, sizeAt] = [fields.indexOf('type'), fields.indexOf('self_size')]
  // A node stores its type as a position in this list of names, so the position of 'code' is the
  // number to compare with.
  const code = types[typeAt]?.indexOf('code')
  let bytes = 0
  // `nodes` is one flat array with `fields.length` numbers for each node. With 7 fields, the third
  // node starts at index 14 and its size is at 14 + sizeAt.
  for (let node = 0; node < nodes.length; node += fields.length) {
    if (nodes[node + typeAt] !== code) bytes += nodes[node + sizeAt] ?? 0
  }
  return bytes
}

/** Measures on the same small page each time, so that only what closed dialogs left behind differs. */
async function weigh(page: Page, session: CDPSession): Promise<typeof LIMITS> {
  await openPage(page, '/settings')
  await page.waitForTimeout(1000)
  // Without this, nodes and objects that merely wait for collection would count as kept.
  await session.send('HeapProfiler.collectGarbage')
  const { nodes } = await session.send('Memory.getDOMCounters')
  return { megabytes: (await weighObjects(session)) / 1024 / 1024, nodes }
}

const popups = trainerPlaces.filter(({ on }) => on)

async function openPopups(page: Page): Promise<void> {
  for (const { on, press, shows } of popups) {
    // The filter above has already dropped places without `on`; the check only narrows the type.
    if (on) await openPage(page, on)
    await page.locator(press).filter({ visible: true }).first().click()
    await page.locator(shows).first().waitFor()
    await leavePopup(page)
  }
}

/** The context must be signed in as a trainer. */
export async function measureMemoryOfPopups(
  context: BrowserContext,
  origin: string,
): Promise<Measurement[]> {
  const page = await context.newPage()
  await page.setViewportSize({ width: 1280, height: 800 })
  await page.goto(origin)
  const session = await context.newCDPSession(page)
  // Walks through the pages by their links first; places with `on` are left to `openPopups`.
  for (const { on, press, shows } of trainerPlaces) {
    if (on) continue
    await page.locator(press).filter({ visible: true }).first().click()
    await page.locator(shows).first().waitFor()
  }
  await openPopups(page)
  const before = await weigh(page, session)
  for (let round = 0; round < ROUNDS; round += 1) await openPopups(page)
  const after = await weigh(page, session)
  const kept = { megabytes: after.megabytes - before.megabytes, nodes: after.nodes - before.nodes }
  // Either limit alone is enough to fail. Setting the exit code instead of exiting lets the caller
  // still receive the figures.
  if (kept.megabytes > LIMITS.megabytes || kept.nodes > LIMITS.nodes) {
    console.error('Dialogs and menus that were closed are kept in memory.')
    process.exitCode = 1
  }
  // With 60 rounds of seven popups, this says 420.
  const opened = `${ROUNDS * popups.length} dialogs and menus`
  return [
    { name: `kept of ${opened}, MB`, value: kept.megabytes },
    { name: `kept of ${opened}, nodes`, value: kept.nodes },
  ]
}
