/*
 * Adds two sessions to the first demo account, a phone used five hours ago and a tablet last used
 * 125 days ago. Each session id is derived from the device model, and the insert skips ids that
 * exist, so repeated starts add nothing twice.
 */
import type { ClientHeaders } from '../http/clientHeaders.ts';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { demoEmails } from './team.ts';

/**
 * In seconds, the unit of renewed_at: five hours are 18,000.
 */
const HOUR = 3600;

/** Where the owner is signed in beside the device that shows it. */
const DEVICES: readonly { device: ClientHeaders['device']; secondsAgo: number }[] = [
  {
    device: {
      kind: 'phone',
      vendor: 'samsung',
      model: 'SM-A556B',
      marketingName: 'Galaxy A55',
      os: 'Android',
      osVersion: '16',
      client: 'Quorvelane',
    },
    secondsAgo: 5 * HOUR,
  },
  {
    device: {
      kind: 'tablet',
      vendor: 'apple',
      model: 'iPad Air',
      os: 'iPadOS',
      osVersion: '26',
      client: 'Safari',
      clientVersion: '26',
    },
    secondsAgo: 125 * 24 * HOUR,
  },
];

/** Gives the owner devices to sign out. One that was signed out stays so. */
export const addDevices = ({ accounts, store }: Services, now: Date): void => {
  // Without this account there is nobody to give sessions to, so nothing is written.
  const owner = accounts.findAccount({ email: demoEmails[0] ?? '' });
  if (!owner) return;
  const insert = store.sqlite.prepare(`
    insert or ignore into sessions (id, account_id, aal, amr, renewals, renewed_at, client, created_at)
    values (?, ?, 'aal1', '[]', 0, ?, ?, ?)
  `);
  store.transaction(() => {
    for (const { device, secondsAgo } of DEVICES) {
      const seenAt = Math.floor(now.getTime() / 1000) - secondsAgo;
      // Depends on the model alone: a second entry of the same model would be ignored by the
      // insert.
      const id = stableId('demo-device', device?.model ?? '');
      insert.run(id, owner.id, seenAt, JSON.stringify({ device }), new Date(seenAt * 1000).toISOString());
    }
  });
};
