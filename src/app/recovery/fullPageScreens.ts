import './fullPageScreens.css'

/** Screens for a page on which the application itself did not start: plain elements, no framework. */

function createElement(tag: string, text = '', className = ''): HTMLElement {
  const element = document.createElement(tag)
  element.textContent = text
  element.className = className
  return element
}

function showScreen(role: 'status' | 'alert', ...children: HTMLElement[]): void {
  const screen = createElement('main', '', 'full-page-screen')
  screen.setAttribute('role', role)
  screen.append(...children)
  document.body.replaceChildren(screen)
}

export function showUpdatingSplash(): void {
  showScreen('status', createElement('i'), createElement('p', 'Обновляем приложение…'))
}

export function showLoadFailureScreen(): void {
  const button = createElement('button', 'Перезагрузить')
  button.addEventListener('click', () => location.reload())
  showScreen(
    'alert',
    createElement('b', '!'),
    createElement('h1', 'Не удалось загрузить приложение'),
    createElement('p', 'Проверьте подключение к интернету и попробуйте ещё раз.'),
    button,
  )
}
