/*
 * Loads two photos, the logo and the fonts, draws them on the given canvas and encodes the result
 * as a PNG. Control runs from `load` to `draw` to `makePicture`. A change of the collage drops the
 * finished picture at once and redraws in the next frame, while a change of a photo's id loads
 * everything anew. The functions share the decoded pictures, the waiting frame, the current
 * encoding and the number of the latest load, by which they recognise outdated results.
 */
import { until, useDebounceFn, useObjectUrl } from '@vueuse/core'
import { onScopeDispose, ref, shallowRef, watch, type Ref } from 'vue'

import type { ProgressPhoto } from '@/domain/progress'

import { SIDES, type Side } from '../chosenDates'
import { drawCollage, loadCollageFonts, type Collage, type CollagePictures } from './drawCollage'
import type { ReadPhoto } from './readPhoto'

/** Milliseconds after the last movement until the picture is created. */
const REST = 150

async function loadLogo(): Promise<HTMLImageElement> {
  const logo = new Image()
  logo.src = '/brand/palvano-logo-192.png'
  await logo.decode()
  return logo
}

const encode = (canvas: HTMLCanvasElement): Promise<Blob> =>
  new Promise((resolve, reject) =>
    canvas.toBlob(
      (picture) => (picture ? resolve(picture) : reject(new Error('The collage was not encoded'))),
      'image/png',
    ),
  )

interface CollageSource {
  collage: () => Collage
  photos: () => Record<Side, ProgressPhoto>
  readPhoto: ReadPhoto
}

/** Draws the collage on the canvas during movements and creates the picture file afterwards. */
export function useCollage(
  canvas: Readonly<Ref<HTMLCanvasElement | null>>,
  { collage, photos, readPhoto }: CollageSource,
) {
  const state = ref<'loading' | 'drawn' | 'failed'>('loading')
  const picture = shallowRef<Blob>()

  let pictures: CollagePictures | undefined
  // The id of the requested animation frame; 0 means that none is waiting.
  let frame = 0
  let encoding: Promise<Blob> | undefined

  /** Frees decoded photos, which take about twelve megabytes each. */
  function release(): void {
    for (const { id: side } of SIDES) pictures?.photos[side].close()
    pictures = undefined
  }

  async function makePicture(): Promise<Blob> {
    // A waiting frame means that the canvas still shows the state before the last change.
    if (frame) draw()
    if (!canvas.value) throw new Error('The collage has been closed')
    // Calls share one encoding until a change resets it, so the preview and a requested file are
    // the same picture.
    const current = (encoding ??= encode(canvas.value))
    const made = await current
    // The collage may have changed during the encoding; the result then goes to the caller but
    // isn't shown.
    if (current === encoding) picture.value = made
    return made
  }
  const makePictureSoon = useDebounceFn(() => {
    if (pictures && canvas.value) makePicture().catch(() => (state.value = 'failed'))
  }, REST)

  function draw(): void {
    cancelAnimationFrame(frame)
    frame = 0
    if (!pictures || !canvas.value) return
    drawCollage(canvas.value, collage(), pictures)
    void makePictureSoon()
  }

  /** Draws once per frame, since pointer events are more frequent. */
  function drawSoon(): void {
    encoding = undefined
    picture.value = undefined
    frame ||= requestAnimationFrame(draw)
  }

  let turn = 0

  async function load(): Promise<void> {
    const current = ++turn
    state.value = 'loading'
    encoding = undefined
    release()
    const chosen = photos()
    const readPicture = async (side: Side) => createImageBitmap(await readPhoto(chosen[side]))
    try {
      const [before, after, logo] = await Promise.all([
        readPicture('before'),
        readPicture('after'),
        loadLogo(),
        loadCollageFonts(collage()),
      ])
      const loaded = { photos: { before, after }, logo }
      // A newer load or the disposal came first. These bitmaps never got into `pictures`, so
      // release() wouldn't close them.
      if (current !== turn) return [before, after].forEach((photo) => photo.close())
      pictures = loaded
      draw()
      state.value = 'drawn'
    } catch {
      if (current === turn) state.value = 'failed'
    }
  }

  // Synchronous, so that a getPicture() right after a change finds the old encoding dropped and
  // the new frame waiting.
  watch(collage, drawSoon, { flush: 'sync' })
  watch([() => photos().before.id, () => photos().after.id], load, { immediate: true })
  onScopeDispose(() => {
    turn += 1
    cancelAnimationFrame(frame)
    release()
  })

  return {
    state,
    /** The URL of the finished picture; undefined while the collage is being changed. */
    pictureUrl: useObjectUrl(picture),
    load,
    /** Resolves to the picture of the current canvas content. */
    async getPicture(): Promise<Blob> {
      // load() sets the state to 'loading' before its first await, so the wait below doesn't end
      // at the old failure.
      if (state.value === 'failed') void load()
      await until(state).not.toBe('loading')
      if (state.value === 'failed') throw new Error('The collage was not drawn')
      return makePicture()
    },
  }
}
