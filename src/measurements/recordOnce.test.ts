/*
 * Plays through lost answers with a fake `send` and `read`, where `sets` stands for what the
 * service has stored, latest first. The count of `send` calls shows whether a repeated record was
 * sent or recognized as stored.
 */
import { expect, test, vi } from 'vitest'

import { recordOnce } from './recordOnce'

const date = '2027-01-01'
const waist = (value: number) => ({
  id: String(value),
  recordedDate: date,
  entries: [{ measurementPointId: 2, value }],
})

test('a girth whose answer was lost is recorded again only where something else came after it', async () => {
  let sets = [waist(80)]
  const send = vi.fn<() => Promise<void>>().mockRejectedValueOnce(new TypeError('Failed to fetch'))
  const read = vi
    .fn<() => Promise<typeof sets>>(() => Promise.resolve(sets))
    .mockRejectedValueOnce(new Error('The answer is unreadable'))
  const record = recordOnce(send, read)
  await expect(record(waist(80))).rejects.toThrow()
  // 80 is stored, but 82 came later, so 80 is no longer the day's latest value and must be sent
  // again.
  sets = [waist(82), waist(80)]
  await record(waist(80))
  expect(send).toHaveBeenCalledTimes(2)

  send.mockRejectedValueOnce(new TypeError('Failed to fetch'))
  // Now 80 is the latest, so reading it back settles the failed call without a fourth one.
  sets = [waist(80), waist(82)]
  await record(waist(80))
  expect(send).toHaveBeenCalledTimes(3)
})
