export type CurrentLocation =
  | { kind: 'ok'; center: [longitude: number, latitude: number]; altitude: number | null }
  | { kind: 'denied' }
  | { kind: 'unavailable' };

/** Counted from the permission on: indoors no position may ever come. */
export const POSITION_LIMIT_MS = 15_000;
