/*
 * Each test mounts a small component whose area is guarded by useKeptFocus, takes the focused
 * control away or disables it, and checks which element has the focus next. The focus moves only
 * after timeouts and mutation callbacks, so the tests await expect.element, which retries, instead
 * of reading the active element once. Two tests share the Library component and the module-level
 * refs behind it, and fill the names before rendering.
 */
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page, userEvent } from 'vitest/browser'
import { defineComponent, h, nextTick, ref, useTemplateRef } from 'vue'

import { ConfirmDialog, useConfirmDialog } from './confirm'
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from './dropdown-menu'
import { Popover, PopoverContent, PopoverTrigger } from './popover'
import { useKeptFocus } from './useKeptFocus'

const names = ref<string[]>([])
/**
 * Set by the click in Library but reset only by a test. Left true, it would keep the button
 * disabled and thus unable to take the focus in a later test.
 */
const isSaving = ref(false)

/** A list with deletable rows and a button that is disabled while it works. */
const Library = defineComponent(() => {
  useKeptFocus(useTemplateRef<HTMLElement>('area'))
  const { confirm } = useConfirmDialog()
  async function remove(name: string) {
    if (await confirm({ title: 'Удалить?' })) {
      // Lets what changed along with the answer render first, so that the row is removed in an
      // update of its own.
      await nextTick()
      names.value = names.value.filter((other) => other !== name)
    }
  }
  // The tabindex lets main itself take the focus when no control is left. The dialog is a sibling
  // of main, so focus leaving its buttons doesn't overwrite the path remembered for the area.
  return () => [
    h('main', { ref: 'area', tabindex: -1 }, [
      h('section', [
        h('ul', [
          names.value.map((name) =>
            h('li', { key: name }, h('button', { onClick: () => remove(name) }, name)),
          ),
        ]),
        h('button', { disabled: isSaving.value, onClick: () => (isSaving.value = true) }, 'Войти'),
      ]),
    ]),
    h(ConfirmDialog),
  ]
})

/**
 * A locator searches the page anew at each use, so it also finds buttons that are rendered later.
 */
const button = (name: string) => page.getByRole('button', { name })

async function remove(name: string) {
  await button(name).click()
  await button('Подтвердить').click()
}

test('what was deleted hands the focus to its neighbour', async () => {
  names.value = ['Жим', 'Присед', 'Тяга']
  await render(Library)
  // The row had index 1 in the list, where the third one now stands. Removing that one leaves
  // nothing at index 1, so the search turns back to index 0. Once the list is empty, the search
  // goes up to the section and finds its button.
  await remove('Присед')
  await expect.element(button('Тяга')).toHaveFocus()
  await remove('Тяга')
  await expect.element(button('Жим')).toHaveFocus()
  await remove('Жим')
  await expect.element(button('Войти')).toHaveFocus()
})

test('what follows several choices hands the focus to the one that is made', async () => {
  const isShown = ref(true)
  await render(() =>
    h(
      defineComponent(() => {
        useKeptFocus(useTemplateRef<HTMLElement>('area'))
        return () =>
          h('main', { ref: 'area' }, [
            h('nav', [
              h('button', { 'aria-current': false }, 'Осень'),
              h('button', { 'aria-current': true }, 'Зима'),
            ]),
            isShown.value && h('button', { onClick: () => (isShown.value = false) }, 'Удалить'),
          ])
      }),
    ),
  )
  // The button was the second child of main, and only nav is left. Its current button wins
  // although another precedes it.
  await button('Удалить').click()
  await expect.element(button('Зима')).toHaveFocus()
})

test('what can’t be taken back never gets the focus by itself', async () => {
  const isShown = ref(true)
  await render(() =>
    h(
      defineComponent(() => {
        useKeptFocus(useTemplateRef<HTMLElement>('area'))
        return () =>
          h('main', { ref: 'area' }, [
            isShown.value && h('button', { onClick: () => (isShown.value = false) }, 'Создать'),
            h('button', { 'data-final': '' }, 'Активировать'),
            h('button', 'Изменить'),
          ])
      }),
    ),
  )
  // The button now at index 0 is skipped because it carries data-final, so the next one gets the
  // focus.
  await button('Создать').click()
  await expect.element(button('Изменить')).toHaveFocus()
})

test('a button has the focus again once its work is done, unless people have gone on', async () => {
  names.value = ['Жим']
  await render(Library)
  for (const goOn of [false, true]) {
    await button('Войти').click()
    await expect.element(document.body).toHaveFocus()
    // Focused by script, since a click would open the confirmation. With the focus taken, enabling
    // the first button must not pull it back.
    if (goOn) (button('Жим').element() as HTMLElement).focus()
    isSaving.value = false
    await expect.element(button(goOn ? 'Жим' : 'Войти')).toHaveFocus()
  }
})

test('a question asked from a menu leads back to the button of the menu', async () => {
  const Card = defineComponent(() => {
    useKeptFocus(useTemplateRef<HTMLElement>('area'))
    const { confirm } = useConfirmDialog()
    return () => [
      h('main', { ref: 'area' }, [
        h(DropdownMenu, () => [
          h(DropdownMenuTrigger, () => 'Действия'),
          h(DropdownMenuContent, () =>
            h(
              DropdownMenuItem,
              { onSelect: () => confirm({ title: 'Удалить?' }) },
              () => 'Удалить',
            ),
          ),
        ]),
      ]),
      h(ConfirmDialog),
    ]
  })
  await render(Card)
  await button('Действия').click()
  await page.getByRole('menuitem', { name: 'Удалить' }).click()
  // Makes sure that the dialog has taken the focus before it is answered.
  await expect.element(button('Отмена')).toHaveFocus()
  await button('Отмена').click()
  await expect.element(button('Действия')).toHaveFocus()
})

test('what is open stays open when its list is made anew, and the page stays where it is', async () => {
  const news = ref(['Старое'])
  const Page = defineComponent(() => {
    useKeptFocus(useTemplateRef<HTMLElement>('area'))
    const isShown = ref(true)
    // The tall last block makes main scrollable, so that the final check of scrollTop can fail.
    // The buttons after the first spacer still fit into the 300px, so focusing them needs no
    // scrolling.
    return () =>
      h('main', { ref: 'area', style: 'height: 300px; overflow: auto' }, [
        h(Popover, () => [
          h(PopoverTrigger, () => 'Уведомления'),
          h(PopoverContent, { 'aria-label': 'Новое' }, () =>
            news.value.map((text) => h('button', { key: text }, text)),
          ),
        ]),
        h('div', { style: 'height: 200px' }),
        isShown.value && h('button', { onClick: () => (isShown.value = false) }, 'Назначить'),
        h('button', { style: 'display: block' }, 'Активировать'),
        h('div', { style: 'height: 900px' }),
      ])
  })
  await render(Page)
  await button('Уведомления').click()
  await expect.element(button('Старое')).toHaveFocus()
  // The new keys make Vue replace the focused button instead of reusing it.
  news.value = ['Новое', 'Ещё новее']
  await expect.element(button('Новое')).toHaveFocus()
  // With no control left inside, the focus must go to the popover itself; outside of it, the
  // popover would close.
  news.value = []
  await expect.element(page.getByRole('dialog')).toHaveFocus()

  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  await button('Назначить').click()
  await expect.element(button('Активировать')).toHaveFocus()
  expect(page.getByRole('main').element().scrollTop).toBe(0)
})
