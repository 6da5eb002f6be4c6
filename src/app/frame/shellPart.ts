import { defineAsyncComponent, type Component } from 'vue'

import { isNative } from '@/core/platform'

/** A component for native shells only; browsers neither load nor render it. */
export const createShellPart = (load: () => Promise<{ default: Component }>): Component =>
  isNative() ? defineAsyncComponent(load) : () => null
