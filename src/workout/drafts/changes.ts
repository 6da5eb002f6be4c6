/** Told to this tab; the others notice what changes on the device. */
export const DRAFT_CHANGED_EVENT = 'workout-draft-changed'

export const tellChange = (): void => void window.dispatchEvent(new Event(DRAFT_CHANGED_EVENT))
