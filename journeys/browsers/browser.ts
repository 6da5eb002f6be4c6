/*
 * Extends the shared journey test with a browser of the project's engine. The finder script is
 * built once per worker, while each test gets a new profile, a driver started in it, and a tab
 * that joins the driver, the script and the service's origin. Journeys ask for these fixtures by
 * name, either directly or through `testDay`, and mostly begin with `signIn`. Once a test's body
 * has ended, the driver's fixture cleans up and judges what the console has logged.
 */
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

import type { TestInfo } from '@playwright/test'

import { buildScript } from '../../tools/buildScript.mjs'
import { expect, test as base } from '../support/journey'
import { PASSWORD } from '../support/session'
import type { Driver } from './driver'
import { startFirefox } from './firefox'
import { Tab } from './tab'
import { startWebKit } from './webkit'

export { expect }

const starters = { firefox: startFirefox, webkit: startWebKit }

export interface Engine {
  engine: keyof typeof starters
}

interface Day {
  driver: Driver
  tab: Tab
}

/** Runs in the project's engine, with a new browser profile for each test. */
export const test = base.extend<Day, Engine & { finderScript: string }>({
  engine: ['webkit', { scope: 'worker', option: true }],
  finderScript: [
    async ({}, use) => use(await buildScript('journeys/browsers/inPage.ts', 'production')),
    { scope: 'worker' },
  ],
  driver: async ({ engine, viewport }, use, testInfo) => {
    const profile = await mkdtemp(join(tmpdir(), 'palvano-browser-'))
    const driver = await starters[engine](profile, viewport ?? { width: 1280, height: 800 })
    await use(driver)
    // The picture has to be taken before `close`, while the browser can still answer.
    if (testInfo.errors.length) {
      const path = testInfo.outputPath('page.png')
      await writeFile(path, await driver.screenshot())
      testInfo.attachments.push({ name: 'page', path, contentType: 'image/png' })
    }
    await driver.close()
    await rm(profile, { recursive: true, force: true })
    // Checked last, so that a logged error fails the test but leaves neither a browser nor a
    // profile behind.
    expect(driver.readErrors(), 'errors in the console').toEqual([])
  },
  tab: async ({ driver, finderScript, service }, use) =>
    use(new Tab(driver, finderScript, service.origin)),
})

/** How the service answers: with all it has, or only with what the API's contract promises. */
const ANSWERS = [
  ['full', false],
  ['sparse', true],
] as const

/** Plays a day twice, with full and with sparse answers. */
export function testDay(name: string, play: (context: Day, testInfo: TestInfo) => Promise<void>) {
  for (const [answers, sparse] of ANSWERS) {
    test(`${name}, with ${answers} answers`, async ({ tab, driver, request }, testInfo) => {
      // Set before the play opens its first page, so that the sign-in already gets such answers.
      await request.post('/_control/answers', { data: { sparse } })
      await play({ tab, driver }, testInfo)
    })
  }
}

export async function signIn(tab: Tab, email: string): Promise<void> {
  await tab.open('/')
  // This press opens the form. The last one, on a button of the same name, submits it.
  await tab.getByRole('button', { name: 'Войти' }).click()
  await tab.getByLabel('Email').fill(email)
  await tab.getByLabel('Пароль').fill(PASSWORD)
  await tab.getByRole('button', { name: 'Войти' }).click()
}
