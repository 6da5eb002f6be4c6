import { findProgram } from './chromium.mjs'

export const findFirefox = () => findProgram(['firefox-esr', 'firefox'])

/** Beside Chromium. Safari's engine needs a screen, and somebody who minds the windows on it. */
export const otherBrowsers = [
  {
    engine: /** @type {const} */ ('webkit'),
    packages: ['webkit2gtk-driver', 'xvfb', 'openbox'],
    isThere: () => ['WebKitWebDriver', 'Xvfb', 'openbox'].every((name) => findProgram([name])),
  },
  {
    engine: /** @type {const} */ ('firefox'),
    packages: ['firefox-esr'],
    isThere: () => Boolean(findFirefox()),
  },
]
