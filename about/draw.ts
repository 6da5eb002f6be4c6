import { createSSRApp } from 'vue'
import { renderToString } from 'vue/server-renderer'

import App from './App.vue'

/** The page's first state, as text for the host page. */
export const drawPage = (): Promise<string> => renderToString(createSSRApp(App))
