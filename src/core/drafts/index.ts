export { isAbandoned, listDraftKeys, toDraftPrefix } from './keys'
export { useDraftParts, type DraftStore } from './useDraftParts'
