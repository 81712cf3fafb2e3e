// The library is large: import this file only with a video at hand.
import {
  BlobSource,
  BufferTarget,
  Conversion,
  Input,
  MP4,
  Mp4OutputFormat,
  Output,
  QTFF,
  Quality,
  WEBM,
} from 'mediabunny'

const read = (file: File) => new Input({ source: new BlobSource(file), formats: [MP4, QTFF, WEBM] })

/** How a video is made smaller: bits a second, and its size, as a share of the present one or as a limit. */
interface Compression {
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
  progress: (percent: number) => void,
) {
  const input = read(file)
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

/** Width and height as the video is shown; fails when it can't be read. */
export async function videoSize(file: File) {
  const input = read(file)
  try {
    const track = await input.getPrimaryVideoTrack()
    if (!track) throw new Error('The file holds no video')
    return { width: await track.getDisplayWidth(), height: await track.getDisplayHeight() }
  } finally {
    input.dispose()
  }
}
