/*
 * Mounts the kit page as a Vue application on `#app`.
 */
import './style.css'
import { createApp } from 'vue'

import KitPage from './KitPage.vue'

createApp(KitPage).mount('#app')
