/*
 * Sends unusual input to the organization, profile, onboarding and account procedures and through
 * a device's changes, and gathers the replies as lines of text in `out`. The first test speaks raw
 * HTTP; the second uses typed clients, `makeDevice` and direct reads of the store. The last one
 * prints what was gathered, so it has to stay behind the other two. All of them share one server
 * and its rows.
 */
import { randomUUID } from 'node:crypto';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { makeDevice } from '../test/makeDevice.ts';
import { startTestServer, type TestServer } from '../test/startTestServer.ts';

let server: TestServer;
beforeAll(async () => { server = await startTestServer(); });
afterAll(() => server.stop());
/**
 * Shared by most bodies, so that what varies from one to the next is the name, the place or an
 * added field.
 */
const P = { primaryHexColor: null, numberingSystem: 'arab', currencyDisplayPreference: 'standard', hourCycle: 'follow_device', toothNumberingSystem: 'iso_3950' };
const out: string[] = [];
/**
 * Goes around the typed client, which could not send broken JSON or leave out a body. For GET the
 * JSON travels URL-encoded as `input`, for POST as the body; undefined sends neither. Without a
 * token the spread adds nothing, so the call is anonymous.
 */
const call = async (path: string, json: string | undefined, token?: string, method = 'POST') => {
  const r = await fetch(`${server.url}/trpc/${path}${method === 'GET' && json ? `?input=${encodeURIComponent(json)}` : ''}`, { method, headers: { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) }, ...(method === 'POST' && json !== undefined && { body: json }) });
  // The status stays whole, and the text is cut to 300 characters to keep the lines readable.
  return [r.status, (await r.text()).slice(0, 300)] as const;
};
it('junk', async () => {
  const rana = await server.makePerson();
  const token = await rana.accessToken();
  // Pairs of a label and a body. `__proto__` and `constructor` are names that plain objects
  // inherit, so a careless lookup in an object would find something for them. 'prefs proto' is
  // built with `JSON.parse` because `__proto__` in an object literal sets the prototype instead of
  // adding a key; `slice(1)` takes off the opening brace of P, so that its fields follow the added
  // one.
  const bodies: [string, unknown][] = [
    ['missing', {}], ['null', null], ['arr', []], ['string', 'x'], 
    ['noprefs', { name: 'a' }],
    ['zone proto', { name: 'z1', timezone: '__proto__', preferences: P }],
    ['zone constructor', { name: 'z2', timezone: 'constructor', country: 'SY', preferences: P }],
    ['country proto', { name: 'z3', country: '__proto__', preferences: P }],
    ['country constructor', { name: 'z3', country: 'constructor', preferences: P }],
    ['country FR', { name: 'z4', country: 'FR', preferences: P }],
    ['country IL', { name: 'z4b', country: 'IL', preferences: P }],
    ['nul', { name: 'a\u0000b', preferences: P }],
    ['surrogate', { name: 'a\ud800b', preferences: P }],
    ['rlo', { name: 'a\u202eb', preferences: P }],
    ['zw', { name: '\u200b\u200e', preferences: P }],
    ['newlines', { name: 'a\n\n\nb', preferences: P }],
    ['loc alt huge', { name: 'z5', location: { latitude: 1, longitude: 1, altitude: 1e300, source: 'gps' }, preferences: P }],
    ['loc paris sy', { name: 'z6', country: 'SY', city: 'دمشق', location: { latitude: 48.85, longitude: 2.35, source: 'gps' }, preferences: P }],
    ['city made up', { name: 'z7', country: 'SY', city: 'أتلانتس', preferences: P }],
    ['prefs proto', { name: 'z8', preferences: JSON.parse(`{"__proto__":{"x":1},${JSON.stringify(P).slice(1)}`) }],
    ['extra', { name: 'z9', id: 'x', organization_id: 'y', banned_at: 'x', preferences: { ...P, organization_id: 'x' } }],
  ];
  // One call after another keeps the lines in the order of the bodies. `JSON.stringify` writes the
  // lone surrogate as an escape, so it reaches the server instead of being replaced during
  // encoding.
  for (const [label, body] of bodies) out.push(`${label}: ${(await call('organization.create', JSON.stringify({ json: body }), token)).join(' ')}`);
  // Written by hand, as `meta` tells superjson which paths to revive as which type: here a path
  // through `__proto__`, below a plain text that is claimed to be a set.
  out.push(`superjson meta: ${(await call('organization.create', '{"json":{"name":"m","preferences":null},"meta":{"values":{"__proto__.x":["Date"]}}}', token)).join(' ')}`);
  out.push(`superjson meta2: ${(await call('organization.create', '{"json":{"name":"m"},"meta":{"values":{"name":["set"]}}}', token)).join(' ')}`);
  out.push(`not json: ${(await call('organization.create', '{', token)).join(' ')}`);
  // 8 procedures with 4 bodies each give 32 lines, and each line holds two replies: with the token
  // and without it.
  for (const p of ['profile.upsert', 'profile.initAvatarUpload', 'profile.completeAvatarUpload', 'onboarding.completeMembership', 'onboarding.hidePublicServices', 'onboarding.showPublicServices', 'account.completeOnboarding', 'organization.create']) {
    for (const b of [undefined, '{"json":null}', '{"json":{"organizationId":"__proto__","fileId":"../../x"}}', '{"json":{"organizationId":["a"],"fileId":{"a":1}}}'])
      out.push(`${p} ${b}: ${(await call(p, b, token)).join(' ').slice(0, 140)} | anon ${(await call(p, b)).join(' ').slice(0, 60)}`);
  }
  // Queries, hence GET. Latitude 91 lies just outside the range, while 90 with longitude 180 lies
  // on its edge. The last body names a Syrian city with coordinates in Paris.
  for (const p of ['onboarding.state', 'onboarding.hints', 'onboarding.validatePlace', 'onboarding.reverseGeocode']) {
    for (const b of [undefined, '{"json":{"latitude":91,"longitude":0}}', '{"json":{"latitude":90,"longitude":180}}', '{"json":{"country":"__","city":"x","location":null}}', '{"json":{"country":"SY","city":"دمشق","location":{"latitude":48.85,"longitude":2.35}}}'])
      out.push(`${p} ${b}: ${(await call(p, b, token, 'GET')).join(' ').slice(0, 200)} | anon ${(await call(p, b, undefined, 'GET')).join(' ').slice(0, 60)}`);
  }
  // Shows how the organizations that now belong to this person were stored, since a reply alone
  // doesn't tell.
  for (const c of server.services.rows.find('user_organization_associations', { user_id: rana.userId })) out.push(JSON.stringify(server.services.rows.read('organizations', c.organization_id ?? '')));
});
it('photo of someone else', async () => {
  const { members, organizationId } = await server.makeClinic({ rana: ['owner'], sami: ['assistant'] });
  const stranger = await server.makePerson();
  const device = makeDevice(() => server.services, stranger.userId);
  const photo = Buffer.from('secret');
  // The 6 bytes announced are the length of 'secret', so size and type agree with what is sent
  // next.
  const { fileId, url } = await members.rana.api.profile.initAvatarUpload.mutate({ sizeBytes: 6, contentType: 'image/png' });
  await fetch(url, { method: 'PUT', headers: { 'content-type': 'image/png' }, body: photo });
  await members.rana.api.profile.completeAvatarUpload.mutate({ fileId });
  const [profile] = server.services.rows.find('user_profiles', { user_id: stranger.userId });
  // The operands run from left to right: the device sends its change first, then the stored value
  // is read, so the line shows both the answer and the effect.
  out.push('steal avatar ' + JSON.stringify(device.send(['update', 'user_profiles', profile!.id, { avatar_file_id: fileId }])) + server.services.rows.read('user_profiles', profile!.id)?.avatar_file_id);
  // the same id under another name
  out.push('steal row ' + JSON.stringify(device.send(['update', 'files', fileId, { owner_user_id: stranger.userId }])));
  // device changes of an organization's withheld columns
  const own = makeDevice(() => server.services, members.rana.userId);
  // Fills description, address and location, so that the lines below can show what a device's
  // change does to them. The cast is there because the texts in P have the wide type `string`.
  const { organizationId: id } = await members.rana.api.organization.create.mutate({ name: 'ن', description: 'وصف', addressLine: 'هنا', location: { latitude: 33.5, longitude: 36.3, altitude: 5, source: 'map' }, preferences: P as never });
  out.push('update org ' + JSON.stringify(own.send(['update', 'organizations', id, { name: 'جديد', description: 'x'.repeat(100000) }])) + JSON.stringify(server.services.rows.read('organizations', id)).slice(0, 500));
  // The same change without the long description, which tells the effect of the name from that of
  // the 100,000 characters.
  out.push('update org2 ' + JSON.stringify(own.send(['update', 'organizations', id, { name: 'جديد' }])) + JSON.stringify(server.services.rows.read('organizations', id)).slice(0, 500));
  // An insert under an id that exists already; the next one uses a fresh id.
  out.push('put org ' + JSON.stringify(own.send(['insert', 'organizations', id, { name: 'جديد٢' }])) + JSON.stringify(server.services.rows.read('organizations', id)).slice(0, 500));
  out.push('insert org ' + JSON.stringify(own.send(['insert', 'organizations', randomUUID(), { name: 'جديد٢' }])));
  const [prefs] = server.services.rows.find('user_preferences', { user_id: members.rana.userId });
  out.push('prefs ' + JSON.stringify(own.send(['update', 'user_preferences', prefs!.id, { onboarding_completed: 0 }])) + JSON.stringify(server.services.rows.find('user_preferences', { user_id: members.rana.userId })));
  // history
  out.push('log ' + JSON.stringify(server.services.store.sqlite.prepare('select * from audit_log where organization_id = ?').all(id)));
  // everything in the sync log that tells of it
  const tables = server.services.store.sqlite.prepare("select name from sqlite_master where type='table'").pluck().all() as string[];
  // Table names can't be bound as parameters, so they are quoted into the statement. `pluck` made
  // the list one of bare names.
  for (const t of tables) {
    // Compares the JSON of the whole row, so the id is found in whichever column it stands, also
    // within longer texts.
    const all = (server.services.store.sqlite.prepare(`select * from "${t}"`).all() as object[]).filter((r) => JSON.stringify(r).includes(id));
    if (all.length) out.push(`${t} ${all.length} ${JSON.stringify(all).slice(0, 1500)}`);
  }
});
// Vitest runs the tests of a file in their order, so `out` is full by now.
it('out', () => { console.log(out.join('\n')); expect(1).toBe(1); });
