/*
 * Checks which applications the server lets use its passkeys, by fetching the two well-known files
 * from a running server. Each case starts its own server with other signers and expects either two
 * refusals or the exact contents of both files.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { startTestServer } from '../test/startTestServer.ts';
import type { PhoneAppSigners } from './phoneAppRoutes.ts';

const PATHS = ['/.well-known/assetlinks.json', '/.well-known/apple-app-site-association'];
/**
 * Thirty-two pairs of hex digits with colons between them, the form of a SHA-256 fingerprint.
 */
const CERTIFICATE = Array(32).fill('A1').join(':');

it.each<[string, PhoneAppSigners | undefined, unknown[]]>([
  ['nobody, where no application for phones is known', undefined, [404, 404]],
  [
    'the applications that are signed by its own people',
    { androidCertificates: [CERTIFICATE], appleTeam: 'A1B2C3D4E5' },
    [
      [
        {
          relation: ['delegate_permission/common.get_login_creds'],
          target: {
            namespace: 'android_app',
            package_name: 'app.quorvelane.clinic',
            sha256_cert_fingerprints: [CERTIFICATE],
          },
        },
      ],
      { webcredentials: { apps: ['A1B2C3D4E5.app.quorvelane.clinic'] } },
    ],
  ],
])('lets %s use its passkeys', async (_, phoneAppSigners, expected) => {
  // Its start page answers whatever nobody else does.
  const webRoot = mkdtempSync(join(tmpdir(), 'quorvelane-web-'));
  writeFileSync(join(webRoot, 'index.html'), 'start page');
  const server = await startTestServer({ webRoot, phoneAppSigners });
  try {
    const answers = await Promise.all(PATHS.map((path) => fetch(`${server.url}${path}`)));
    // A refusal is compared by its status, since it has no JSON to read. If the start page
    // answered instead, its text would fail to parse and so fail the test.
    expect(await Promise.all(answers.map((answer) => (answer.ok ? answer.json() : answer.status)))).toEqual(expected);
  } finally {
    // The server stops before the folder that it serves is removed.
    await server.stop();
    rmSync(webRoot, { recursive: true });
  }
});
