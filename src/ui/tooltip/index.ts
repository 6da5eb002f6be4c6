/*
 * Gathers the parts of the tooltip; only the trigger is wrapped, to give it a `data-slot` name.
 */
import { TooltipTrigger as Trigger, type TooltipTriggerProps } from 'reka-ui'

import { styled } from '../styled'

export { TooltipRoot as Tooltip } from 'reka-ui'
export { default as TooltipContent } from './TooltipContent.vue'
export { default as TooltipProvider } from './TooltipProvider.vue'
export const TooltipTrigger = styled<TooltipTriggerProps>(Trigger, 'tooltip-trigger')
