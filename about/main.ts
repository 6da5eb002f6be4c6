import { createSSRApp } from 'vue'

import App from './App.vue'

function start(): void {
  document.querySelector('#root')?.classList.remove('is-arriving')
  createSSRApp(App).mount('#root')
}

// The text can be read first: a script that is quick to arrive would hold up its first paint.
requestAnimationFrame(() => setTimeout(start))
