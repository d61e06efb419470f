import { randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import type * as Files from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { Readable } from 'node:stream';
import sharp from 'sharp';
import { afterAll, expect, it, vi } from 'vitest';
import { makeServices } from '../services.ts';
import type { FolderStorage } from './folderStorage.ts';
import { makeObjects } from './objects.ts';

const disk = vi.hoisted(() => ({ free: 1e12 }));
vi.mock('node:fs/promises', async (load) => ({
  ...(await load<typeof Files>()),
  statfs: async () => ({ bavail: disk.free, bsize: 1 }),
}));

const ORIGIN = 'http://localhost';
const dataDir = mkdtempSync(join(tmpdir(), 'quorvelane-'));
const services = makeServices(dataDir, () => ORIGIN);
const folder = services.folder as FolderStorage;
afterAll(() => {
  services.store.close();
  rmSync(dataDir, { recursive: true });
});

const makeFile = () => ({ id: randomUUID(), organization_id: 'clinic', owner_user_id: null });

it('reads only a few files at a time, however many pictures a page asks for', async () => {
  let reading = 0;
  let most = 0;
  const objects = makeObjects(services, {
    ...folder,
    read: async (key) => {
      most = Math.max(most, ++reading);
      const content = await folder.read(key);
      reading--;
      return content;
    },
  });
  const photo = await sharp({ create: { width: 9, height: 9, channels: 3, background: 'teal' } })
    .png()
    .toBuffer();
  const files = Array.from({ length: 20 }, makeFile);
  for (const file of files) await objects.put(file, photo, 'image/png');
  const addresses = await Promise.all(files.map((file) => objects.signImage(file, { width: 9, quality: 50 }, ORIGIN)));
  expect(new Set(addresses).size).toBe(20);
  expect(most).toBeLessThan(5);
});

it('accepts a repeated completion of an upload, even if a colleague asked for the file during the first', async () => {
  const file = makeFile();
  let isLookedFor = false;
  let download: Promise<string> | undefined;
  const objects = makeObjects(services, {
    ...folder,
    find: (key) => {
      isLookedFor = true;
      return folder.find(key);
    },
    complete: async (key, uploadId) => {
      await folder.complete(key, uploadId);
      isLookedFor = false;
      download = objects.signDownload(file, ORIGIN);
      if (isLookedFor) await download;
    },
  });
  const sizeBytes = 6 * 1024 * 1024;
  const plan = await objects.planUpload(file, { sizeBytes, contentType: 'image/png' }, ORIGIN);
  if (plan.mode !== 'multipart') throw new Error('One part only');
  const { key, uploadId } = plan;
  await folder.receive({ key, uploadId, partNumber: 1, size: sizeBytes }, Readable.from([Buffer.alloc(sizeBytes)]));
  await objects.completeUpload(file, uploadId);
  // Its first answer was lost.
  await objects.completeUpload(file, uploadId);
  expect(await download).toContain(key);
});

it('begins no upload on a disk that is almost full, which leaves room for the database', async () => {
  const plan = () => services.objects.planUpload(makeFile(), { sizeBytes: 9, contentType: 'image/png' }, ORIGIN);
  disk.free = 100e6;
  await expect(plan()).rejects.toThrow('almost full');
  disk.free = 1e12;
  await expect(plan()).resolves.toMatchObject({ mode: 'single' });
});
