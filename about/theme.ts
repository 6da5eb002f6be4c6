import { layOutLater } from './arrival'

/** Before the first paint: dark only for whoever has chosen that in the application. */
function readTheme(): 'dark' | 'light' {
  try {
    return localStorage.getItem('palvano-theme') === 'dark' ? 'dark' : 'light'
  } catch {
    return 'light' // storage is closed to this page
  }
}

document.documentElement.dataset.theme = readTheme()
layOutLater()
