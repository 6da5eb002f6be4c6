/*
 * Exercises the searchable list as a person would: typing, moving the pointer, pressing keys and
 * reading what is shown. `renderCommand` builds a list with one changeable and one fixed group,
 * and the shared locators read it. The last test puts a long list into the dialog to check its
 * name, size, scrolling and closing.
 */
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { h, ref } from 'vue'

import {
  Command,
  CommandDialog,
  CommandEmpty,
  CommandGroup,
  CommandInput,
  CommandItem,
  CommandList,
} from '.'

/**
 * Lives outside the component so that a test can add an entry after rendering; `renderCommand`
 * resets it for each test.
 */
const clients = ref<string[]>([])

async function renderCommand(onSelect = vi.fn<(name: string) => void>()) {
  clients.value = ['Анна Соколова', 'Пётр Лебедев']
  const item = (name: string) =>
    h(CommandItem, { key: name, value: name, onSelect: () => onSelect(name) }, () => name)
  await render({
    render: () =>
      h(Command, () => [
        h(CommandInput, { placeholder: 'Поиск' }),
        h(CommandList, () => [
          h(CommandEmpty, () => 'Ничего не найдено'),
          h(CommandGroup, { heading: 'Клиенты' }, () => clients.value.map(item)),
          h(CommandGroup, { heading: 'Упражнения' }, () => [item('Жим лёжа'), item('Café press')]),
        ]),
      ]),
  })
  return onSelect
}

const search = page.getByPlaceholder('Поиск')
/**
 * Reads the options in page order, so the comparisons check the order as well as the selection.
 */
const shown = () =>
  page
    .getByRole('option')
    .elements()
    .map((option) => option.textContent?.trim())
const ALL = ['Анна Соколова', 'Пётр Лебедев', 'Жим лёжа', 'Café press']

// The rows cover an empty search, another case, a match inside a word, letters without their marks
// (`петр` for `Пётр`) and the space that phone keyboards add.
test.each([
  ['', ALL],
  ['СОКОЛ', ['Анна Соколова']],
  ['бед', ['Пётр Лебедев']],
  ['петр', ['Пётр Лебедев']],
  ['cafe', ['Café press']],
  ['Соколова ', ['Анна Соколова']],
  ['ж', ['Жим лёжа']],
])('"%s" finds %j', async (text, found) => {
  await renderCommand()
  await search.fill(text)
  await expect.poll(shown).toEqual(found)
  // A group's heading must vanish together with its last match: "ж" finds only an exercise, so the
  // clients' heading is hidden.
  const hasClients = found.some((name) => clients.value.includes(name))
  const heading = expect.element(page.getByText('Клиенты'))
  await (hasClients ? heading.toBeVisible() : heading.not.toBeVisible())
  await expect.element(page.getByText('Ничего не найдено')).not.toBeInTheDocument()
})

test('says when nothing matches, until the search is cleared', async () => {
  await renderCommand()
  await search.fill('йога')
  await expect.element(page.getByText('Ничего не найдено')).toBeVisible()
  // Clearing the search brings back the entire list, not just the last matches.
  await search.clear()
  await expect.element(page.getByText('Ничего не найдено')).not.toBeInTheDocument()
  await expect.poll(shown).toEqual(ALL)
})

test('Enter chooses the first match, and the whole list shows again', async () => {
  const onSelect = await renderCommand()
  await expect.element(search).toHaveFocus()
  // Puts the highlight on an item that the search then removes, so that Enter works only if the
  // highlight moves to the remaining match.
  await userEvent.hover(page.getByRole('option').first())
  await userEvent.keyboard('леб')
  await expect.poll(shown).toEqual(['Пётр Лебедев'])
  await userEvent.unhover(page.getByRole('option')) // like a list that shrinks under the pointer
  await expect.element(page.getByRole('option')).toHaveAttribute('data-highlighted')
  await userEvent.keyboard('{Enter}')
  // Comparing all calls also proves that the item was chosen only once.
  expect(onSelect.mock.calls).toEqual([['Пётр Лебедев']])
  await expect.element(search).toHaveValue('')
  await expect.poll(shown).toEqual(ALL)
})

test('an entry that arrives after the search shows until the search changes', async () => {
  await renderCommand()
  await search.fill('йога')
  await expect.element(page.getByText('Ничего не найдено')).toBeVisible()
  // The new entry has no result from the last search, so it counts as a match although it doesn't
  // contain the text.
  clients.value = [...clients.value, 'Дарья Ким']
  await expect.poll(shown).toEqual(['Дарья Ким'])
  await expect.element(page.getByRole('option')).toHaveAttribute('data-highlighted')
  await expect.element(page.getByText('Ничего не найдено')).not.toBeInTheDocument()
  // Any change of the text tests all entries again, and now the late one is dropped.
  await search.fill('йог')
  await expect.poll(shown).toEqual([])
})

test('the dialog has a name, fits the screen and closes with Escape', async () => {
  // A low phone screen can't hold twenty entries, so the list has to scroll inside the dialog.
  await page.viewport(390, 360)
  const onOpen = vi.fn<(open: boolean) => void>()
  await render({
    render: () =>
      h(CommandDialog, { defaultOpen: true, 'onUpdate:open': onOpen }, () => [
        h(CommandInput, { placeholder: 'Поиск' }),
        h(CommandList, () =>
          Array.from({ length: 20 }, (_, week) =>
            h(CommandItem, { value: week }, () => `Неделя ${week + 1}`),
          ),
        ),
      ]),
  })
  const dialog = page.getByRole('dialog', { name: 'Поиск' })
  await expect.element(search).toHaveFocus()
  // 390px less 32px of free space at the sides leaves 358.
  await expect.poll(() => dialog.element().getBoundingClientRect().width).toBe(358)
  expect(dialog.element().getBoundingClientRect().bottom).toBeLessThanOrEqual(360)
  await userEvent.keyboard('{End}')
  // A ratio of 1 demands that the last entry is scrolled into view completely.
  await expect.element(page.getByText('Неделя 20')).toBeInViewport({ ratio: 1 })
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog).not.toBeInTheDocument()
  // Only the closing is reported; starting open through `defaultOpen` emits nothing.
  expect(onOpen.mock.calls).toEqual([[false]])
})
