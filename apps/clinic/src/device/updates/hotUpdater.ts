import type { HotUpdater as Client } from '@hot-updater/react-native';
import { TurboModuleRegistry } from 'react-native';

/** Null in builds without its native part, where loading it would end the start. */
export const hotUpdater: typeof Client | null = TurboModuleRegistry.get('HotUpdater')
  ? require('@hot-updater/react-native').HotUpdater
  : null;
