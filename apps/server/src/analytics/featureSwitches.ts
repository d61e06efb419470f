import { type RemoteFlagKey, remoteFlagKeys } from '@quorvelane/domain/remoteFlags';
import { perStore } from '../store/perStore.ts';

/**
 * Off on a new server; all other features are on. These replace something that works, only announce what is to come, or
 * let people put away what leads them to the application.
 */
const OFF_AT_FIRST: readonly RemoteFlagKey[] = [
  'enable_frontend_transactional_upload',
  'enable_ai_chat',
  'enable_install_banner_dismiss',
];

export type Feature = { key: RemoteFlagKey; isOn: boolean };

/** The features as they are switched on this server, for everybody. */
export const featureSwitchesOf = perStore(({ sqlite, transaction }) => {
  const save = sqlite.prepare('insert or replace into feature_switches values (?, ?)');
  const select = sqlite.prepare<[], { key: string; is_on: number }>('select * from feature_switches');

  return {
    read: (): Feature[] => {
      const switched = new Map(select.all().map(({ key, is_on }) => [key, is_on === 1]));
      return remoteFlagKeys.map((key) => ({ key, isOn: switched.get(key) ?? !OFF_AT_FIRST.includes(key) }));
    },
    /** Switches these on and all others off. */
    save: (keysOn: readonly RemoteFlagKey[]) =>
      transaction(() => {
        for (const key of remoteFlagKeys) save.run(key, Number(keysOn.includes(key)));
      }),
  };
});
