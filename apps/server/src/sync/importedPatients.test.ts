/*
 * Sends large patient imports to the upload route over HTTP and checks what is stored, what is
 * refused and with which status. A list of writes is drafted by a test device, packed with gzip,
 * posted, and reduced to status, refusals and the count of bytes that arrived. Each test makes its
 * own clinic and members on one shared server, so that counts and limits per person don't mix.
 * Tests that move the clock or change how the server is open to the public put that back as their
 * last step.
 */
import { randomUUID } from 'node:crypto';
import { gzipSync } from 'node:zlib';
import { DAY_MS, MINUTE_MS } from '@quorvelane/domain/durations';
import type { TableName } from '@quorvelane/domain/tables';
import { MAX_UPLOAD_BYTES, UPLOAD_PIECE_HEADER, type UploadResult } from '@quorvelane/domain/upload';
import { afterAll, expect, it, vi } from 'vitest';
import { makeApp } from '../http/app.ts';
import { publicly } from '../test/fetchPublicly.ts';
import { makeDevice, type Write } from '../test/makeDevice.ts';
import { startTestServer, type TestMember } from '../test/startTestServer.ts';

const server = await startTestServer();
afterAll(() => server.stop());

const times = { created_at: '2026-03-01T09:00:00.000Z', updated_at: '2026-03-01T09:00:00.000Z' };

/** As a device stores them: patients, their numbers, one label and its links, all in one transaction. */
const importOf = (organizationId: string, patients: readonly Record<string, unknown>[]): Write[] => {
  // The label's id is drawn first, because every link has to name it.
  const label = randomUUID();
  // Ids are drawn ahead too, since a patient, its number and its link share one. Counting from
  // 10,000,000 keeps the numbers distinct and equally long.
  const rows = patients.map((patient, index) => ({ id: randomUUID(), patient, value: `+9639${10_000_000 + index}` }));
  const purpose = { label: 'استيراد', created_by_system_for_purpose: 'contact_import' };
  const insert = (table: TableName, value: Record<string, unknown>, id = randomUUID()): Write => [
    'insert',
    table,
    id,
    { ...value, ...times },
  ];
  // Rows come before those that refer to them: label, patients, numbers, links. For n patients
  // that makes 1 + 3n writes, so 4 patients give 13, with the first number at index 5.
  return [
    insert('patient_profile_labels', { organization_id: organizationId, ...purpose }, label),
    ...rows.map(({ id, patient }) => insert('patient_profiles', { organization_id: organizationId, ...patient }, id)),
    ...rows.map(({ id, value }) => insert('patient_phone_numbers', { patient_profile_id: id, value })),
    ...rows.map(({ id }) =>
      insert('patient_profile_label_associations', { patient_profile_id: id, patient_profile_label_id: label }),
    ),
  ];
};

/**
 * The header claims gzip whatever the body is, which one test uses to send plain text. The piece
 * header is added only when there is a piece to name.
 */
const send = async ({ accessToken }: TestMember, body: Uint8Array<ArrayBuffer>, piece = '') => {
  const response = await fetch(`${server.url}/trpc/sync.upload`, {
    method: 'POST',
    body,
    headers: {
      'content-type': 'application/json',
      'content-encoding': 'gzip',
      authorization: `Bearer ${await accessToken()}`,
      ...(piece && { [UPLOAD_PIECE_HEADER]: piece }),
    },
  });
  const answer = await response.json();
  // An error or the answer to an unfinished piece has no result, so refused is then undefined;
  // arrived is undefined in the other cases. toEqual ignores undefined properties, so tests can
  // leave them out.
  const { refused } = (answer.result?.data.json.result ?? {}) as Partial<UploadResult>;
  return { status: response.status, refused, arrived: answer.arrived as number | undefined };
};
const pack = (input: unknown) => new Uint8Array(gzipSync(JSON.stringify({ json: input })));

/**
 * Spaces shrink to a tiny body but unpack to exactly this many bytes. They are no JSON, so a
 * server that reads them to the end answers 400.
 */
const blanks = (bytes: number) => new Uint8Array(gzipSync(Buffer.alloc(bytes, ' '), { level: 1 }));

