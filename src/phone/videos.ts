/** How a video is made smaller: bits a second, and its size, as a share of the present one or as a limit. */
export interface Compression {
  bits: number
  scale?: number
  /** The longer side, in pixels. */
  fit?: number
}

/**
 * The video encoded anew with the phone's own encoder. Fails when the phone can't read or encode it whole; sounds are
 * taken over as they are.
 */
export async function compressVideo(
  file: File,
  { bits, scale = 1, fit = Infinity }: Compression,
  progress: (percent: number) => void = () => {},
) {
  const { BlobSource, BufferTarget, Conversion, Input, MP4, Mp4OutputFormat, Output, Quality, QTFF, WEBM } =
    await import('mediabunny')
  const input = new Input({ source: new BlobSource(file), formats: [MP4, QTFF, WEBM] })
  try {
    const output = new Output({ format: new Mp4OutputFormat(), target: new BufferTarget() })
    const conversion = await Conversion.init({
      input,
      output,
      tracks: 'primary',
      async video(track) {
        const [width, height] = [await track.getDisplayWidth(), await track.getDisplayHeight()]
        const factor = Math.min(scale, fit / Math.max(width, height))
        const even = (length: number) => 2 * Math.round((length * factor) / 2)
        return {
          codec: 'avc',
          width: even(width),
          height: even(height),
          fit: 'fill',
          frameRate: 30,
          quality: new Quality({ bitrate: bits }),
          forceTranscode: true,
        }
      },
    })
    const lost = conversion.discardedTracks.find(
      ({ track }) => track.type === 'video' || track.type === 'audio',
    )
    if (!conversion.isValid || lost) throw new Error(`A track can't be encoded: ${lost?.reason}`)
    conversion.onProgress = done => progress(Math.floor(100 * done))
    await conversion.execute()
    return new File([output.target.buffer!], file.name.replace(/(\.\w+)?$/, '.mp4'), { type: 'video/mp4' })
  } finally {
    input.dispose()
  }
}

/** Width and height as the video is shown; fails when the phone can't play it. */
export function videoSize(file: File) {
  const video = document.createElement('video')
  return new Promise<{ width: number; height: number }>((resolve, reject) => {
    video.onloadedmetadata = () => resolve({ width: video.videoWidth, height: video.videoHeight })
    video.onerror = () => reject(new Error('The phone cannot play this video'))
    video.preload = 'metadata'
    video.src = URL.createObjectURL(file)
  }).finally(() => URL.revokeObjectURL(video.src))
}
