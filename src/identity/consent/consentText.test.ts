/*
 * Checks how a consent's wording is cut out of the Markdown document and filled with names, using
 * a sample that has a general section but none for health.
 */
import { expect, test, vi } from 'vitest'

import { extractConsentText, renderConsentText } from './consentText'

const CONSENT = `## 3. СОГЛАСИЕ КЛИЕНТА НА ОБРАБОТКУ ПЕРСОНАЛЬНЫХ ДАННЫХ
### Полный текст согласия (окно)

> Я, [ФИО клиента — из полей формы регистрации], и [имя тренера]
>
> [политика](https://palvano.example/privacy)`

test('names are text, whatever characters they hold', () => {
  // In a replacement string, `$&` would bring the placeholder back; the replacer function keeps it
  // literal. The asterisks survive because names go in after the Markdown is rendered.
  const html = renderConsentText(CONSENT, 'general', {
    clientName: ' <img src=x onerror="alert(1)"> ',
    trainerName: `О'Нил & $& **Ко**`,
  })
  const content = Object.assign(document.createElement('div'), { innerHTML: html })
  expect(content.querySelector('img')).toBeNull()
  expect(content.firstElementChild).toHaveTextContent(
    `Я, <img src=x onerror="alert(1)">, и О'Нил & $& **Ко**`,
  )
  expect(content.querySelector('a')).toMatchObject({ target: '_blank', rel: 'noopener noreferrer' })
})

test('without names the text says who belongs there', () => {
  const html = renderConsentText(CONSENT, 'general', { clientName: ' ', trainerName: '' })
  expect(html).toContain('Я, ФИО клиента, и имя тренера')
})

test('a document without the wording gives no text, and one without the section is reported', () => {
  const report = vi.spyOn(console, 'error').mockImplementation(() => undefined)
  // The section is found, but no heading for the full text: the result is empty, and nothing is
  // reported.
  expect(extractConsentText(CONSENT.replace('### Полный', '### Краткий'), 'general')).toBe('')
  expect(report).not.toHaveBeenCalled()
  expect(extractConsentText(CONSENT, 'health')).toBe('')
  expect(report).toHaveBeenCalledWith(expect.stringMatching(/^\[ConsentFullTextModal\].*health/))
})
