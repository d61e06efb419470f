import { execFileSync } from 'node:child_process';
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { DAY_MS } from '@quorvelane/domain/durations';
import { expect, it } from 'vitest';
import { keepFormerFiles } from './buildWeb.mjs';
import { clinic } from './exportApplication.mjs';

it('takes nothing from a former build that had other settings', () => {
  const cacheOf = (server: string) =>
    execFileSync(process.execPath, ['-p', "require('./metro.config.js').cacheVersion"], {
      cwd: clinic,
      env: { ...process.env, EXPO_PUBLIC_SERVER: server },
    }).toString();
  const first = cacheOf('https://first.example');
  expect(cacheOf('https://second.example')).not.toBe(first);
  expect(cacheOf('https://first.example')).toBe(first);
});

it('keeps the scripts of former builds for a week after they were replaced', () => {
  const folder = mkdtempSync(join(tmpdir(), 'quorvelane-builds-'));
  const builtOn = (day: number, ...scripts: string[]) => {
    const build = join(folder, String(day));
    mkdirSync(join(build, '_expo'), { recursive: true });
    for (const name of ['index.html', ...scripts.map((script) => `_expo/${script}`)])
      writeFileSync(join(build, name), '');
    return build;
  };
  const scriptsIn = (build: string) => readdirSync(join(build, '_expo')).sort();

  const days = [
    builtOn(0, 'a.js', 'both.js'),
    builtOn(30, 'b.js', 'both.js'),
    builtOn(36, 'c.js'),
    builtOn(38, 'd.js'),
  ];
  const kept = days.map((build, index) => {
    const last = days[index - 1] ?? join(folder, 'none');
    keepFormerFiles(last, build, Number(build.slice(folder.length + 1)) * DAY_MS);
    return scriptsIn(build);
  });
  expect(kept).toEqual([
    ['a.js', 'both.js'],
    ['a.js', 'b.js', 'both.js'],
    ['a.js', 'b.js', 'both.js', 'c.js'],
    ['b.js', 'both.js', 'c.js', 'd.js'],
  ]);
  rmSync(folder, { recursive: true });
});
