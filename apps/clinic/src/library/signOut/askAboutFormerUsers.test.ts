/*
 * Leaves three former users on the device and checks that only the one whose data the server
 * confirms is marked as known to it. The server, which knows the start 'monday' alone, and the
 * users' data systems are fakes; the healthy database is a real one.
 */
import { expect, it, vi } from 'vitest';
import { openTestDatabase } from '#test/openTestDatabase';
import { noteUserOnDevice, usersKnownToServer } from '../data/usersOnDevice';
import { persistedUser$ } from '../storage/persisted';
import { askAboutFormerUsers } from './askAboutFormerUsers';

const server = vi.hoisted(() => ({ hasAll: vi.fn(async ({ start }: { start: string }) => start === 'monday') }));
const systems = vi.hoisted(() => new Map<string, object>());
vi.mock('../api/trpc', () => ({ trpc: { sync: { hasAll: { query: server.hasAll } } } }));
vi.mock('../data/system', () => ({ makeDataSystem: (userId: string) => systems.get(userId) }));

it('asks about each, also after a damaged database, and about those who left before the application was updated', async () => {
  const damaged = { getOptional: () => Promise.reject(new Error('disk image is malformed')) };
  const { powersync } = await openTestDatabase();
  // The last two share a database, so only their starts tell them apart. Closing does nothing
  // here, or the first would close it for the second.
  for (const [userId, database] of Object.entries({ damaged, sami: powersync, layan: powersync })) {
    systems.set(userId, { powersync: database, open: async () => {}, close: async () => {} });
    noteUserOnDevice(userId);
    persistedUser$<string[]>(userId, 'serverStarts', []).set([userId === 'layan' ? 'lost' : 'monday', 'sunday']);
  }
  await askAboutFormerUsers('tuesday');
  expect(usersKnownToServer('tuesday')).toEqual(['sami']);
  // Nothing has been synced into the test database, so the highest operation falls back to 0.
  expect(server.hasAll).toHaveBeenCalledWith({ start: 'monday', lastOperation: 0 });
});
