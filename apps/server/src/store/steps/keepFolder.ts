import { randomUUID } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import Database from 'better-sqlite3';
import { makeDevice } from '../../test/makeDevice.ts';
import { startTestServer } from '../../test/startTestServer.ts';

/**
 * Keeps the database of a small clinic as the present build leaves it. `updateTables.test.ts` checks that later builds
 * go on with it. Worth doing once new steps have landed: from then on, a change in one of them turns the test red.
 *
 *     npx tsx apps/server/src/store/steps/keepFolder.ts
 */
const server = await startTestServer();
const { organizationId, members } = await server.makeClinic({ rana: ['owner'] });
const rana = makeDevice(() => server.services, members.rana.userId);
rana.send(['insert', 'patient_profiles', randomUUID(), { organization_id: organizationId, first_name: 'ليان' }]);
server.services.outbox.send({ channel: 'sms', to: '963900000000', text: 'مرحبا' });
await server.pause();

const file = join(server.dataDir, 'quorvelane.db');
const sqlite = new Database(file);
// Without a write-ahead log, all data is in the one file.
sqlite.pragma('journal_mode = DELETE');
sqlite.exec('vacuum');
const step = sqlite.pragma('user_version', { simple: true });
sqlite.close();
writeFileSync(join(import.meta.dirname, 'folders', `${step}.db.gz`), gzipSync(readFileSync(file), { level: 9 }));
await server.stop();
