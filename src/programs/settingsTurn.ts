import { inTurn } from '@/core/inTurn'

/** One write at a time: a request that contains unchanged values, too, could undo another one. */
export const inSettingsTurn = inTurn(<Result>(write: () => Promise<Result>) => write())
