import { type NativePosture, UNKNOWN_POSTURE } from './NativePosture';

export type { NativePosture };

const folded = globalThis.matchMedia?.('(device-posture: folded)');
const split = globalThis.matchMedia?.('(horizontal-viewport-segments: 2)');

export const getCurrentPosture = (): NativePosture => ({
  ...UNKNOWN_POSTURE,
  isFoldable: null,
  state: folded?.matches ? 'HALF_OPENED' : 'FLAT',
  isSeparating: split?.matches ?? false,
});

/** Calls the listener at every change; returns the remover. */
export const addPostureListener = (listener: (posture: NativePosture) => void) => {
  const tell = () => listener(getCurrentPosture());
  folded?.addEventListener('change', tell);
  split?.addEventListener('change', tell);
  return () => {
    folded?.removeEventListener('change', tell);
    split?.removeEventListener('change', tell);
  };
};