/**
 * Gives the number of patients, then that of their phone numbers and label links together: two for
 * each patient of an ordinary import.
 */
const countOf = (organizationId: string) => {
  const patients = server.services.rows.find('patient_profiles', { organization_id: organizationId });
  const parts = patients.flatMap(({ id }) => [
    ...server.services.rows.find('patient_phone_numbers', { patient_profile_id: id }),
    ...server.services.rows.find('patient_profile_label_associations', { patient_profile_id: id }),
  ]);
  return [patients.length, parts.length];
};

it('takes thousands of patients at once from somebody who may only add them, and doubles none', async () => {
  const { members, organizationId } = await server.makeClinic({ owner: ['owner'], guest: [] });
  const { guest } = members;
  const { rows, store } = server.services;
  store.transaction(() => {
    const own = { user_id: guest.userId, organization_id: organizationId };
    // This is the guest's only right. Viewing isn't among them, so repeated patients must be
    // recognised without the guest being able to read them.
    rows.write('resolved_permissions', { id: randomUUID(), ...own, resource: 'patients', action: 'add' });
  });
  const device = makeDevice(() => server.services, guest.userId);
  const patients = Array.from({ length: 2000 }, (_, index) => ({ first_name: `مريض ${index}` }));
  // Packed once, so both rounds send the same ids; drafting again would make 2000 new patients.
  const packed = pack(device.draft(...importOf(organizationId, patients)));
  // The second time the answer was lost.
  for (let time = 0; time < 2; time++) {
    expect(await send(guest, packed)).toEqual({ status: 200, refused: [] });
    expect(countOf(organizationId)).toEqual([2000, 4000]);
  }
});

it('takes an import in pieces, each of which may come twice, and judges it whole', async () => {
  const { members, organizationId } = await server.makeClinic({ owner: ['owner'], guest: [] });
  const patients = Array.from({ length: 600 }, (_, index) => ({ first_name: `مريض ${index}` }));
  const draftOf = ({ userId }: TestMember) =>
    pack(makeDevice(() => server.services, userId).draft(...importOf(organizationId, patients)));
  // The header holds a name, the offset of the piece and the length of the whole. The 600 random
  // ids alone pack to more than the 3000 bytes that the offsets below need.
  const pieceOf = (who: TestMember, packed: Uint8Array<ArrayBuffer>, start: number, end = packed.length) =>
    send(who, packed.slice(start, end), `import ${start} ${packed.length}`);

  const packed = draftOf(members.owner);
  // Nothing came before this piece, so it isn't kept, and the answer 0 tells the device where to
  // begin.
  expect(await pieceOf(members.owner, packed, 1000, 2000)).toMatchObject({ arrived: 0 });
  for (let time = 0; time < 2; time++)
    expect(await pieceOf(members.owner, packed, 0, 1000)).toMatchObject({ arrived: 1000 });
  // The guest uses the same name and length but starts at 0: what arrived is kept for each person
  // separately.
  expect(await pieceOf(members.guest, packed, 1000, 2000)).toMatchObject({ arrived: 0 });
  // Bytes 1000 to 3000 are still to come, so the answer stays at 1000.
  expect(await pieceOf(members.owner, packed, 3000)).toMatchObject({ arrived: 1000 });
  for (let time = 0; time < 2; time++)
    expect(await pieceOf(members.owner, packed, 1000, 3000)).toMatchObject({ arrived: 3000 });
  // The last piece completes the import and gets the answer of a whole upload. Sent again, it gets
  // the same answer and adds no rows.
  for (let time = 0; time < 2; time++) {
    expect(await pieceOf(members.owner, packed, 3000)).toEqual({ status: 200, refused: [] });
    expect(countOf(organizationId)).toEqual([600, 1200]);
  }

  const forbidden = draftOf(members.guest);
  expect(await pieceOf(members.guest, forbidden, 0, 1000)).toMatchObject({ arrived: 1000 });
  // The first piece was taken without complaint; the right to add patients is judged once the
  // whole is there.
  expect(await pieceOf(members.guest, forbidden, 1000)).toMatchObject({ refused: [{ code: 'forbidden' }] });
  expect(countOf(organizationId)).toEqual([600, 1200]);
});

