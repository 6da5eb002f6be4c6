import { defineAsyncComponent, h, shallowRef, type Component } from 'vue'

import QueryErrorState from './QueryErrorState.vue'
import Spinner from './Spinner.vue'

/** A part of a page whose code is loaded when it is shown; a failed load is repeated. */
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
