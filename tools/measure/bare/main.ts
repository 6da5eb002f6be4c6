/*
 * Starts an app of two small pages that puts the router, store, query client, Keycloak adapter and
 * HTTP client to use, so its bundle holds these libraries and hardly any other code.
 */
import { QueryClient, VueQueryPlugin } from '@tanstack/vue-query'
import Keycloak from 'keycloak-js'
import ky from 'ky'
import { createPinia } from 'pinia'
import { createApp, h } from 'vue'
import { createRouter, createWebHistory, RouterLink, RouterView } from 'vue-router'

const page = (title: string) => ({
  render: () => [h('h1', title), h(RouterLink, { to: title === 'A' ? '/b' : '/' }, () => 'Дальше')],
})

const router = createRouter({
  history: createWebHistory(),
  routes: [
    { path: '/', component: page('A') },
    { path: '/b', component: page('B') },
  ],
})

const adapter = new Keycloak({ url: location.origin, realm: 'palvano', clientId: 'bare' })
// Without an onLoad option, init does not send the visitor to a login page.
await adapter.init({ checkLoginIframe: false })
await ky.get('/').text()

createApp({ render: () => h(RouterView) })
  .use(createPinia())
  .use(VueQueryPlugin, { queryClient: new QueryClient() })
  .use(router)
  .mount('#app')
