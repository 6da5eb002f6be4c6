/*
 * Gathers the command parts for import from one place; the list is only styled listbox content, so
 * it is built here.
 */
import { ListboxContent } from 'reka-ui'

import { styled } from '../styled'

export { default as Command } from './Command.vue'
export { default as CommandDialog } from './CommandDialog.vue'
export { default as CommandEmpty } from './CommandEmpty.vue'
export { default as CommandGroup } from './CommandGroup.vue'
export { default as CommandInput } from './CommandInput.vue'
export { default as CommandItem } from './CommandItem.vue'
export { default as CommandSeparator } from './CommandSeparator.vue'
/**
 * Entries beyond 300 px scroll vertically; content that is too wide is cut off.
 */
export const CommandList = styled(
  ListboxContent,
  'command-list',
  'max-h-[300px] scroll-py-1 overflow-x-hidden overflow-y-auto',
)
