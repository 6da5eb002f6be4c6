import { setTimeout } from 'node:timers/promises'

import { getByLabelSelector, getByRoleSelector, getByTextSelector } from 'ivya'

import type { Driver } from './driver'
import type { Finder } from './inPage'

/** Long enough for a busy machine. */
const PATIENCE_MS = 30_000
const PAUSE_MS = 100

/** Repeats the call until it returns something. Errors are ignored, since the page may be changing. */
export async function waitUntil<Answer>(
  what: string,
  ask: () => Promise<Answer | undefined>,
  patience = PATIENCE_MS,
): Promise<Answer> {
  const end = Date.now() + patience
  let cause: unknown
  while (Date.now() < end) {
    try {
      const answer = await ask()
      if (answer !== undefined) return answer
    } catch (error) {
      cause = error
    }
    await setTimeout(PAUSE_MS)
  }
  throw new Error(`Waited in vain until ${what}`, { cause })
}

/** An element, found by label or text, that may not exist yet. */
export class Place {
  constructor(
    protected readonly driver: Driver,
    private readonly finderScript: string,
    private readonly selector: string,
  ) {}

  getByRole(role: string, options?: Parameters<typeof getByRoleSelector>[1]): Place {
    return this.within(getByRoleSelector(role, options))
  }

  getByText(text: string | RegExp, options?: { exact?: boolean }): Place {
    return this.within(getByTextSelector(text, options))
  }

  getByLabel(text: string | RegExp, options?: { exact?: boolean }): Place {
    return this.within(getByLabelSelector(text, options))
  }

  having({ selector }: Place): Place {
    return this.within(`internal:has=${JSON.stringify(selector)}`)
  }

  async click(): Promise<void> {
    await waitUntil(`${this.selector} is pressed`, async () => {
      const { x, y } = await this.locate()
      await this.driver.click(x, y)
      // Asks the page whether the press hit its target. No answer means that the press has opened another page.
      const isConfirmed = await this.ask('confirm').catch(() => true)
      return isConfirmed !== false || undefined
    })
  }

  async fill(text: string): Promise<void> {
    await this.click()
    await this.driver.selectAll()
    await this.driver.type(text)
  }

  async waitFor({ patience }: { patience?: number } = {}): Promise<void> {
    const isThere = async () => (await this.ask('count')) || undefined
    await waitUntil(`${this.selector} shows`, isThere, patience)
  }

  async waitUntilGone({ patience }: { patience?: number } = {}): Promise<void> {
    const isGone = async () => (await this.ask('count')) === 0 || undefined
    await waitUntil(`${this.selector} is gone`, isGone, patience)
  }

  /** Waits until the element doesn't move. */
  private locate(): Promise<{ x: number; y: number }> {
    let last = ''
    return waitUntil(`${this.selector} can be pressed`, async () => {
      const place = await this.ask('locate')
      if (typeof place === 'string') throw new Error(place)
      const isStill = JSON.stringify(place) === last
      last = JSON.stringify(place)
      return isStill ? place : undefined
    })
  }

  private within(selector: string): Place {
    const inner = [this.selector, selector].filter(Boolean).join(' >> ')
    return new Place(this.driver, this.finderScript, inner)
  }

  /** Installs the finder script first, which each new page lacks. */
  private async ask<Question extends keyof Finder>(
    question: Question,
  ): Promise<ReturnType<Finder[Question]> | undefined> {
    const call = `finder.${question}(${JSON.stringify(this.selector)})`
    const answer = await this.driver.evaluate(`globalThis.finder ? ${call} : null`)
    if (answer === null) await this.driver.evaluate(this.finderScript)
    return (answer ?? undefined) as ReturnType<Finder[Question]> | undefined
  }
}
