/** Takes the place of the application with one of the screens that the host page brings along. */
export function showFullPageScreen(name: 'load-failure' | 'updating'): void {
  const screen = document.getElementById(name)
  if (screen instanceof HTMLTemplateElement) document.body.replaceChildren(screen.content)
}
