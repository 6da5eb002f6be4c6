export { DialogRoot as Dialog } from 'reka-ui'
export { default as DialogContent } from './DialogContent.vue'
export { default as DialogScrollContent } from './DialogScrollContent.vue'
export * from './parts'
