import { defineAsyncComponent, type Component } from 'vue'

import { isNative } from '@/core/platform'

/** What only a native shell shows: a browser neither loads nor renders it. */
export const createShellPart = (load: () => Promise<{ default: Component }>): Component =>
  isNative() ? defineAsyncComponent(load) : () => null
