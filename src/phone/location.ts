/** A position in degrees. */
export interface Position {
  latitude: number
  longitude: number
}

/** Why the phone doesn't say where it is. */
export type LocationFailure = 'forbidden' | 'unknown'

/**
 * Where the phone is, as its satellites tell it (WGS-84): by its best means, and now. `recent` takes what it has found
 * lately too.
 */
export function currentPosition({ recent = false } = {}) {
  return new Promise<Position | LocationFailure>(resolve => {
    // Browsers have no location for pages that come unenciphered.
    if (!navigator.geolocation) return resolve('unknown')
    navigator.geolocation.getCurrentPosition(
      ({ coords: { latitude, longitude } }) => resolve({ latitude, longitude }),
      ({ code }) => resolve(code === 1 ? 'forbidden' : 'unknown'),
      { enableHighAccuracy: true, timeout: 15_000, maximumAge: recent ? 600_000 : 0 },
    )
  })
}
