import type { Posture } from './index';

export type { Posture };

/** Tells how a foldable device is held, now and at every change; returns the remover. */
export const followPosture = (listener: (posture: Posture) => void) => {
  const folded = globalThis.matchMedia?.('(device-posture: folded)');
  const split = globalThis.matchMedia?.('(horizontal-viewport-segments: 2)');
  if (!folded || !split) return () => {};
  const tell = () => listener({ posture: folded.matches ? 'folded' : 'continuous', segments: split.matches ? 2 : 1 });
  tell();
  folded.addEventListener('change', tell);
  split.addEventListener('change', tell);
  return () => {
    folded.removeEventListener('change', tell);
    split.removeEventListener('change', tell);
  };
};
