/*
 * Gives reka-ui's collapsible parts their slot names without adding classes; the type arguments
 * keep the props of the root and the content typed.
 */
import {
  CollapsibleContent as Content,
  type CollapsibleContentProps,
  CollapsibleRoot as Root,
  type CollapsibleRootProps,
  CollapsibleTrigger as Trigger,
} from 'reka-ui'

import { styled } from '../styled'

export const Collapsible = styled<CollapsibleRootProps>(Root, 'collapsible')
export const CollapsibleTrigger = styled(Trigger, 'collapsible-trigger')
export const CollapsibleContent = styled<CollapsibleContentProps>(Content, 'collapsible-content')