it('takes what other systems know of people, however odd', async () => {
  const { members, organizationId } = await server.makeClinic({ owner: ['owner'] });
  // A day that doesn't exist, very long names, a NUL, half a surrogate pair, control characters
  // and an email that is none: all must be taken, because refusing one would refuse the whole
  // import.
  const odd = [
    { date_of_birth: '1990-02-31' },
    { first_name: 'ا'.repeat(50_000), note: 'ا'.repeat(50_000) },
    { first_name: 'أ\0ب', last_name: '\ud800', note: '\u0007\ufffe' },
    { email: 'لا يوجد', org_local_id: '٠٠١/أ', gender: 'f' },
  ];
  const device = makeDevice(() => server.services, members.owner.userId);
  const writes = importOf(organizationId, odd);
  // Index 5 is the first phone number, after the label and four patients. Its copy gives that
  // patient a second number, hence 4 + 4 + 1 = 9 parts below.
  writes.push(['insert', 'patient_phone_numbers', randomUUID(), { ...writes[5]?.[3], value: 'الأم 12' }]);
  expect(await send(members.owner, pack(device.draft(...writes)))).toEqual({ status: 200, refused: [] });
  expect(countOf(organizationId)).toEqual([4, 9]);
});

it('refuses the whole import of somebody who may not add patients, with one reason that tells how many', async () => {
  const { members, organizationId } = await server.makeClinic({ owner: ['owner'], guest: [] });
  const device = makeDevice(() => server.services, members.guest.userId);
  const writes = importOf(
    organizationId,
    Array.from({ length: 200 }, () => ({ first_name: 'سامر' })),
  );
  const { refused = [] } = await send(members.guest, pack(device.draft(...writes)));
  expect(refused).toMatchObject([{ code: 'forbidden', message: expect.stringContaining('المرضى (٢٠٠)') }]);
  // The one refusal has to name all 601 changes, or the device couldn't tell that the rest were
  // refused too.
  expect(refused[0]?.client_change_ids).toHaveLength(writes.length);
  expect(countOf(organizationId)).toEqual([0, 0]);
});

it('refuses a text of any length, so that its device goes on', async () => {
  const { members, organizationId } = await server.makeClinic({ owner: ['owner'] });
  const device = makeDevice(() => server.services, members.owner.userId);
  // Each of these letters takes two bytes, so the text is about 40 MB, which still fits in an
  // upload. It must therefore be refused as a change, with status 200, and not as a request.
  const chair = { organization_id: organizationId, name: 'ا'.repeat(20_000_000) };
  const { status, refused } = await send(members.owner, pack(device.draft(['insert', 'chairs', randomUUID(), chair])));
  const message = expect.stringContaining('أطول من المسموح');
  expect([status, refused]).toEqual([200, [{ client_change_ids: [1], code: 'bad_value', message }]]);
});

it('unpacks no more than an upload may be, and nothing for strangers', async () => {
  const { members } = await server.makeClinic({ owner: ['owner'] });
  // One byte over the limit once unpacked, though small on the way.
  const bomb = blanks(MAX_UPLOAD_BYTES + 1);
  expect((await send(members.owner, bomb)).status).toBe(413);
  // The same body with an empty token gets 401 and not 413, so the sender is checked before the
  // size matters.
  expect((await send({ ...members.owner, accessToken: async () => '' }, bomb)).status).toBe(401);
  expect((await send(members.owner, new TextEncoder().encode('{}'))).status).toBe(400);
  const lying = blanks(1_000_000);
  // The last four bytes of gzip data state the unpacked length, lowest byte first. Here they say
  // 100 for a million bytes, and the server must not go by that claim.
  new DataView(lying.buffer, lying.byteOffset).setUint32(lying.length - 4, 100, true);
  expect((await send(members.owner, lying)).status).toBe(400);
});

