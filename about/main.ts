import { createSSRApp } from 'vue'

import App from './App.vue'

// Hydrates after the first paint, which a fast script would otherwise delay.
requestAnimationFrame(() => setTimeout(() => createSSRApp(App).mount('#root')))
