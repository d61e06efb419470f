import type { AppState, AppStateName } from './AppState';

export type { AppState, AppStateName };

const read = (): AppStateName => (globalThis.document?.visibilityState === 'hidden' ? 'background' : 'active');

export const appState: AppState = {
  current: read,
  subscribe: (listener) => {
    const tell = () => listener(read());
    globalThis.document?.addEventListener('visibilitychange', tell);
    return () => globalThis.document?.removeEventListener('visibilitychange', tell);
  },
  restart: async () => globalThis.location?.reload(),
};
