import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { vi } from 'vitest';
import type { TestMember } from '../../apps/server/src/test/startTestServer.ts';

/** A device for each of the people, who may be the same person, all reaching the server at `url`. */
export const openDevices = async (url: string, people: readonly TestMember[]) => {
  // Read by the application when it is loaded.
  vi.stubEnv('EXPO_PUBLIC_START_ENV', 'build-time');
  vi.stubEnv('EXPO_PUBLIC_API_URL', url);
  vi.resetModules();
  const { makeDevice } = await import('./makeDevice');

  const folder = mkdtempSync(join(tmpdir(), 'quorvelane-devices-'));
  const devices = people.map((member, index) =>
    makeDevice({ name: `${folder.slice(-6)}-${index}`, member, folder, url, lastChangeId: index * 10_000 }),
  );
  for (const device of devices) await device.open();
  return {
    devices,
    close: async () => {
      for (const device of devices) await device.close();
      rmSync(folder, { recursive: true });
      // The next journey in this process has an application of its own.
      vi.unstubAllEnvs();
      vi.resetModules();
    },
  };
};
