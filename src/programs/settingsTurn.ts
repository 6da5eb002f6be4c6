import { inTurn } from '@/core/inTurn'

/** One write at a time: a request with all settings of a plan could undo what another one changes. */
export const inSettingsTurn = inTurn((write: () => Promise<void>) => write())
