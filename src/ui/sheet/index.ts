export { DialogRoot as Sheet } from 'reka-ui'
export { default as SheetContent } from './SheetContent.vue'
export * from './parts'
