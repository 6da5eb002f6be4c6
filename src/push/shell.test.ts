/*
 * Runs the device functions against a fake service and a fake native shell, and the offer rests
 * against a faked clock. Storage is emptied before each test, because registrations, the mark for
 * a token still to be deleted and the dismissal times all live there.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { playNativePush } from '@/testing/fakeNativePush'
import { startFakeService } from '@/testing/fakeService'

import { leaveDevice, silenceLeftDevice, switchDeviceOn } from './device'
import { isOfferPutOff, putOfferOff } from './offerRests'
import { findPushRegistration } from './registration'

const [anna, boris] = ['authz-v2:anna', 'authz-v2:boris']

beforeEach(() => {
  localStorage.clear()
  vi.spyOn(console, 'warn').mockReturnValue()
})

test('a phone that was left without a connection loses its token once there is one', async () => {
  let registrations = 0
  await startFakeService(({ method }) =>
    method === 'POST' ? { registrationId: `r${++registrations}`, restTimerRevision: 0 } : [],
  )
  const deleteToken = vi.fn<() => Promise<void>>().mockRejectedValue(new Error('No connection'))
  playNativePush({ deleteToken })
  await switchDeviceOn(anna)
  await silenceLeftDevice() // no effect while somebody is registered
  expect(deleteToken).not.toHaveBeenCalled()

  await leaveDevice(anna)
  // The reset also clears the calls counted so far, so the count below covers just the three
  // attempts that follow.
  deleteToken.mockReset().mockResolvedValue() // as Android says also without a connection
  const service = fetch
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Failed to fetch')))
  await silenceLeftDevice()
  vi.stubGlobal('fetch', service)
  await silenceLeftDevice()
  await silenceLeftDevice()
  // The first attempt deletes the token, but the server can't be reached, so the mark stays. The
  // second deletes again, reaches the server and removes the mark. The third finds no mark and
  // stops before the plugin is called.
  expect(deleteToken).toHaveBeenCalledTimes(2)

  await switchDeviceOn(boris)
  // Anna's registration took r1, so r2 shows that Boris got a new one.
  expect(findPushRegistration(boris)).toMatchObject({ token: 'phone', registrationId: 'r2' })
})

test('an offer that was put off comes back, each in its own time', () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const listPutOff = () =>
    (['dialogDismissedAt', 'bannerDismissedAt'] as const).filter((key) => isOfferPutOff(anna, key))
  putOfferOff(anna, 'dialogDismissedAt')
  putOfferOff(anna, 'bannerDismissedAt')
  expect(listPutOff()).toHaveLength(2)
  // The banner's age is now exactly its 3 days, which is no longer less than its rest; the dialog
  // reaches its 14 days after 11 more.
  vi.advanceTimersByTime(3 * 24 * 3600_000)
  expect(listPutOff()).toEqual(['dialogDismissedAt'])
  vi.advanceTimersByTime(11 * 24 * 3600_000)
  expect(listPutOff()).toEqual([])
})
