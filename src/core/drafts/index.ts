export { createKeeper } from './createKeeper'
export { deviceParts, sweepParts, type DraftPart } from './deviceParts'
export { isAbandoned, listDraftKeys, toDraftPrefix } from './keys'
export { useDraftParts, type DraftStore } from './useDraftParts'
