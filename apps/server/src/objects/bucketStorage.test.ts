import { randomBytes, randomUUID } from 'node:crypto';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import sharp from 'sharp';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { makeDevice } from '../test/makeDevice.ts';
import { startBucket } from '../test/startBucket.ts';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';

const webRoot = mkdtempSync(join(tmpdir(), 'quorvelane-web-'));
let bucket: Awaited<ReturnType<typeof startBucket>>;
let server: TestServer;
beforeAll(async () => {
  bucket = await startBucket();
  writeFileSync(join(webRoot, 'index.html'), 'start page');
  server = await startTestServer({ objectStorage: bucket.address, webRoot });
});
afterAll(async () => {
  await server.stop();
  await bucket.stop();
  rmSync(webRoot, { recursive: true });
});

it('lets the page reach the bucket', async () => {
  const policy = (await fetch(server.url)).headers.get('content-security-policy');
  const { origin } = new URL(bucket.address);
  for (const rule of ['img-src', 'connect-src']) expect(policy).toMatch(new RegExp(`${rule} [^;]*${origin}`));
});

it('keeps files in a bucket, from the first part until they are deleted', async () => {
  const { organizationId, members } = await server.makeClinic({ owner: ['owner'] });
  const { api, userId } = members.owner;
  const device = makeDevice(() => server.services, userId);
  const photo = await sharp(randomBytes(2000 * 1000 * 3), { raw: { width: 2000, height: 1000, channels: 3 } })
    .png()
    .toBuffer();
  const small = await sharp(photo).resize(300).png().toBuffer();
  // Several parts, and one that is the whole.
  for (const content of [photo, small].map((picture) => new Uint8Array(picture))) {
    const file = { fileId: randomUUID(), organizationId };
    const upload = { sizeBytes: content.length, contentType: 'image/png', inSmallParts: true };
    const plan = await api.uploads.init.mutate({ ...file, ...upload });
    if (plan.mode !== 'multipart') throw new Error('Nobody would say that it has arrived');
    const { uploadId, partSize, parts } = plan;
    // Buckets take no smaller ones, whoever asks.
    expect(partSize).toBe(5 * 1024 * 1024);
    for (const [index, { url }] of parts.entries()) {
      expect(new URL(url).host).toBe(new URL(bucket.address).host);
      await expect(api.uploads.complete.mutate({ ...file, uploadId })).rejects.toThrow('NOT_FOUND');
      const body = content.subarray(index * partSize, (index + 1) * partSize);
      expect((await fetch(url, { method: 'PUT', body })).status).toBe(200);
    }
    await api.uploads.complete.mutate({ ...file, uploadId });

    device.send(['insert', 'files', file.fileId, { organization_id: organizationId, upload_status: 'queued' }]);
    expect(server.services.rows.read('files', file.fileId)?.upload_status).toBe('succeeded');
    const whole = await fetch((await api.downloads.sign.mutate(file)).url);
    expect(whole.headers.get('content-type')).toBe('image/png');
    expect(Buffer.compare(new Uint8Array(await whole.arrayBuffer()), content)).toBe(0);
    const rendition = await fetch((await api.images.sign.mutate({ ...file, width: 96, quality: 50 })).url);
    expect((await sharp(await rendition.arrayBuffer()).metadata()).width).toBe(96);

    const left = () => bucket.list().filter((name) => name.includes(file.fileId));
    expect(left().length).toBeGreaterThan(0);
    device.send(['delete', 'files', file.fileId, {}]);
    await vi.waitFor(() => expect(left()).toEqual([]));
  }
});