it('parses no text at once that would stop the server, however it is sent', async () => {
  const { members } = await server.makeClinic({ owner: ['owner'] });
  // Only about 3 MB, but a million small lists, which cost far more to parse than plain text of
  // that length.
  const text = `{"json":{"transactions":[{"changes":[${'[],'.repeat(1_000_000)}[]]}]}}`;
  expect((await send(members.owner, new Uint8Array(gzipSync(text, { level: 1 })))).status).toBe(413);

  // This route gets the text unpacked and without a content-encoding, so the limit has to hold
  // there as well.
  const bringBack = async (body: string) => {
    const authorization = `Bearer ${await members.owner.accessToken()}`;
    const headers = { 'content-type': 'application/json', authorization };
    return (await fetch(`${server.url}/trpc/sync.bringBack`, { method: 'POST', body, headers })).status;
  };
  expect(await bringBack(text)).toBe(413);
  // Documents with their small pictures.
  const value = { thumbnail_base64: 'A'.repeat(80_000) };
  // These rows hold 16 million characters, over five times the text above, but few values. Length
  // alone must not lead to 413; whatever else the route answers is left open.
  const rows = Array.from({ length: 200 }, () => ({ table_name: 'patient_documents', id: randomUUID(), value }));
  expect(await bringBack(JSON.stringify({ json: { rows } }))).not.toBe(413);
});

it('has room for the largest import, though phones pack it less tightly than browsers', async () => {
  const { members, organizationId } = await server.makeClinic({ owner: ['owner'] });
  const device = makeDevice(() => server.services, members.owner.userId);
  const known = { last_name: 'الخطيب', gender: 'f', date_of_birth: '1990-03-05', address: 'حلب', note: 'سكري' };
  const patients = Array.from({ length: 2000 }, (_, index) => ({
    first_name: 'ليان',
    org_local_id: `${index}`,
    ...known,
  }));
  const text = JSON.stringify({ json: device.draft(...importOf(organizationId, patients)) });
  const start = text.indexOf('{"operation"');
  // Cuts the brackets that close the changes, the transaction, the list and both outer objects,
  // and adds a comma, so that the block can be repeated. This needs operation as the first key of
  // a change and changes as the last key of a transaction.
  const changes = `${text.slice(start, -']}]}}'.length)},`;
  // One block fewer than would fit leaves room for the text before the first change. If the limit
  // were 10.5 blocks, 9 would be sent.
  const times = Math.floor(MAX_UPLOAD_BYTES / Buffer.byteLength(changes)) - 1;
  // Read to its end, where something is missing: taking it in would last minutes.
  const cutOff = Buffer.from(text.slice(0, start) + changes.repeat(times));
  // 400 means that the text was read and found unfinished; 413 would mean that so large an import
  // has no room.
  expect((await send(members.owner, new Uint8Array(gzipSync(cutOff, { level: 1 })))).status).toBe(400);
});

it('reads several of the largest imports from each person, and more only later', async () => {
  const { members } = await server.makeClinic({ owner: ['owner'], guest: [] });
  const nothing = pack({ transactions: [] });
  const largest = blanks(MAX_UPLOAD_BYTES);
  // Three uploads of the full size use up what one person may send for now, even though none of
  // them holds an import.
  for (let time = 0; time < 3; time++) await send(members.owner, largest);
  // Even an empty upload has to wait then, while the guest's own share is untouched.
  expect((await send(members.owner, nothing)).status).toBe(429);
  expect((await send(members.guest, nothing)).status).toBe(200);
  // Only Date is replaced, so the timers that fetch and the server need keep running. The server
  // shares this process, and its clock moves along.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 10 * MINUTE_MS });
  expect((await send(members.owner, nothing)).status).toBe(200);
  vi.useRealTimers();
});

