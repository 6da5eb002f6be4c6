/** Plays the camera in the video element until the signal aborts. */
export async function openCamera(
  video: HTMLVideoElement,
  wanted: MediaTrackConstraints,
  signal: AbortSignal,
): Promise<MediaStream> {
  const stream = await navigator.mediaDevices.getUserMedia({ video: wanted })
  function release(): void {
    for (const track of stream.getTracks()) track.stop()
    // By now the element may show another stream, which must stay.
    if (video.srcObject === stream) video.srcObject = null
  }
  // An abort during the permission prompt fires no event for a listener added later, so without
  // this line the camera would stay on.
  if (signal.aborted) release()
  signal.throwIfAborted()
  signal.addEventListener('abort', release)

  video.srcObject = stream
  await video.play()
  const focus: MediaTrackConstraintSet & { focusMode: string } = { focusMode: 'continuous' }
  for (const track of stream.getTracks()) {
    track.applyConstraints({ advanced: [focus] }).catch(() => undefined) // few cameras support it
  }
  return stream
}

/** Rejects when the camera is unplugged or its permission revoked. */
export const failWhenLost = (stream: MediaStream): Promise<never> =>
  new Promise((_, reject) => {
    // Calling `stop()` on a track fires no 'ended' event, so the release in `openCamera` doesn't
    // reject this promise.
    const fail = () => reject(new Error('The camera has gone'))
    for (const track of stream.getTracks()) track.addEventListener('ended', fail)
  })

export const nextFrame = (video: HTMLVideoElement): Promise<unknown> =>
  new Promise((resolve) => {
    // Resolves when a new picture is presented; an animation frame may come with the same picture
    // again.
    if ('requestVideoFrameCallback' in video) video.requestVideoFrameCallback(resolve)
    else requestAnimationFrame(resolve)
  })
