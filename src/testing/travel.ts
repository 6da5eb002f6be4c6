import { onTestFinished } from 'vitest'
import { cdp } from 'vitest/browser'

const setTimeZone = (timezoneId: string): Promise<unknown> =>
  cdp().send('Emulation.setTimezoneOverride', { timezoneId })

/** The device shows the clock of another place from now on, until the test is over. */
export async function travelTo(timeZone: string): Promise<void> {
  onTestFinished(async () => void (await setTimeZone('')))
  await setTimeZone(timeZone)
}
