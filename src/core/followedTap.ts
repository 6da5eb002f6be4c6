import { deviceValues } from './webStorage'

const KEY = 'palvano.native.followedTap'

/**
 * Whether the tapped notification was followed before. Android reports the last tap again when the system has
 * ended the application in the background.
 */
export const wasTapFollowed = (id: string): boolean => deviceValues.read(KEY) === id

export const noteFollowedTap = (id: string): void => void deviceValues.write(KEY, id)

export const identifyRestTap = (rest: { timerId?: unknown; revision?: unknown }): string =>
  `rest:${String(rest.timerId)}:${Number(rest.revision) || 0}`
