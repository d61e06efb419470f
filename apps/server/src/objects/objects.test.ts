import { randomBytes, randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
let clinic: Awaited<ReturnType<typeof makeClinic>>;
const makeClinic = () => server.makeClinic({ owner: ['owner'], doctor: ['doctor'] });

beforeAll(async () => {
  server = await startTestServer();
  clinic = await makeClinic();
});
afterAll(() => server.stop());

const put = async (url: string, content: Uint8Array<ArrayBuffer>) => fetch(url, { method: 'PUT', body: content });
const bytes = (length: number) => new Uint8Array(randomBytes(length));

it('takes a small file at one address, and gives it back', async () => {
  const { api, userId } = clinic.members.doctor;
  const fileId = randomUUID();
  const content = bytes(1000);
  const plan = await api.uploads.init.mutate({ fileId, sizeBytes: 1000, contentType: 'image/png' });
  if (plan.mode !== 'single') throw new Error('Several parts');
  expect((await put(plan.url, content)).status).toBe(200);
  server.services.store.transaction(() =>
    server.services.rows.write('files', { id: fileId, owner_user_id: userId, collection: 'profile_picture' }),
  );
  const { url } = await clinic.members.owner.api.downloads.sign.mutate({ fileId });
  expect(new Uint8Array(await (await fetch(url)).arrayBuffer())).toEqual(content);
});
