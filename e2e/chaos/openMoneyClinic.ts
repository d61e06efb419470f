import { randomUUID } from 'node:crypto';
import type { StoredRow, TableName } from '@quorvelane/domain/tables';
import { expect, vi } from 'vitest';
import { applyChange } from '../../apps/server/src/sync/applyChange.ts';
import type { TestServer } from '../../apps/server/src/test/startTestServer.ts';
import { openDevices } from './openDevices';

export const MONEY_TABLES: readonly TableName[] = [
  'treatments',
  'transactions',
  'transaction_other_currency_amounts',
  'payment_groups',
  'lab_work_items',
  'wallets',
];

/** A clinic with patients, labs and wallets, and a device for each of its people, who reach the server at `url`. */
export const openMoneyClinic = async (server: TestServer, url: string, roles: Record<string, string[]>) => {
  const { organizationId, members } = await server.makeClinic(roles);
  const people = Object.values(members);
  const { devices, close } = await openDevices(url, people);
  const addRow = <T extends TableName>(table: T, row: Partial<StoredRow<T>>): string => {
    const id = randomUUID();
    const clinic = { organization_id: organizationId, created_at: new Date().toISOString() };
    applyChange(server.services, null, { table, id, row: { ...clinic, ...row } as Partial<StoredRow<T>> });
    return id;
  };
  const { CURRENCIES, makeMoneyWork } = await import('./makeMoneyWork');
  addRow('organization_preferences', { enabled_currencies: JSON.stringify(CURRENCIES) });
  const clinic = {
    organizationId,
    patientIds: ['ليان', 'كريم'].map((first_name) => addRow('patient_profiles', { first_name })),
    labIds: ['النور', 'الشام'].map((name) => addRow('labs', { name })),
    doctorIds: people.slice(0, 2).map(({ memberId }) => memberId),
  };
  for (const currency of ['USD', 'EUR'] as const) addRow('wallets', { name: currency, currency });

  /** Devices get no payment group whose transactions are all deleted. */
  const isForDevices = (table: TableName, id: string) =>
    table !== 'payment_groups' || server.services.rows.find('transactions', { payment_group_id: id }).length > 0;
  /** The server's rows, as devices get them. */
  const stored = (table: TableName) =>
    (server.services.rows.find(table, {}) as { id: string }[])
      .filter(({ id }) => isForDevices(table, id))
      .sort((a, b) => (a.id < b.id ? -1 : 1));
  /** Waits until these devices have sent everything, and have all that the server has. */
  const settle = (among = devices) =>
    vi.waitFor(
      async () => {
        // All uploads come first: what a device sends only now has not reached the others.
        for (const device of among) {
          expect(await device.all('select id from ps_crud'), `${device.name} has sent everything`).toEqual([]);
        }
        for (const device of among) {
          // Rows that are listed here still are as the device wrote them, not as the stream brings them.
          const underWay = await device.all('select * from ps_updated_rows');
          expect(underWay, `${device.name} has heard of all that it sent`).toEqual([]);
          for (const table of MONEY_TABLES) {
            const rows = await device.all(`select * from ${table} order by id`);
            expect(rows, `${table} on ${device.name}`).toEqual(stored(table));
          }
        }
      },
      { interval: 50 },
    );
  return { clinic, devices, close, makeMoneyWork, stored, settle };
};
