/*
 * Gives reka-ui's tab primitives default classes and slot names. The primitives keep the state and
 * the keyboard handling; the look only follows the attributes they set.
 */
import {
  TabsContent as Content,
  type TabsContentProps,
  TabsList as List,
  type TabsListProps,
  TabsRoot as Root,
  type TabsRootProps,
  TabsTrigger as Trigger,
  type TabsTriggerProps,
} from 'reka-ui'

import { styled } from '../styled'

/**
 * The props type is passed explicitly, since `styled` can't infer it from the component and would
 * fall back to `object`.
 */
export const Tabs = styled<TabsRootProps>(Root, 'tabs', 'flex flex-col gap-4')
export const TabsList = styled<TabsListProps>(List, 'tabs-list', 'flex flex-wrap gap-2')
/**
 * The active colours depend on `data-state`, which reka-ui sets on the trigger of the open tab.
 */
export const TabsTrigger = styled<TabsTriggerProps>(
  Trigger,
  'tabs-trigger',
  [
    'press-sm inline-flex h-11 items-center justify-center gap-2 px-3 whitespace-nowrap',
    'bg-card font-display text-xs font-semibold hover:bg-fill',
    'data-[state=active]:bg-accent data-[state=active]:text-on-accent',
    'disabled:pointer-events-none disabled:opacity-50',
    '[&_svg]:pointer-events-none [&_svg]:size-4 [&_svg]:shrink-0',
  ].join(' '),
)
export const TabsContent = styled<TabsContentProps>(Content, 'tabs-content')
