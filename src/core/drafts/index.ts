export { createKeeper } from './createKeeper'
export { isAbandoned, listDraftKeys, toDraftPrefix } from './keys'
export { useDraftParts, type DraftStore } from './useDraftParts'
