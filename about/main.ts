import { createSSRApp } from 'vue'

import App from './App.vue'

// The text can be read first: a script that is quick to arrive would hold up its first paint.
requestAnimationFrame(() => setTimeout(() => createSSRApp(App).mount('#root')))
