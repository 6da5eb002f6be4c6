import { cp, mkdtemp, readdir, readFile, rename, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { extname, join } from 'node:path'

const CHUNK = /(?<=assets\/|\.\/)[\w-]+\.(?:js|css)/g
const TEXTS = ['.html', '.js', '.css']

/** The same application as a later build would be: no script or stylesheet has its old name. */
export async function buildRelease(): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), 'palvano-release-'))
  await cp('dist', folder, { recursive: true })
  const files = await readdir(folder, { recursive: true })
  for (const file of files.filter((name) => TEXTS.includes(extname(name)))) {
    const path = join(folder, file)
    const text = await readFile(path, 'utf8')
    await writeFile(path, text.replace(CHUNK, 'later-$&'))
    if (file.startsWith('assets')) await rename(path, path.replace(/[\w-]+\.\w+$/, 'later-$&'))
  }
  return folder
}
