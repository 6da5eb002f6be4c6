import { createSSRApp } from 'vue'
import { renderToString } from 'vue/server-renderer'

import App from './App.vue'

/** Renders the page's first state to HTML for the build. */
export const drawPage = (): Promise<string> => renderToString(createSSRApp(App))
