import { onTestFinished } from 'vitest'
import { cdp } from 'vitest/browser'

const setTimeZone = (timezoneId: string): Promise<unknown> =>
  cdp().send('Emulation.setTimezoneOverride', { timezoneId })

/** Changes the browser's time zone until the end of the test. */
export async function travelTo(timeZone: string): Promise<void> {
  onTestFinished(async () => void (await setTimeZone('')))
  await setTimeZone(timeZone)
}
