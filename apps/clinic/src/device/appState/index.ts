/*
 * Wraps React Native's `AppState`, and passes the current status and each later one through the
 * same narrowing.
 */
import { reloadAppAsync } from 'expo';
import { type AppStateStatus, AppState as Native } from 'react-native';
import type { AppState, AppStateName } from './AppState';

export type { AppState, AppStateName };

/**
 * Statuses beyond the three names, such as "unknown" on iOS, count as background.
 */
const describe = (status: AppStateStatus): AppStateName =>
  status === 'active' || status === 'inactive' ? status : 'background';

export const appState: AppState = {
  current: () => describe(Native.currentState),
  subscribe: (listener) => {
    const subscription = Native.addEventListener('change', (status) => listener(describe(status)));
    return () => subscription.remove();
  },
  restart: () => reloadAppAsync(),
};
