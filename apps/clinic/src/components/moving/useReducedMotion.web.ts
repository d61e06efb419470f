/*
 * Asks the browser at each call, without following later changes.
 */
import type { useReducedMotion as OnPhones } from './useReducedMotion';

export const useReducedMotion: typeof OnPhones = () => matchMedia('(prefers-reduced-motion: reduce)').matches;