it('charges nobody for large imports that found no room', async () => {
  const { members } = await server.makeClinic({ owner: ['owner'] });
  // The content is tiny. Only the stated length is that of the largest import, so no large body
  // has to be made.
  const rawBody = pack({ transactions: [] });
  // It says that it holds more, and is refused once it is read.
  new DataView(rawBody.buffer, rawBody.byteOffset).setUint32(rawBody.length - 4, MAX_UPLOAD_BYTES, true);
  const headers = {
    'content-type': 'application/json',
    'content-encoding': 'gzip',
    authorization: `Bearer ${await members.owner.accessToken()}`,
  };
  const app = makeApp(server.services);
  // Calls the app directly, without the network, so that the test can hand it the body already
  // read and decide through take whether there is room.
  const upload = async (hasRoom: boolean) => {
    const request = new Request(`${server.url}/trpc/sync.upload`, { method: 'POST', headers, body: rawBody });
    const place = { take: () => hasRoom };
    return (await app.fetch(request, { incoming: { rawBody: Buffer.from(rawBody), place, headers, socket: {} } }))
      .status;
  };
  // Three largest uploads use up a person's share, as the test before shows. Had these three been
  // charged, the next one would get 429 as well, not the 400 for its false length.
  for (let time = 0; time < 3; time++) expect(await upload(false)).toBe(429);
  expect(await upload(true)).toBe(400);
});

it.each([
  ['and then refuses more for good, so that its device goes on', undefined, true],
  ['and more where only invited people open accounts', 'invited' as const, false],
])('takes in several large imports of a new account, %s', async (_, signUp, isRefused) => {
  // Both are owners, so that the age of their accounts is the only difference that counts.
  const { members, organizationId } = await server.makeClinic({ owner: ['owner'], guest: ['owner'] });
  const { owner, guest } = members;
  const { services } = server;
  // The guest's account is made 15 days old; the owner's stays new.
  services.store.sqlite
    .prepare('update accounts set created_at = ? where id = ?')
    .run(new Date(Date.now() - 15 * DAY_MS).toISOString(), guest.userId);
  // The first case has no signUp and leaves publicly undefined; the second opens the server to
  // invited people only.
  services.publicly = signUp && { ...publicly, signUp };
  const importAs = ({ userId }: TestMember) => {
    const patients = Array.from({ length: 300 }, () => ({ first_name: 'ليان', note: 'ا'.repeat(2000) }));
    return pack(makeDevice(() => services, userId).draft(...importOf(organizationId, patients)));
  };
  // Kept so that the very same import can be sent again at the end.
  const arrived = importAs(owner);
  const { refused } = await send(owner, arrived);
  const largest = blanks(MAX_UPLOAD_BYTES);
  const now = Date.now();
  for (let time = 0; time < 3; time++) {
    // Ten minutes between rounds keep each person below the limit that would answer 429. Each
    // upload is thus read in full and fails with 400 for being blank, yet still counts towards
    // what an account has sent.
    vi.useFakeTimers({ toFake: ['Date'], now: now + time * 10 * MINUTE_MS });
    for (const member of [owner, guest]) expect((await send(member, largest)).status).toBe(400);
  }
  vi.setSystemTime(now + 30 * MINUTE_MS);
  const reason = { code: 'bad_value', message: expect.stringContaining('أكبر مما يتسع له الخادم') };
  expect(refused).toEqual([]);
  // In the first case the new account is refused for good, with status 200 and a reason, so its
  // device can drop the import. The older account has sent just as much and is still served.
  expect(await send(owner, importAs(owner))).toMatchObject({ status: 200, refused: isRefused ? [reason] : [] });
  expect(await send(guest, importAs(guest))).toEqual({ status: 200, refused: [] });
  // The answer to the first one may have been lost.
  expect(await send(owner, arrived)).toEqual({ status: 200, refused: [] });
  // Each import holds 300 patients. The owner's first and the guest's make 600, the owner's second
  // makes 900 where it is allowed, and the repeated one adds none.
  expect(countOf(organizationId)[0]).toBe(isRefused ? 600 : 900);
  const chair = { organization_id: organizationId, name: 'اليمين' };
  // Ordinary small work of the same account must still get in after its import was refused.
  const work = makeDevice(() => services, owner.userId).draft(['insert', 'chairs', randomUUID(), chair]);
  expect(await send(owner, pack(work))).toEqual({ status: 200, refused: [] });
  // The server is shared between the cases, so its setting and the clock have to be put back.
  services.publicly = undefined;
  vi.useRealTimers();
});
