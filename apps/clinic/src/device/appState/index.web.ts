/*
 * Derives the state from the page's visibility, so "inactive" is never reported here.
 */
import type { AppState, AppStateName } from './AppState';

export type { AppState, AppStateName };

/**
 * Where there is no `document`, the answer is "active".
 */
const read = (): AppStateName => (globalThis.document?.visibilityState === 'hidden' ? 'background' : 'active');

export const appState: AppState = {
  current: read,
  subscribe: (listener) => {
    const notify = () => listener(read());
    globalThis.document?.addEventListener('visibilitychange', notify);
    return () => globalThis.document?.removeEventListener('visibilitychange', notify);
  },
  restart: async () => globalThis.location?.reload(),
};
