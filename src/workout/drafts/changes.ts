/** Dispatched in this tab only; other tabs get the browser's `storage` event. */
export const DRAFT_CHANGED_EVENT = 'workout-draft-changed'

export const tellChange = (): void => void window.dispatchEvent(new Event(DRAFT_CHANGED_EVENT))
