/*
 * Gathers the parts of the select for import from one place. Only the value is wrapped here, which
 * gives reka-ui's component a `data-slot` name and class merging.
 */
import { SelectValue as Value, type SelectValueProps } from 'reka-ui'

import { styled } from '../styled'

export { SelectRoot as Select } from 'reka-ui'
export { default as SelectContent } from './SelectContent.vue'
export { default as SelectItem } from './SelectItem.vue'
export { default as SelectTrigger } from './SelectTrigger.vue'
export { SelectScrollDownButton, SelectScrollUpButton } from './scrollButtons'
export const SelectValue = styled<SelectValueProps>(Value, 'select-value')
