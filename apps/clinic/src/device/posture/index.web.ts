/*
 * Derives the posture from two media queries, made once at load and shared by the reader and the
 * subscription. A change in either one triggers a fresh read of both.
 */
import { type NativePosture, UNKNOWN_POSTURE } from './NativePosture';

export type { NativePosture };

const folded = globalThis.matchMedia?.('(device-posture: folded)');
const split = globalThis.matchMedia?.('(horizontal-viewport-segments: 2)');

/**
 * Without matchMedia both queries stay undefined: the posture then reads as flat and not
 * separating, and listeners are never called.
 */
export const getCurrentPosture = (): NativePosture => ({
  ...UNKNOWN_POSTURE,
  isFoldable: null,
  state: folded?.matches ? 'HALF_OPENED' : 'FLAT',
  isSeparating: split?.matches ?? false,
});

/** Calls the listener at every change; returns the remover. */
export const addPostureListener = (listener: (posture: NativePosture) => void) => {
  const notify = () => listener(getCurrentPosture());
  folded?.addEventListener('change', notify);
  split?.addEventListener('change', notify);
  return () => {
    folded?.removeEventListener('change', notify);
    split?.removeEventListener('change', notify);
  };
};
