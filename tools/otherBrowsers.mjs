import { findProgram } from './chromium.mjs'

export const findFirefox = () => findProgram(['firefox-esr', 'firefox'])

/**
 * Browsers for journeys besides Chromium. They have drivers of their own, since Playwright only drives builds
 * of WebKit and Firefox that it downloads from its own servers. WebKit needs a display and a window manager.
 */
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
