/*
 * Records a browser trace of the outbox measurement on a slowed processor and writes it to a file.
 */
import { chromium } from '@playwright/test'
import { writeFileSync } from 'node:fs'
import { measureOutbox } from './outbox'
import { startService } from '../../journeys/support/ownService'
import { signIn } from '../../journeys/support/signIn'
async function main() {
  const service = await startService()
  const browser = await chromium.launch({ executablePath: '/usr/bin/chromium' })
  try {
  const context = await browser.newContext({ locale: 'ru-RU', baseURL: service.origin })
  await signIn(await context.newPage(), 'client@palvano.test')
  // Registered after the sign-in page has opened, so it handles only later pages. Tracing starts
  // six seconds after a page opens.
  context.on('page', async (p) => { const s = await context.newCDPSession(p); await s.send('Emulation.setCPUThrottlingRate', { rate: 4 });
    setTimeout(() => browser.startTracing(p, { categories: ['devtools.timeline', 'disabled-by-default-devtools.timeline', 'v8.execute', 'disabled-by-default-v8.cpu_profiler'] }), 6000) })
  console.log(await measureOutbox(context, service.origin, 'client@palvano.test'))
  // The folder must exist already, as writeFileSync doesn't create it.
  writeFileSync('/tmp/team/outbox/trace.json', await browser.stopTracing())
  } finally { await browser.close(); await service.stop() }
}
main()
