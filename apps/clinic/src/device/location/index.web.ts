import { type CurrentLocation, POSITION_LIMIT_MS } from './CurrentLocation';

export type { CurrentLocation } from './CurrentLocation';

/** Counted from the press on: some browsers never tell that their question was closed without an answer. */
const ANSWER_LIMIT_MS = 45_000;

/** The browser asks for the permission itself. */
export const getCurrentLocation = () =>
  new Promise<CurrentLocation>((resolve) => {
    if (!navigator.geolocation) return resolve({ kind: 'unavailable' });
    setTimeout(() => resolve({ kind: 'unavailable' }), ANSWER_LIMIT_MS);
    navigator.geolocation.getCurrentPosition(
      ({ coords: { longitude, latitude, altitude } }) =>
        resolve({ kind: 'ok', center: [longitude, latitude], altitude }),
      ({ code, PERMISSION_DENIED }) => resolve({ kind: code === PERMISSION_DENIED ? 'denied' : 'unavailable' }),
      { enableHighAccuracy: true, timeout: POSITION_LIMIT_MS },
    );
  });
