import type { ClientHeaders } from '../http/clientHeaders.ts';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { knownBuildsOf } from '../updates/knownBuilds.ts';
import type { Colleague } from './content/people.ts';
import { demoEmails, emailOf, introduce, openAccounts } from './team.ts';

const HOUR = 3600;
const DAY = 24 * HOUR;

type Device = { email?: string; client: ClientHeaders; secondsAgo: number };

/** Where the owner is signed in beside the device that shows it. */
const OWN_DEVICES: readonly Device[] = [
  {
    email: demoEmails[0],
    client: {
      device: {
        kind: 'phone',
        vendor: 'samsung',
        model: 'SM-A556B',
        marketingName: 'Galaxy A55',
        os: 'Android',
        osVersion: '16',
        client: 'Quorvelane',
      },
    },
    secondsAgo: 5 * HOUR,
  },
  {
    email: demoEmails[0],
    client: {
      device: {
        kind: 'tablet',
        vendor: 'apple',
        model: 'iPad Air',
        os: 'iPadOS',
        osVersion: '26',
        client: 'Safari',
        clientVersion: '26',
      },
    },
    secondsAgo: 125 * DAY,
  },
];

/** They have accounts, but can't sign in: nobody finds their devices among their own. */
const LATE_UPDATERS: readonly Colleague[] = [
  { key: 'late-updater-1', first_name: 'وسيم', last_name: 'الحموي', gender: 'm', roles: [] },
  { key: 'late-updater-2', first_name: 'ديمة', last_name: 'شاهين', gender: 'f', roles: [] },
  { key: 'late-updater-3', first_name: 'باسل', last_name: 'قبّاني', gender: 'm', roles: [] },
];
const [WASIM, DIMA, BASEL] = LATE_UPDATERS.map(emailOf);

/** A web build of before the server named the weeks that a saved one replaced. */
const OLD_BUILD = {
  buildId: '7c1e90ab34d2f658',
  capabilities: ['whole_transactions', 'packed_uploads', 'grouped_refusals'],
};

const phone = (model: string, client: ClientHeaders): ClientHeaders => ({
  ...client,
  device: { kind: 'phone', model, os: client.variant === 'ios' ? 'iOS' : 'Android', client: 'Quorvelane' },
});

/** What operators see of copies that are not the newest. */
const OLD_COPIES: readonly Device[] = [
  {
    email: WASIM,
    client: phone('SM-A155F', { variant: 'android-play', version: '0.0.9', build: '9' }),
    secondsAgo: 3 * DAY,
  },
  {
    email: DIMA,
    client: phone('SM-A256B', { variant: 'android-play', version: '0.0.9', build: '9' }),
    secondsAgo: 9 * HOUR,
  },
  {
    email: BASEL,
    client: phone('SM-S921B', { variant: 'android-play', version: '0.1.0', build: '12' }),
    secondsAgo: 2 * HOUR,
  },
  {
    email: BASEL,
    client: phone('SM-A057F', { variant: 'android-standalone', version: '0.0.8', build: '8' }),
    secondsAgo: 19 * DAY,
  },
  {
    email: DIMA,
    client: phone('iPhone 13', { variant: 'ios', version: '0.0.9', build: '4' }),
    secondsAgo: DAY,
  },
  { email: WASIM, client: phone('SM-J600F', { variant: 'android-standalone' }), secondsAgo: 26 * DAY },
  {
    email: WASIM,
    client: {
      variant: 'web',
      version: '0.1.0',
      build: OLD_BUILD.buildId,
      bundle: OLD_BUILD.buildId,
      device: { kind: 'computer', model: 'PC', os: 'Windows', client: 'Chrome', clientVersion: '140' },
    },
    secondsAgo: 6 * DAY,
  },
];

const openLateUpdaters = async (services: Services): Promise<void> => {
  const { accounts, store } = services;
  const fresh = LATE_UPDATERS.filter((person) => !accounts.findAccount({ email: emailOf(person) }));
  const users = await openAccounts(services, fresh);
  store.transaction(() => introduce(services, fresh, users));
  knownBuildsOf(store).note(OLD_BUILD);
};

/** Gives the owner devices to sign out, and operators old copies to count. One that was signed out stays so. */
export const addDevices = async (services: Services, now: Date): Promise<void> => {
  await openLateUpdaters(services);
  const { accounts, store } = services;
  const insert = store.sqlite.prepare(`
    insert into sessions (id, account_id, aal, amr, renewals, renewed_at, client, created_at)
    values (?, ?, 'aal1', '[]', 0, ?, ?, ?)
    on conflict (id) do update set renewed_at = excluded.renewed_at
  `);
  store.transaction(() => {
    for (const { email = '', client, secondsAgo } of [...OWN_DEVICES, ...OLD_COPIES]) {
      const account = accounts.findAccount({ email });
      if (!account) continue;
      const seenAt = Math.floor(now.getTime() / 1000) - secondsAgo;
      const id = stableId('demo-device', client.device?.model ?? '');
      insert.run(id, account.id, seenAt, JSON.stringify(client), new Date(seenAt * 1000).toISOString());
    }
  });
};
