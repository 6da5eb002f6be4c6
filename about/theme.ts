import { layOutLater } from './arrival'

/** Dark only if the visitor has chosen the dark theme in the application. */
function readTheme(): 'dark' | 'light' {
  try {
    return localStorage.getItem('palvano-theme') === 'dark' ? 'dark' : 'light'
  } catch {
    return 'light' // the storage is blocked
  }
}

document.documentElement.dataset.theme = readTheme()
layOutLater()
