/*
 * Builds both scroll buttons of a select with one factory. `styled` adds classes and a slot name
 * to the reka-ui primitive, and a chevron fills the button when the caller passes no default slot.
 */
import { ChevronDown, ChevronUp } from '@lucide/vue'
import { SelectScrollDownButton as ScrollDown, SelectScrollUpButton as ScrollUp } from 'reka-ui'
import { type Component, type FunctionalComponent, h } from 'vue'

import { styled } from '../styled'

function scrollButton(primitive: Component, slotName: string, icon: Component) {
  const Button = styled(primitive, slotName, 'flex shrink-0 items-center justify-center py-1')
  const ScrollButton: FunctionalComponent = (props, { slots }) =>
    h(Button, props, { default: slots.default ?? (() => h(icon, { class: 'size-4' })) })
  // The attributes already reach the button through `props`, so Vue must not add them to the root
  // again.
  ScrollButton.inheritAttrs = false
  return ScrollButton
}

export const SelectScrollUpButton = scrollButton(ScrollUp, 'select-scroll-up-button', ChevronUp)
export const SelectScrollDownButton = scrollButton(
  ScrollDown,
  'select-scroll-down-button',
  ChevronDown,
)
