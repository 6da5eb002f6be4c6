import { defineAsyncComponent, h, ref, shallowRef, type Component } from 'vue'

import { tellNotOpened } from './dialogOnDemand'
import QueryErrorState from './QueryErrorState.vue'
import Spinner from './Spinner.vue'

/** A part of a page whose code is fetched when it is shown, and asked for again when that fails. */
export function createPartOnDemand<Part extends Component>(load: () => Promise<{ default: Part }>) {
  const tryAgain = shallowRef<() => void>()
  return defineAsyncComponent({
    loader: load,
    delay: 0,
    loadingComponent: () =>
      tryAgain.value
        ? h(QueryErrorState, { class: 'm-auto border-0', onRetry: tryAgain.value })
        : h(Spinner, { class: 'm-auto' }),
    onError(_error, retry) {
      tryAgain.value = () => {
        tryAgain.value = undefined
        retry()
      }
    },
  })
}

/**
 * A dialog that is fetched and made when it is first opened, and whether it is open: undefined before
 * that. What failed to come is asked for again with the next press.
 */
export function createDialogOnDemand<Dialog extends Component>(
  load: () => Promise<{ default: Dialog }>,
) {
  const isOpen = ref<boolean>()
  const dialog = defineAsyncComponent({
    loader: load,
    onError(_error, _retry, fail) {
      isOpen.value = undefined
      tellNotOpened()
      fail()
    },
  })
  return [dialog, isOpen] as const
}
