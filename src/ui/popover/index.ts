/*
 * Gathers the popover's parts for import from one place, with a styled trigger.
 */
import { PopoverTrigger as Trigger } from 'reka-ui'

import { styled } from '../styled'

export { PopoverRoot as Popover } from 'reka-ui'
export { default as PopoverContent } from './PopoverContent.vue'
export const PopoverTrigger = styled(Trigger, 'popover-trigger')
