/*
 * Checks that the built application runs in browsers that lack newer functions. The first test
 * scans each built script for such functions; the second deletes them from a real browser and lets
 * a client train there, online and offline. For this it serves a changed copy of the build, so the
 * build folder itself stays as it was.
 */
import { cp, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import { buildFolder } from '../tools/buildFolder.mjs'
import { expect, test } from './support/journey'
import { listNewerFunctions } from './support/newerFunctions'
import { Session } from './support/session'
import { signIn } from './support/signIn'
import { beginToday, BENCH, CLIENT, exercise, press, readResults } from './support/workout'

test.use({ serviceWorkers: 'allow' })
test.skip(({ isMobile }) => !isMobile, 'it is the same on larger screens')

const WORKER = /worker|sw\.js$/i
/** Functions for which the first script has polyfills. */
const SUPPLIED = ['AbortSignal.any', 'Promise.withResolvers']

test('no script needs a newer browser than the oldest ones', async () => {
  const names = (await readdir(buildFolder, { recursive: true })).filter((name) =>
    name.endsWith('.js'),
  )
  const needs = await Promise.all(
    names.map(async (name) => {
      // Polyfills are loaded in the page only. A worker has its own global scope, so there even
      // the supplied functions count as missing.
      const isInPage = name.startsWith('assets') && !WORKER.test(name)
      const newer = listNewerFunctions(await readFile(join(buildFolder, name), 'utf8'))
      return newer
        .filter((need) => !isInPage || !SUPPLIED.includes(need))
        .map((need) => [name, need])
    }),
  )
  // Without this, an empty or wrong folder would yield no needs and the test would pass.
  expect(names.length).toBeGreaterThan(100)
  expect(needs.flat()).toEqual([])
})

function removeNewerFunctions(): void {
  Reflect.deleteProperty(globalThis, 'URLPattern')
  Reflect.deleteProperty(AbortSignal, 'any')
  Reflect.deleteProperty(Promise, 'withResolvers')
  Reflect.deleteProperty(URL, 'canParse')
  Reflect.deleteProperty(Response, 'json')
  // A worker has no Element, and naming it there unguarded would throw before the rest of the
  // script runs.
  if ('Element' in globalThis) Reflect.deleteProperty(Element.prototype, 'checkVisibility')
}

test('a client trains in an old browser, also without a network', async ({
  page,
  context,
  request,
}) => {
  const folder = await mkdtemp(join(tmpdir(), 'palvano-release-'))
  await cp(buildFolder, folder, { recursive: true })
  const worker = await readFile(join(buildFolder, 'sw.js'), 'utf8')
  // Init scripts do not reach a service worker, so the function's source text is put in front of
  // the worker's code and called at once. It must therefore use nothing from this module's scope.
  await writeFile(join(folder, 'sw.js'), `(${removeNewerFunctions})();${worker}`)
  await request.post('/_control/release', { data: { folder } })
  await context.addInitScript(removeNewerFunctions)
  const client = await Session.start(request, CLIENT)

  await signIn(page, CLIENT)
  await expect(page.getByText('Приложение готово работать offline')).toBeVisible({
    timeout: 30_000,
  })
  const countKept = () =>
    page.evaluate(async () => (await (await caches.open('palvano-releases')).keys()).length)
  // Takes the text after "const RELEASE=" up to the first "}" that a ";" follows. If nothing
  // matches, JSON.parse gets an empty string and throws, which fails the test.
  const { files } = JSON.parse(/(?<=^const RELEASE=).*?}(?=;)/.exec(worker)?.[0] ?? '')
  expect(await countKept()).toBeGreaterThan(files.length)

  await context.setOffline(true)
  await page.goto('/c/nutrition')
  await expect(page.getByRole('heading', { name: 'Дневник питания' })).toBeVisible()
  await page.goto('/c')
  await beginToday(page)
  await press(page, BENCH, 'Выполнено')
  await expect(exercise(page, BENCH)).toContainText('В очереди')
  await context.setOffline(false)
  // The result was queued offline, so it reaches the server only some time after the network
  // returns; hence the polling.
  await expect.poll(() => readResults(page, client), { timeout: 40_000 }).toHaveLength(1)
  await rm(folder, { recursive: true })
})
