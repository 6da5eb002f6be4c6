export { AlertDialogRoot as AlertDialog } from 'reka-ui'
export { default as AlertDialogContent } from './AlertDialogContent.vue'
export {
  AlertDialogCancel,
  AlertDialogDescription,
  AlertDialogFooter,
  AlertDialogHeader,
  AlertDialogTitle,
} from './parts'
