/*
 * Tests three promises of the web build: that settings are part of the bundler's cache key, that
 * packed copies are made where they pay, and that replaced scripts stay available for a week. The
 * last two work on real files in temporary folders, and the last passes its own time instead of
 * waiting.
 */
import { execFileSync } from 'node:child_process';
import { randomBytes } from 'node:crypto';
import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { brotliDecompressSync, gunzipSync } from 'node:zlib';
import { DAY_MS } from '@quorvelane/domain/durations';
import { expect, it } from 'vitest';
import { keepFormerFiles } from './buildWeb.mjs';
import { clinic } from './exportApplication.mjs';
import { packFiles } from './packFiles.mjs';

it('takes nothing from a former build that had other settings', () => {
  // A new process for each server, because the configuration reads the environment when it is
  // loaded.
  const cacheOf = (server: string) =>
    execFileSync(process.execPath, ['-p', "require('./metro.config.js').cacheVersion"], {
      cwd: clinic,
      env: { ...process.env, EXPO_PUBLIC_SERVER: server },
    }).toString();
  const first = cacheOf('https://first.example');
  expect(cacheOf('https://second.example')).not.toBe(first);
  expect(cacheOf('https://first.example')).toBe(first);
});

it('puts packed copies beside the files that get smaller, with their dates', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'quorvelane-packed-'));
  const script = join(folder, 'start.js');
  const text = 'اسم المريض;'.repeat(1000);
  const builtAt = new Date('2026-01-01');
  // Two files should stay without copies: one is too short to gain anything, and random bytes do
  // not compress.
  const files = { 'start.js': text, 'small.js': 'short', 'engine.wasm': randomBytes(5000), 'index.html': text };
  for (const [name, content] of Object.entries(files)) writeFileSync(join(folder, name), content);
  // A date other than that of the packing, so that the copy can only have it from its source.
  utimesSync(script, builtAt, builtAt);
  await packFiles(Object.keys(files).map((name) => join(folder, name)));
  expect(readdirSync(folder).sort()).toEqual([...Object.keys(files), 'start.js.br', 'start.js.gz'].sort());
  expect(String(brotliDecompressSync(readFileSync(`${script}.br`)))).toBe(text);
  expect(String(gunzipSync(readFileSync(`${script}.gz`)))).toBe(text);
  expect(statSync(`${script}.br`).mtime).toEqual(builtAt);
  rmSync(folder, { recursive: true });
});

it('keeps the scripts of former builds for a week after they were replaced', () => {
  const folder = mkdtempSync(join(tmpdir(), 'quorvelane-builds-'));
  // The day names the folder, and is read back from that name below as the time of the build.
  const builtOn = (day: number, ...scripts: string[]) => {
    const build = join(folder, String(day));
    mkdirSync(join(build, '_expo'), { recursive: true });
    for (const name of ['index.html', ...scripts.map((script) => `_expo/${script}`)])
      writeFileSync(join(build, name), '');
    return build;
  };
  const scriptsIn = (build: string) => readdirSync(join(build, '_expo')).sort();

  // The script both.js is also in the second build, but its packed copy is not: an old packed copy
  // must not lie beside a newer file.
  const days = [
    builtOn(0, 'a.js', 'a.js.br', 'both.js', 'both.js.br'),
    builtOn(30, 'b.js', 'both.js'),
    builtOn(36, 'c.js'),
    builtOn(38, 'd.js'),
  ];
  const kept = days.map((build, index) => {
    // The first build has no predecessor; the folder named here does not exist, so nothing is
    // kept.
    const last = days[index - 1] ?? join(folder, 'none');
    keepFormerFiles(last, build, Number(build.slice(folder.length + 1)) * DAY_MS);
    return scriptsIn(build);
  });
  // On day 30 a.js is replaced. On day 36 that was 6 days ago and it stays; on day 38 it was 8
  // days ago and it goes. The script both.js is replaced only on day 36, so it is still there on
  // day 38.
  expect(kept).toEqual([
    ['a.js', 'a.js.br', 'both.js', 'both.js.br'],
    ['a.js', 'a.js.br', 'b.js', 'both.js'],
    ['a.js', 'a.js.br', 'b.js', 'both.js', 'c.js'],
    ['b.js', 'both.js', 'c.js', 'd.js'],
  ]);
  rmSync(folder, { recursive: true });
});
