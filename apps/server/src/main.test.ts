import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Database from 'better-sqlite3';
import { afterAll, expect, it } from 'vitest';

const dataDir = mkdtempSync(join(tmpdir(), 'quorvelane-main-'));
const children: ChildProcess[] = [];
afterAll(() => {
  for (const child of children) child.kill('SIGKILL');
  rmSync(dataDir, { recursive: true });
});

const start = (port: string) => {
  const child = spawn(process.execPath, ['--import', 'tsx', 'src/main.ts', '--port', port, '--data-dir', dataDir], {
    cwd: join(import.meta.dirname, '..'),
  });
  children.push(child);
  let output = '';
  for (const stream of [child.stdout, child.stderr]) stream.on('data', (text) => (output += text));
  return { child, output: () => output };
};

it('says where it runs, what to do when its port or folder is taken, and ends cleanly', async () => {
  const first = start('0');
  await once(first.child.stdout, 'data');
  const port = /http:\/\/localhost:(\d+)/.exec(first.output())?.[1] ?? '';
  expect((await fetch(`http://localhost:${port}/outbox`)).status).toBe(200);

  const second = start(port);
  expect(await once(second.child, 'close')).toEqual([1, null]);
  expect(second.output()).toMatch(/^The port is taken.*PORT\.\n$/);
  const third = start('0');
  expect(await once(third.child, 'close')).toEqual([1, null]);
  expect(third.output()).toMatch(/^Another Quorvelane works with the data.*DATA_DIR\.\n$/);

  // A terminal's Ctrl+C reaches the server twice when another command started it.
  first.child.kill('SIGINT');
  first.child.kill('SIGINT');
  expect(await once(first.child, 'close')).toEqual([0, null]);

  // Devices take a start that they have never met for that of a restored server.
  const sqlite = new Database(join(dataDir, 'quorvelane.db'));
  const noted = sqlite.prepare<[], string>('select id from server_starts order by number').pluck().all();
  sqlite.close();
  expect(noted).toEqual([expect.any(String), `end of ${noted[0]}`]);
});
