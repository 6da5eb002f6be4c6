/**
 * Makes sound and video blobs in the browser, without stored media files. The sound is computed
 * sample by sample and put behind a WAV header written by hand. The film is recorded in real time
 * from a canvas that a timer keeps redrawing, so it takes as long to make as it lasts.
 */
const SAMPLE_RATE = 8000

/** A fading tone as a WAV file. */
export function createSound(seconds: number): Blob {
  const length = SAMPLE_RATE * seconds
  const samples = Int16Array.from({ length }, (_, index) => {
    const time = index / SAMPLE_RATE
    // `time % 1` falls back to 0 each second, so the tone is struck anew: it starts at 8000 and
    // has sunk to about 1083 just before the next second.
    return Math.sin(time * 2 * Math.PI * 220) * 8000 * Math.exp(-2 * (time % 1))
  })
  const header = new DataView(new ArrayBuffer(44))
  const write = (offset: number, text: string): void =>
    Array.from(text).forEach((letter, index) =>
      header.setUint8(offset + index, letter.charCodeAt(0)),
    )
  write(0, 'RIFF')
  // RIFF counts the bytes after this field, 36 of the header and the samples: one second has 16000
  // bytes of them, which gives 16036.
  header.setUint32(4, 36 + samples.byteLength, true)
  write(8, 'WAVEfmt ')
  header.setUint32(16, 16, true)
  header.setUint16(20, 1, true)
  header.setUint16(22, 1, true)
  header.setUint32(24, SAMPLE_RATE, true)
  header.setUint32(28, SAMPLE_RATE * 2, true)
  header.setUint16(32, 2, true)
  header.setUint16(34, 16, true)
  write(36, 'data')
  header.setUint32(40, samples.byteLength, true)
  return new Blob([header, samples], { type: 'audio/wav' })
}

/** A video of a moving barbell, recorded from a canvas. */
export function recordFilm(milliseconds: number): Promise<Blob> {
  const canvas = Object.assign(document.createElement('canvas'), { width: 320, height: 180 })
  const pen = canvas.getContext('2d')
  const camera = new MediaRecorder(canvas.captureStream(25))
  const drawing = setInterval(() => {
    const height = 100 + 40 * Math.sin(Date.now() / 300)
    pen?.reset()
    for (const [x, y, width, length] of [
      [40, height, 240, 6],
      [60, height - 27, 12, 60],
      [248, height - 27, 12, 60],
    ] as const) {
      if (pen) pen.fillStyle = '#c96442'
      pen?.fillRect(x, y, width, length)
    }
  }, 40)
  camera.start()
  setTimeout(() => {
    clearInterval(drawing)
    camera.stop()
  }, milliseconds)
  return new Promise((resolve) => {
    // Started without a time slice, the recorder hands over everything in one event after
    // `stop()`, so the first event has the whole film.
    camera.addEventListener('dataavailable', ({ data }) => resolve(data))
  })
}
