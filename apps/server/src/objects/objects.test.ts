import { randomBytes, randomUUID } from 'node:crypto';
import { existsSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import { DAY_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import sharp from 'sharp';
import { afterAll, beforeAll, expect, it, vi } from 'vitest';
import { deleteAccount } from '../auth/deletion/deleteAccount.ts';
import { restoreRows } from '../restore/restoreRows.ts';
import { makeDevice, type Write } from '../test/makeDevice.ts';
import { startTestServer, type TestMember, type TestServer } from '../test/startTestServer.ts';

const MEGABYTE = 1024 * 1024;

let server: TestServer;
const makeClinic = () => server.makeClinic({ owner: ['owner'], doctor: ['doctor'], idle: [] });
let clinic: Awaited<ReturnType<typeof makeClinic>>;
let other: typeof clinic;

beforeAll(async () => {
  server = await startTestServer();
  [clinic, other] = [await makeClinic(), await makeClinic()];
});
afterAll(() => server.stop());

type Bytes = Uint8Array<ArrayBuffer>;
const makeBytes = (length: number): Bytes => new Uint8Array(randomBytes(length));
const put = (url: string, body: BodyInit) => fetch(url, { method: 'PUT', body });
const read = async (url: string): Promise<Bytes> => new Uint8Array(await (await fetch(url)).arrayBuffer());

type Named = { fileId: string; organizationId?: string };

const plan = ({ api }: TestMember, file: Named, sizeBytes: number, contentType = 'application/pdf') =>
  api.uploads.init.mutate({ ...file, sizeBytes, contentType });
type Plan = Awaited<ReturnType<typeof plan>>;
const addressesOf = (made: Plan) => (made.mode === 'single' ? [made.url] : made.parts.map(({ url }) => url));

/** Sends a file that fits into one part. */
const send = async (sender: TestMember, file: Named, content: Bytes, contentType?: string) => {
  const [url = ''] = addressesOf(await plan(sender, file, content.length, contentType));
  expect((await put(url, content)).status).toBe(200);
};

const writeRows = (member: TestMember, ...writes: Write[]) => {
  expect(makeDevice(() => server.services, member.userId).send(...writes)).toEqual([]);
};
const now = new Date().toISOString();
const times = { created_at: now, updated_at: now };
const fileRow = (organizationId: string): Write[3] => ({
  organization_id: organizationId,
  collection: 'patient_document',
  upload_status: 'queued',
  ...times,
});

/** Adds a file to one of the doctor's treatments, once for each document. */
const addScans = (doctor: TestMember, organizationId: string, fileId: string, documents: readonly string[]) => {
  const [patient, treatment] = [randomUUID(), randomUUID()];
  const assigned = { patient_profile_id: patient, assigned_organization_member_id: doctor.memberId, ...times };
  const scan = { patient_profile_id: patient, treatment_id: treatment, file_id: fileId, ...times };
  writeRows(
    doctor,
    ['insert', 'patient_profiles', patient, { organization_id: organizationId, ...times }],
    ['insert', 'treatments', treatment, assigned],
    ['insert', 'files', fileId, fileRow(organizationId)],
    ...documents.map((id): Write => ['insert', 'patient_documents', id, scan]),
  );
  return { treatment, scan };
};

it('puts the parts of a large file together, also after a restart, and hands out any range of it', async () => {
  const { doctor } = clinic.members;
  const file = { fileId: randomUUID(), organizationId: clinic.organizationId };
  const content = makeBytes(12 * MEGABYTE);
  const made = await plan(doctor, file, content.length);
  if (made.mode === 'single') throw new Error('One part only');
  const { uploadId, partSize } = made;
  const sendPart = (index: number) =>
    put(made.parts[index]?.url ?? '', content.subarray(index * partSize, (index + 1) * partSize));

  expect((await sendPart(2)).ok).toBe(true);
  expect((await sendPart(0)).headers.get('etag')).toMatch(/^"[\da-f]{32}"$/);
  await expect(doctor.api.uploads.complete.mutate({ ...file, uploadId })).rejects.toThrow('NOT_FOUND');
  await server.restart();
  await sendPart(1);
  writeRows(doctor, ['insert', 'files', file.fileId, fileRow(clinic.organizationId)]);
  await doctor.api.uploads.complete.mutate({ ...file, uploadId });
  // Its first answer was lost.
  await doctor.api.uploads.complete.mutate({ ...file, uploadId });

  const { url } = await doctor.api.downloads.sign.mutate(file);
  expect(Buffer.compare(await read(url), content)).toBe(0);
  for (const [range, start, end] of [
    ['bytes=5242870-5242889', 5242870, 5242890],
    ['bytes=12582900-', 12582900, undefined],
    ['bytes=-7', content.length - 7, undefined],
  ] as const) {
    const answer = await fetch(url, { headers: { range } });
    expect(answer.status).toBe(206);
    expect(new Uint8Array(await answer.arrayBuffer())).toEqual(content.slice(start, end));
  }
  expect((await fetch(url, { headers: { range: 'bytes=12582912-' } })).status).toBe(416);
});

it('says itself that a file has arrived, whether its rows come before or after', async () => {
  const { doctor } = clinic.members;
  const patient = randomUUID();
  writeRows(doctor, [
    'insert',
    'patient_profiles',
    patient,
    { organization_id: clinic.organizationId, first_name: 'سلمى', ...times },
  ]);
  for (const comesFirst of ['rows', 'bytes']) {
    const [fileId, document] = [randomUUID(), randomUUID()];
    const file = { fileId, organizationId: clinic.organizationId };
    const writeBoth = () =>
      writeRows(
        doctor,
        ['insert', 'files', fileId, fileRow(clinic.organizationId)],
        [
          'insert',
          'patient_documents',
          document,
          { patient_profile_id: patient, file_id: fileId, upload_status: 'queued', ...times },
        ],
      );
    if (comesFirst === 'rows') writeBoth();
    await send(doctor, file, makeBytes(100));
    if (comesFirst === 'bytes') writeBoth();
    // Told late, by a device that was offline.
    writeRows(doctor, ['update', 'files', fileId, { upload_status: 'processing' }]);
    const { rows } = server.services;
    expect(rows.read('files', fileId)).toMatchObject({ upload_status: 'succeeded', size_bytes: 100 });
    expect(rows.read('patient_documents', document)).toMatchObject({ upload_status: 'succeeded' });
  }
});

it('takes neither more bytes than announced nor other content for the same file', async () => {
  const { doctor } = clinic.members;
  const file = { fileId: randomUUID() };
  const [url = ''] = addressesOf(await plan(doctor, file, 100));
  expect((await put(url, makeBytes(101))).status).toBe(413);
  expect((await put(url, makeBytes(99))).status).toBe(400);
  const streamed = new ReadableStream({
    start: (controller) => {
      controller.enqueue(makeBytes(200));
      controller.close();
    },
  });
  expect((await fetch(url, { method: 'PUT', body: streamed, duplex: 'half' } as RequestInit)).status).toBe(411);

  const content = makeBytes(100);
  await send(doctor, file, content);
  await send(doctor, file, content);
  const [again = ''] = addressesOf(await plan(doctor, file, 100));
  expect((await put(again, makeBytes(100))).status).toBe(409);
  await expect(plan(doctor, file, 101)).rejects.toThrow('CONFLICT');
  await expect(plan(doctor, { fileId: randomUUID() }, 51 * MEGABYTE)).rejects.toThrow('PAYLOAD_TOO_LARGE');

  writeRows(doctor, ['insert', 'files', file.fileId, { owner_user_id: doctor.userId, ...times }]);
  expect(await read((await doctor.api.downloads.sign.mutate(file)).url)).toEqual(content);
});

it('answers only those who may see the file', async () => {
  const { owner, doctor, idle } = clinic.members;
  const { organizationId } = clinic;
  const [document, picture] = [randomUUID(), randomUUID()];
  const otherRow = randomUUID();
  await send(doctor, { fileId: document, organizationId }, makeBytes(10));
  await send(doctor, { fileId: picture }, makeBytes(10));
  writeRows(
    doctor,
    ['insert', 'files', document, fileRow(organizationId)],
    ['insert', 'files', picture, { owner_user_id: doctor.userId, ...times }],
  );
  const stranger = other.members.owner;
  // What a row says of its place is a device's word.
  const storage_path = `${organizationId}/patient_document/${document}`;
  writeRows(stranger, ['insert', 'files', otherRow, { ...fileRow(other.organizationId), storage_path }]);

  const answerTo = async ({ api }: TestMember, file: Named) => {
    const [download, image] = await Promise.allSettled([
      api.downloads.sign.mutate(file),
      api.images.sign.mutate({ ...file, width: 64, quality: 65 }),
    ]);
    // These bytes are no picture: it is found, and refused for that.
    const isFound = image.status === 'rejected' && image.reason.message === 'UNPROCESSABLE_CONTENT';
    expect(isFound).toBe(download.status === 'fulfilled');
    return download.status === 'fulfilled' ? 'given' : download.reason.message;
  };
  expect(await answerTo(owner, { fileId: document, organizationId })).toBe('given');
  expect(await answerTo(idle, { fileId: document, organizationId })).toBe('FORBIDDEN');
  expect(await answerTo(stranger, { fileId: document, organizationId })).toBe('FORBIDDEN');
  expect(await answerTo(stranger, { fileId: document, organizationId: other.organizationId })).toBe('NOT_FOUND');
  expect(await answerTo(stranger, { fileId: document })).toBe('NOT_FOUND');
  expect(await answerTo(stranger, { fileId: otherRow, organizationId: other.organizationId })).toBe('NOT_FOUND');
  expect(await answerTo(idle, { fileId: picture })).toBe('given');
  expect(await answerTo(stranger, { fileId: picture })).toBe('NOT_FOUND');
  expect(await answerTo(owner, { fileId: '../../x', organizationId })).toBe('bad_request');

  await expect(plan(idle, { fileId: randomUUID(), organizationId }, 10)).rejects.toThrow('FORBIDDEN');
  await expect(plan(stranger, { fileId: randomUUID(), organizationId }, 10)).rejects.toThrow('FORBIDDEN');
  await expect(plan(owner, { fileId: picture }, 10)).rejects.toThrow('FORBIDDEN');
  await expect(plan(owner, { fileId: '../../x' }, 10)).rejects.toThrow('bad_request');
});

it('refuses addresses that have expired or were changed, and writes nothing for them', async () => {
  const { doctor } = clinic.members;
  const file = { fileId: randomUUID() };
  const [url = ''] = addressesOf(await plan(doctor, file, 10));
  for (const forged of [
    url.replace('size=10', 'size=99'),
    url.replace(file.fileId, randomUUID()),
    url.replace(/signature=.*/, ''),
  ]) {
    expect((await put(forged, makeBytes(10))).status).toBe(403);
  }
  expect((await fetch(url)).status).toBe(403);
  vi.useFakeTimers({ now: Date.now() + 61 * MINUTE_MS, toFake: ['Date'] });
  try {
    expect((await put(url, makeBytes(10))).status).toBe(403);
  } finally {
    vi.useRealTimers();
  }
  expect((await put(url, makeBytes(10))).status).toBe(200);
});

it.each([
  ['text/html', 'attachment'],
  ['image/svg+xml', 'attachment'],
  ['application/xhtml+xml', 'attachment'],
  // Its name and type say that it is a photo: no browser looks for itself what it is.
  ['image/jpeg', null],
])('lets no page run that was uploaded as %s', async (contentType, disposition) => {
  const { doctor } = clinic.members;
  const fileId = randomUUID();
  await send(doctor, { fileId }, new TextEncoder().encode('<script>alert(1)</script>'), contentType);
  writeRows(doctor, ['insert', 'files', fileId, { owner_user_id: doctor.userId, ...times }]);
  const { headers } = await fetch((await doctor.api.downloads.sign.mutate({ fileId })).url);
  expect(headers.get('content-type')).toBe(contentType);
  expect(headers.get('content-disposition')).toBe(disposition);
  expect(headers.get('x-content-type-options')).toBe('nosniff');
  expect(headers.get('content-security-policy')).toMatch(/default-src 'none'.*sandbox/);
});

it('lets browsers keep a face, but nothing of a patient: their cache outlasts signing out', async () => {
  const { doctor } = clinic.members;
  const { organizationId } = clinic;
  const cachingOf = async (file: Named, row: Write[3]) => {
    await send(doctor, file, makeBytes(10));
    writeRows(doctor, ['insert', 'files', file.fileId, row]);
    return (await fetch((await doctor.api.downloads.sign.mutate(file)).url)).headers.get('cache-control');
  };
  const face = { owner_user_id: doctor.userId, ...times };
  expect(await cachingOf({ fileId: randomUUID() }, face)).toMatch(/^private, max-age=3\d{3}, immutable$/);
  expect(await cachingOf({ fileId: randomUUID(), organizationId }, fileRow(organizationId))).toBe('no-store');
});

it('names the host by which it was called, and answers the development server', async () => {
  const { doctor } = clinic.members;
  const fileId = randomUUID();
  await send(doctor, { fileId }, makeBytes(10));
  writeRows(doctor, ['insert', 'files', fileId, { owner_user_id: doctor.userId, ...times }]);
  const called = server.url.replace('localhost', '127.0.0.1');
  const answer = await fetch(`${called}/trpc/downloads.sign`, {
    method: 'POST',
    headers: { 'content-type': 'application/json', authorization: `Bearer ${await doctor.accessToken()}` },
    body: JSON.stringify({ json: { fileId } }),
  });
  const { url } = (await answer.json()).result.data.json;
  expect(new URL(url).origin).toBe(called);
  // The application's development server has another port.
  const origin = 'http://localhost:8081';
  const answered = await fetch(url, { headers: { origin } });
  expect(Object.fromEntries(answered.headers)).toMatchObject({
    'access-control-allow-origin': origin,
    'access-control-expose-headers': expect.stringMatching(/etag/i),
  });
  const asked = { 'access-control-request-method': 'PUT', 'access-control-request-headers': 'content-type' };
  const allowed = await fetch(url, { method: 'OPTIONS', headers: { origin, ...asked } });
  expect(allowed.headers.get('access-control-allow-methods')).toContain('PUT');
  expect(allowed.headers.get('access-control-allow-headers')).toBe('content-type');
});

it('makes a picture as small as it is asked for, turned as it was taken', async () => {
  const { doctor, owner } = clinic.members;
  const fileId = randomUUID();
  const photo = await sharp({ create: { width: 400, height: 200, channels: 3, background: 'teal' } })
    .withMetadata({ orientation: 6 })
    .jpeg()
    .toBuffer();
  await send(doctor, { fileId }, new Uint8Array(photo), 'image/jpeg');
  writeRows(doctor, ['insert', 'files', fileId, { owner_user_id: doctor.userId, ...times }]);
  const sizeAt = async (width: number) => {
    const { url } = await owner.api.images.sign.mutate({ fileId, width, quality: 65 });
    const { format, width: wide, height } = await sharp(await read(url)).metadata();
    return [format, wide, height];
  };
  expect(await sizeAt(96)).toEqual(['webp', 96, 192]);
  expect(await sizeAt(2560)).toEqual(['webp', 200, 400]);
});

const noise = () => sharp(randomBytes(90 * 90 * 3), { raw: { width: 90, height: 90, channels: 3 } });
const renditionOf = async (content: Uint8Array, contentType: string) => {
  const { doctor } = clinic.members;
  const fileId = randomUUID();
  await send(doctor, { fileId }, new Uint8Array(content), contentType);
  writeRows(doctor, ['insert', 'files', fileId, { owner_user_id: doctor.userId, ...times }]);
  return doctor.api.images.sign.mutate({ fileId, width: 9, quality: 80 });
};

it.each<[string, () => Promise<Uint8Array>]>([
  ['a drawing', async () => Buffer.from('<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>')],
  ['a page', async () => Buffer.from('<!doctype html><script>alert(1)</script>')],
  ['half a photo', async () => (await noise().jpeg().toBuffer()).subarray(0, 2000)],
  ['the beginning of a picture', async () => (await noise().png().toBuffer()).subarray(0, 30)],
])('says that %s is no picture, whatever it calls itself', async (_, make) => {
  await expect(renditionOf(await make(), 'image/jpeg')).rejects.toThrow('UNPROCESSABLE_CONTENT');
});

it('shows an X-ray in TIFF, which few browsers can draw', async () => {
  expect((await fetch((await renditionOf(await noise().tiff().toBuffer(), 'image/tiff')).url)).status).toBe(200);
});

it('shows photos as phones write them, with small mistakes', async () => {
  const photo = await noise().jpeg().toBuffer();
  const scan = photo.indexOf(Buffer.from([0xff, 0xda])) + 2;
  // The last coefficient of the scan: Samsung's panoramas say 0.
  photo[scan + photo.readUInt16BE(scan) - 2] = 0;
  expect((await fetch((await renditionOf(photo, 'image/jpeg')).url)).status).toBe(200);
});

it('lets only those delete the file of an X-ray who may delete the X-ray', async () => {
  const { organizationId, members } = await server.makeClinic({ doctor: ['doctor'], assistant: ['assistant'] });
  const { doctor, assistant } = members;
  const [document, fileId] = [randomUUID(), randomUUID()];
  const { scan } = addScans(doctor, organizationId, fileId, [document]);
  const { send } = makeDevice(() => server.services, assistant.userId);
  const refused = expect.arrayContaining([expect.objectContaining({ code: 'forbidden' })]);
  expect(send(['delete', 'files', fileId])).toEqual(refused);
  expect(send(['update', 'files', fileId, { deleted_at: times.created_at }])).toEqual(refused);
  // Not by taking it from its document first, either.
  expect(send(['delete', 'patient_documents', document], ['delete', 'files', fileId])).toEqual(refused);
  // And the X-ray is not made anybody's first.
  expect(send(['update', 'patient_documents', document, { treatment_id: null }])).toEqual(refused);
  expect(send(['update', 'patient_documents', document, { file_id: null }])).toEqual(refused);
  expect(server.services.rows.read('patient_documents', document)).toMatchObject(scan);
  expect(send(['update', 'patient_documents', document, { name: 'أشعة.jpg' }])).toEqual([]);
  expect(send(['update', 'files', fileId, { upload_status: 'failed', num_retries: 1 }])).toEqual([]);

  writeRows(doctor, ['delete', 'patient_documents', document], ['delete', 'files', fileId]);
  expect(server.services.rows.read('files', fileId)).toBeUndefined();
});

it('names the document, not its file, when both are refused', () => {
  const [fileId, patient_profile_id] = [randomUUID(), randomUUID()];
  const { send } = makeDevice(() => server.services, clinic.members.idle.userId);
  const refused = send(
    ['insert', 'files', fileId, fileRow(clinic.organizationId)],
    ['insert', 'patient_documents', randomUUID(), { name: 'أشعة', patient_profile_id, file_id: fileId, ...times }],
  );
  expect(refused[0]?.message).toContain('«مستندات المرضى» (أشعة)');
});

it("deletes nobody's own picture by way of a document", async () => {
  const { doctor } = clinic.members;
  const picture = randomUUID();
  writeRows(doctor, ['insert', 'files', picture, { owner_user_id: doctor.userId, ...times }]);
  for (const { organizationId, members } of [clinic, other]) {
    const [patient, document] = [randomUUID(), randomUUID()];
    writeRows(members.owner, ['insert', 'patient_profiles', patient, { organization_id: organizationId, ...times }]);
    const { send } = makeDevice(() => server.services, members.owner.userId);
    const named = { patient_profile_id: patient, file_id: picture, ...times };
    expect(send(['insert', 'patient_documents', document, named])).toMatchObject([{ code: 'other_clinic' }]);
    send(['delete', 'patient_documents', document]);
  }
  expect(server.services.rows.read('files', picture)).toBeDefined();
});

it('deletes the files of a clinic and of a person along with them', async () => {
  const { organizationId, members } = await server.makeClinic({ owner: ['owner'] });
  const { userId } = members.owner;
  for (const file of [{ fileId: randomUUID(), organizationId }, { fileId: randomUUID() }]) {
    await send(members.owner, file, makeBytes(10));
    const row = file.organizationId ? fileRow(organizationId) : { owner_user_id: userId, ...times };
    writeRows(members.owner, ['insert', 'files', file.fileId, row]);
  }
  const left = () =>
    readdirSync(join(server.dataDir, 'objects'), { recursive: true, withFileTypes: true }).filter(
      (entry) => entry.isFile() && [organizationId, userId].some((owner) => entry.parentPath.includes(owner)),
    );
  expect(left()).toHaveLength(2);
  await deleteAccount(server.services, userId, new AbortController().signal);
  await vi.waitFor(() => expect(left()).toEqual([]));
});

it('keeps nothing of a deleted file, nor of one that never came', async () => {
  const { doctor } = clinic.members;
  const { organizationId } = clinic;
  const folder = join(server.dataDir, 'objects', 'whole', organizationId, 'patient_document');
  const photo = await sharp({ create: { width: 9, height: 9, channels: 3, background: 'teal' } })
    .png()
    .toBuffer();
  const [deleted, kept, never] = [randomUUID(), randomUUID(), randomUUID()];
  for (const fileId of [deleted, kept, never]) {
    await send(doctor, { fileId, organizationId }, new Uint8Array(photo), 'image/png');
    if (fileId !== never) writeRows(doctor, ['insert', 'files', fileId, fileRow(organizationId)]);
  }
  const { url } = await doctor.api.images.sign.mutate({ fileId: deleted, organizationId, width: 9, quality: 50 });
  const filesOf = (fileId: string) => readdirSync(folder).filter((name) => name.startsWith(fileId));
  expect(filesOf(deleted)).toHaveLength(2);

  writeRows(doctor, ['delete', 'files', deleted, {}]);
  await vi.waitFor(() => expect(filesOf(deleted)).toEqual([]));
  expect((await fetch(url)).status).toBe(404);

  vi.useFakeTimers({ now: Date.now() + 91 * DAY_MS, toFake: ['Date'] });
  try {
    await server.services.objects.tidy(new AbortController().signal);
  } finally {
    vi.useRealTimers();
  }
  expect([never, kept].map((id) => existsSync(join(folder, id)))).toEqual([false, true]);
});

it('waits a week for somebody who has a lost file, and no longer', async () => {
  const [lost, sent] = [randomUUID(), randomUUID()];
  const { organizationId } = clinic;
  const { objects, rows } = server.services;
  const statuses = () => [lost, sent].map((id) => rows.read('files', id)?.upload_status);
  for (const id of [lost, sent]) {
    const value = { ...fileRow(organizationId), upload_status: 'succeeded' };
    restoreRows(server.services, clinic.members.owner.userId, [{ table_name: 'files', id, value }]);
  }
  await vi.waitFor(() => expect(statuses()).toEqual(['queued', 'queued']));
  await send(clinic.members.doctor, { fileId: sent, organizationId }, makeBytes(10));
  for (const [days, status] of [
    [6, 'queued'],
    [8, 'failed'],
  ] as const) {
    vi.useFakeTimers({ now: Date.now() + days * DAY_MS, toFake: ['Date'] });
    await objects.tidy(new AbortController().signal).finally(() => vi.useRealTimers());
    expect(statuses()).toEqual([status, 'succeeded']);
  }
});

it('deletes a file with the last document that has it, and none with a treatment', async () => {
  const { doctor } = clinic.members;
  const { organizationId } = clinic;
  const [first, second] = [randomUUID(), randomUUID()];
  const file = { fileId: randomUUID(), organizationId };
  await send(doctor, file, makeBytes(10));
  const { treatment } = addScans(doctor, organizationId, file.fileId, [first, second]);
  const path = join(server.dataDir, 'objects', 'whole', organizationId, 'patient_document', file.fileId);
  for (const [table, id] of [
    ['treatments', treatment],
    ['patient_documents', first],
  ] as const) {
    writeRows(doctor, ['delete', table, id]);
    expect((await fetch((await doctor.api.downloads.sign.mutate(file)).url)).status).toBe(200);
  }
  writeRows(doctor, ['delete', 'patient_documents', second]);
  await vi.waitFor(() => expect(existsSync(path)).toBe(false));
  await expect(doctor.api.downloads.sign.mutate(file)).rejects.toThrow('NOT_FOUND');
});

it('limits how much each member may send before the rows of the files arrive', async () => {
  const { members, organizationId } = await makeClinic();
  const files = Array.from({ length: 400 }, () => ({ fileId: randomUUID(), organizationId }));
  const begin = (member: TestMember, file: Named) =>
    plan(member, file, 50 * MEGABYTE).then(
      () => 'taken',
      (error) => error.data.code,
    );
  const answers = await Promise.all(files.map((file) => begin(members.doctor, file)));
  const taken = files.filter((_, index) => answers[index] === 'taken');
  expect([taken.length, new Set(answers)]).toEqual([40, new Set(['taken', 'SERVICE_UNAVAILABLE'])]);
  const [first = files[0], another] = taken;
  const one = { fileId: randomUUID(), organizationId };
  expect(await begin(members.owner, one)).toBe('taken');
  // Sent once more, it takes no more room, and frees none.
  expect([await begin(members.doctor, first as Named), await begin(members.doctor, one)]).toEqual([
    'taken',
    'SERVICE_UNAVAILABLE',
  ]);
  writeRows(members.doctor, ['insert', 'files', another?.fileId ?? '', fileRow(organizationId)]);
  expect(await begin(members.doctor, { fileId: randomUUID(), organizationId })).toBe('taken');
});
