import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import { anna } from '@/clients/client.fixture'
import type { ClientListItem } from '@/domain/client'

import ClientCardList from './ClientCardList.vue'
import ClientsTable from './ClientsTable.vue'
import { useClientMenu } from './useClientMenu'

const nothing = () => undefined
const later = () => Promise.resolve(true)
const actions = {
  running: new Map(),
  open: nothing,
  pause: later,
  resume: later,
  archive: later,
  restore: later,
  delete: later,
}

async function readRow(layout: typeof ClientsTable | typeof ClientCardList, client: object) {
  const listed: ClientListItem = {
    ...anna,
    trainerNote: null,
    activeProgramStatus: null,
    ...client,
  }
  // The optional parameter lets this one route serve both the start page and links to a client.
  const page = { path: '/:clientId?', name: 'client-overview', component: {} }
  const router = createRouter({ history: createMemoryHistory(), routes: [page] })
  const { container } = await render(layout, {
    props: { clients: [listed], actions, menu: useClientMenu() },
    global: { plugins: [router] },
  })
  // The label of an icon is not part of `textContent`, so it is appended.
  const hidden = container.querySelector('[role="img"]')?.getAttribute('aria-label') ?? ''
  return `${container.textContent} ${hidden}`
}

// An unknown age is a dash in the table, while an age of 0 is shown as «0 лет» and not taken for a
// missing one. An empty program status counts as no program.
test.each([
  [{ activeProgramStatus: '', age: null }, /Нет программы—/, /Сушка *Активный *Нет программы/],
  [{ activeProgramStatus: 'Draft', age: 21 }, /21 год.*в черновике/, /21 год *Активный *Черновик/],
  [{ activeProgramStatus: 'Active', age: 0 }, /Анна Ким *0 лет/, /Сушка *Активный *Добавлен/],
])('of %j both layouts tell what matters', async (client, row, card) => {
  expect(await readRow(ClientsTable, client)).toMatch(row)
  expect(await readRow(ClientCardList, client)).toMatch(card)
})
