/*
 * Wraps an element or component in a functional component that merges classes and passes the other
 * props on.
 */
import type { PrimitiveProps } from 'reka-ui'
import { type Component, type FunctionalComponent, h, type HTMLAttributes } from 'vue'

import { mergeClasses } from './classes'

interface StyledProps extends PrimitiveProps {
  class?: HTMLAttributes['class']
}

/** Creates a component with default classes, which the caller's classes override, and a data-slot name. */
export function styled<Props = object>(
  element: Component | string,
  slotName?: string,
  classes = '',
): FunctionalComponent<StyledProps & Props> {
  // `data-slot` comes before the props, so a caller can replace it; `class` comes after them, so
  // the merged classes win. A native element needs rendered children, a component the slot
  // functions themselves.
  const Styled: FunctionalComponent<StyledProps & Props> = (props, { slots }) =>
    h(
      element,
      { 'data-slot': slotName, ...props, class: mergeClasses(classes, props.class) || undefined },
      typeof element === 'string' ? slots.default?.() : slots,
    )
  Styled.inheritAttrs = false
  return Styled
}
