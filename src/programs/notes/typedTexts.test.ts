import { StickyNote } from '@lucide/vue'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-vue'
import { defineComponent, h, ref } from 'vue'

import { hasUnsafeWork } from '@/core/unsafeWork'

import TextEditor from './TextEditor.vue'
import TextSection from './TextSection.vue'
import { keepTypedTexts } from './typedTexts'

test('a note that was typed and is out of sight counts as unsaved until it is given up', async () => {
  const isShown = ref(true)
  const section = () =>
    h(
      TextSection,
      { entryId: 'squat', text: null, icon: StickyNote, name: 'Заметка', isDeleting: false },
      {
        editor: (slot: Record<string, unknown>) =>
          h(TextEditor, {
            ...slot,
            text: null,
            save: async () => undefined,
            'aria-label': 'Текст',
          }),
      },
    )
  const day = defineComponent(() => {
    keepTypedTexts()
    return () => (isShown.value ? section() : null)
  })
  const screen = await render(day)
  await screen.getByRole('button', { name: 'Заметка' }).click()
  await screen.getByLabelText('Текст').fill('Колени наружу')
  isShown.value = false
  await expect.element(screen.getByLabelText('Текст')).not.toBeInTheDocument()
  expect(hasUnsafeWork()).toBe(true)

  isShown.value = true
  await screen.getByRole('button', { name: 'Отмена' }).click()
  isShown.value = false
  await expect.poll(hasUnsafeWork).toBe(false)
})
