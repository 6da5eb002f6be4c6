/*
 * Drives WebKitGTK over the WebDriver protocol on a virtual screen. The start has a fixed order:
 * the profile's style, the screen, which adds its display to the shared environment, the driver's
 * server, the session and finally the window's size. After that, commands to the browser go
 * through `ask`, while the server's output fills the list of console errors.
 */
import { spawn, type ChildProcess } from 'node:child_process'
import { once } from 'node:events'
import { mkdir, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { createInterface } from 'node:readline'

import { findFreePort } from '../support/ownService'
import type { Driver, Size } from './driver'
import { waitUntil } from './place'

/** Shrinks the browser's toolbar, whose minimum width is larger than a phone's. */
const NARROW_BAR = '* { min-width: 0; padding: 0; margin: 0; font-size: 6px }'

/**
 * WebDriver writes keys that have no character as code points from Unicode's private use area.
 */
const CONTROL = '\uE009'

/** Starts a virtual screen with a window manager, without which windows can't be resized. */
async function startScreen(env: NodeJS.ProcessEnv): Promise<ChildProcess[]> {
  const size = ['-screen', '0', '1600x1200x24']
  const screen = spawn('Xvfb', ['-displayfd', '1', '-nolisten', 'tcp', ...size], {
    env,
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  // With `-displayfd`, Xvfb picks a free display and writes its number to stdout when it is ready,
  // so this line also marks the end of its start.
  const [number] = await once(createInterface(screen.stdout), 'line')
  // Changes the caller's object on purpose: the window manager and, later, the WebDriver server
  // find the screen through it.
  env.DISPLAY = `:${number}`
  return [spawn('openbox', { env, stdio: 'ignore' }), screen]
}

export async function startWebKit(home: string, size: Size): Promise<Driver> {
  await mkdir(join(home, '.config/gtk-3.0'), { recursive: true })
  await writeFile(join(home, '.config/gtk-3.0/gtk.css'), NARROW_BAR)
  const env: NodeJS.ProcessEnv = { ...process.env, HOME: home, LANGUAGE: 'ru' }
  const processes = await startScreen(env)
  const port = await findFreePort()
  const server = spawn('WebKitWebDriver', [`--port=${port}`], {
    env,
    stdio: ['ignore', 'pipe', 'ignore'],
  })
  // Goes to the front, since `close` kills in this order: the server, the window manager and last
  // the screen they use.
  processes.unshift(server)
  const errors: string[] = []
  createInterface(server.stdout).on('line', (line) => {
    if (/CONSOLE \S+ ERROR/.test(line)) errors.push(line)
  })

  // Empty until the session exists, so the first request goes to `/session` and later ones to
  // `/session/<id>`.
  let session = ''
  async function ask(method: string, path: string, body?: object): Promise<unknown> {
    const answer = await fetch(`http://127.0.0.1:${port}/session${session}${path}`, {
      method,
      headers: { 'Content-Type': 'application/json' },
      body: method === 'POST' ? JSON.stringify(body ?? {}) : undefined,
    })
    const { value } = await answer.json()
    if (!answer.ok) throw new Error(`${path}: ${value?.error}, ${value?.message}`)
    return value
  }
  const act = (type: string, actions: object[]) =>
    ask('POST', '/actions', { actions: [{ type, id: type, actions }] })
  const press = (key: string) => [
    { type: 'keyDown', value: key },
    { type: 'keyUp', value: key },
  ]
  // The expression must not begin with a line break, because `return` would end there and give
  // undefined.
  const evaluate = (expression: string) =>
    ask('POST', '/execute/sync', { script: `return ${expression}`, args: [] })

  const options = { args: ['--automation', '--enable-write-console-messages-to-stdout=1'] }
  const capabilities = { alwaysMatch: { 'webkitgtk:browserOptions': options } }
  // The server may not listen yet. `waitUntil` swallows the refused connections and asks again.
  const { sessionId } = (await waitUntil('the browser starts', () =>
    ask('POST', '', { capabilities }),
  )) as { sessionId: string }
  session = `/${sessionId}`

  // The toolbar's height is known only after the window was opened.
  let bar = 0
  // Each round adds the missing height to the next request. If 800 is wanted and the page gets
  // 740, `bar` becomes 60, the next round asks for 860, and the page gets its 800.
  await waitUntil('the window has its size', async () => {
    await ask('POST', '/window/rect', { ...size, height: size.height + bar })
    const [width, height] = (await evaluate('[innerWidth, innerHeight]')) as [number, number]
    bar += size.height - height
    return (width === size.width && height === size.height) || undefined
  })

  return {
    open: async (url) => void (await ask('POST', '/url', { url })),
    evaluate,
    async click(x, y) {
      await act('pointer', [
        { type: 'pointerMove', x, y },
        { type: 'pointerDown', button: 0 },
        { type: 'pointerUp', button: 0 },
      ])
    },
    // Spreading splits the text by code points, so a character outside the basic plane stays one
    // key.
    type: async (text) => void (await act('key', [...text].flatMap(press))),
    async selectAll() {
      const key = { value: CONTROL }
      // Control is held and released within one sequence, so it can't affect the text typed next.
      await act('key', [{ type: 'keyDown', ...key }, ...press('a'), { type: 'keyUp', ...key }])
    },
    async chooseFile(path) {
      const element = await waitUntil('a file is asked for', () =>
        ask('POST', '/element', { using: 'css selector', value: 'input[type=file]' }),
      )
      // WebDriver wraps an element's reference in an object with a single fixed key, so the first
      // value is the reference.
      const [id] = Object.values(element as Record<string, string>)
      await ask('POST', `/element/${id}/value`, { text: path })
    },
    screenshot: async () => Buffer.from(String(await ask('GET', '/screenshot')), 'base64'),
    readErrors: () => errors,
    async close() {
      // Ends the session while the server still runs to carry it out.
      await ask('DELETE', '')
      for (const child of processes) child.kill()
    },
  }
}
