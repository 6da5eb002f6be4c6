export { default as ConfirmDialog } from './ConfirmDialog.vue'
export { type ConfirmOptions, useConfirmDialog } from './useConfirmDialog'
