/*
 * Offers the menu parts for import from one place; the trigger and the separator are simple enough
 * to be built here.
 */
import {
  DropdownMenuSeparator as Separator,
  DropdownMenuTrigger as Trigger,
  type DropdownMenuTriggerProps,
} from 'reka-ui'

import { styled } from '../styled'

export { DropdownMenuRoot as DropdownMenu } from 'reka-ui'
export { default as DropdownMenuContent } from './DropdownMenuContent.vue'
export { default as DropdownMenuItem } from './DropdownMenuItem.vue'
export { useDialogFromMenu } from './useDialogFromMenu'
export const DropdownMenuTrigger = styled<DropdownMenuTriggerProps>(
  Trigger,
  'dropdown-menu-trigger',
)
/**
 * The negative margin extends the line by 0.25rem past its container's content on both sides.
 */
export const DropdownMenuSeparator = styled(
  Separator,
  'dropdown-menu-separator',
  '-mx-1 my-1 h-px bg-border',
)
