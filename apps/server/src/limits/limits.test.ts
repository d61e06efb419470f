/*
 * Checks the limits with small numbers, so that each outcome can be worked out by hand. The tests
 * of turns and of room push a name into a list when work is done or a place is lost, and compare
 * its order. Those that need time to pass set the system clock instead of waiting. Later steps of
 * a test mostly build on what earlier ones left behind, so adding or moving one changes their
 * results.
 */
import { HOUR_MS } from '@quorvelane/domain/durations';
import { afterEach, expect, it, vi } from 'vitest';
import { makePace } from './makePace.ts';
import { makeRoom } from './makeRoom.ts';
import { makeTurns, TooManyWaiting } from './makeTurns.ts';
import { networkOf } from './networkOf.ts';
import { makeOpenLimit } from './openLimit.ts';

// Without this, tests that follow would still see the time that an earlier one has set.
afterEach(() => {
  vi.useRealTimers();
});

// An IPv6 address counts by its first 56 bits: only the upper byte of the fourth group is kept, so
// 2ff and 200 both give 2, and 2 gives 0.
it.each([
  ['192.0.2.7', '192.0.2.7'],
  ['::ffff:192.0.2.7', '192.0.2.7'],
  ['2001:db8:1:2ff:aaaa:bbbb:cccc:dddd', '2001:db8:1:2'],
  ['2001:db8:1:200::7', '2001:db8:1:2'],
  ['2001:db8:1:2::7', '2001:db8:1:0'],
  ['2001:db8::7', '2001:db8:0:0'],
  ['::1', '0:0:0:0'],
])('counts %s as the network %s', (address, network) => {
  expect(networkOf(address)).toBe(network);
});

it('lets kinds of work and keys take turns, and drops what nobody waits for', async () => {
  const takeTurn = makeTurns('work', 1, 4);
  const done: string[] = [];
  const ask = (name: string, key: string, kind?: string, signal?: AbortSignal) =>
    takeTurn(async () => void done.push(name), { key, kind, signal });
  const gone = new AbortController();
  // The first runs at once and four wait, so a sixth is one too many for this key.
  const flood = [1, 2, 3, 4, 5].map((number) => ask(`flood ${number}`, 'flood', 'sign-in'));
  const refused = ask('flood 6', 'flood', 'sign-in');
  const others = [
    ask('a new account', 'sami', 'new account'),
    ask('another', 'rana', 'new account'),
    ask('a sign-in', 'hiba', 'sign-in'),
  ];
  const dropped = ask('left', 'huda', 'sign-in', gone.signal);
  gone.abort(new Error('left'));
  await expect(refused).rejects.toThrow(TooManyWaiting);
  await expect(dropped).rejects.toThrow('left');
  await Promise.all([...flood, ...others]);
  // After flood 2, sign-ins go behind new accounts, and flood behind hiba. So the kinds alternate
  // until only flood is left, and huda's emptied queue is passed over.
  const first = ['flood 1', 'flood 2', 'a new account', 'a sign-in', 'another'];
  expect(done).toEqual([...first, 'flood 3', 'flood 4', 'flood 5']);
  // Nothing runs by now, so this starts at once. The hurried one asks last, but goes before the
  // one that waits already.
  const late = takeTurn(async () => void done.push('late'), { key: 'flood' });
  const waits = ask('first to wait', 'huda');
  await Promise.all([takeTurn(async () => void done.push('hurried'), { key: 'omar', isNext: true }), late, waits]);
  expect(done.slice(-3)).toEqual(['late', 'hurried', 'first to wait']);
  await ask('later', 'flood');
  expect(done.at(-1)).toBe('later');
});

it('keeps whoever is idle waiting as long as others, and nobody for them', async () => {
  const takeTurn = makeTurns('work', 1, 2);
  const done: string[] = [];
  const ask = (key: string, isIdle = false) => takeTurn(async () => void done.push(key), { key, isIdle });
  const all = [ask('running')];
  for (const key of ['rana', 'idle', 'sami']) for (let time = 0; time < 2; time++) all.push(ask(key, key === 'idle'));
  await expect(ask('idle', true)).rejects.toThrow(TooManyWaiting);
  await Promise.all(all);
  // When the turn comes to idle, its work begins, and sami's begins with it instead of after it.
  expect(done).toEqual(['running', 'rana', 'idle', 'sami', 'rana', 'idle', 'sami']);
  // With nothing running, idle work neither takes up the one slot nor frees it: the next piece
  // must still get it.
  await ask('idle', true);
  await ask('later');
  expect(done.at(-1)).toBe('later');
});

it('gives tries back one by one, and keeps nobody waiting for a clock that was set back', () => {
  const pace = makePace('tries', 2, 60_000);
  const start = Date.now();
  const takeAfter = (minutes: number) => {
    vi.setSystemTime(start + minutes * 60_000);
    return pace.take('rana');
  };
  // With two tries used, one is back after 60 seconds. After half a minute 1.5 still count as
  // used, which leaves 30.
  expect([0, 0, 0, 0.5, 1, 1].map(takeAfter)).toEqual([0, 0, 60, 30, 0, 60]);
  // The clock goes back ten hours. No time counts as passed, but the use is dated anew, so that a
  // try is back one minute later.
  expect([-600, -599].map(takeAfter)).toEqual([60, 0]);
  expect([0, 0, 0].map(takeAfter)).toEqual([0, 0, 60]);
});

it('reports the first refusal in an hour by the name of its limit, and never whom it refused', () => {
  vi.setSystemTime('2026-01-01T08:00:00Z');
  const reported = vi.spyOn(console, 'error').mockReturnValue();
  const codes = makePace('codes', 1, HOUR_MS);
  const networks = makePace('networks', 1, HOUR_MS, { isKeyTold: true });
  const streams = makeOpenLimit('streams', 1);
  const takeAll = () => {
    for (const who of ['rana@clinic.test', 'sami@clinic.test', '192.0.2.1']) {
      for (let times = 0; times < 3; times++) {
        codes.take(who);
        if (who === '192.0.2.1') networks.take(who);
        streams.enter(who, () => {});
      }
    }
    return reported.mock.calls
      .splice(0)
      .map((said) => said.join(' '))
      .sort();
  };
  const said = [
    'Limit reached (codes): Used up: 1 at once, and only 1 more an hour.',
    'Limit reached (networks): Used up for 192.0.2.1: 1 at once, and only 1 more an hour.',
    'Limit reached (streams): More than 1 were open, and the oldest was closed.',
  ];
  expect(takeAll()).toEqual(said);
  expect(takeAll()).toEqual([]);
  vi.setSystemTime('2026-01-01T09:00:00Z');
  expect(takeAll()).toEqual(said);
  reported.mockRestore();
});

it('takes room back from whoever holds most, the largest place first, and gives all of it to nobody else', () => {
  const room = makeRoom('memory', 100);
  const lost: string[] = [];
  const enter = (key: string, name: string) => room.enter(key, () => lost.push(name));
  const [small, large] = [enter('flood', 'small'), enter('flood', 'large')];
  expect([small.take(10), large.take(80)]).toEqual([true, true]);
  const clinic = enter('clinic', 'clinic');
  // This makes 120 of 100. The 10 that flood holds beside its largest place don't cover the 20 too
  // many, so the largest goes.
  expect([clinic.take(30), lost]).toEqual([true, ['large']]);
  // Whoever would hold most comes back later, and nobody loses anything for them.
  expect([enter('flood', 'again').take(80), large.take(1), lost]).toEqual([false, false, ['large']]);
  clinic.leave();
  clinic.leave();
  expect([enter('other', 'other').take(90), small.take(0), lost]).toEqual([true, true, ['large']]);
  // Of equal ones, the oldest goes.
  const equal = ['first', 'second', 'third'].map((name) => enter('equal', name).take(30));
  expect([equal, lost]).toEqual([
    [true, true, true],
    ['large', 'other'],
  ]);
  // Of its 120, equal holds 90 beside its newest place. That one is spared, and the oldest of the
  // others goes.
  expect([enter('equal', 'fourth').take(30), lost.at(-1)]).toEqual([true, 'first']);
});

it('spares an import while somebody holds much in many places, but not at the cost of those who hold little', () => {
  const room = makeRoom('memory', 100);
  const lost: string[] = [];
  const enter = (key: string, name: string) => room.enter(key, () => lost.push(name));
  for (const name of ['first', 'second', 'third']) enter('flood', name).take(15);
  // There are 25 too many, and flood holds 30 beside its largest place. So two of its places go,
  // though the import is far larger.
  expect([enter('clinic', 'import').take(80), lost]).toEqual([true, ['first', 'second']]);
  expect([enter('clinic', 'save').take(5), enter('flood', 'again').take(10), lost.length]).toEqual([true, false, 2]);
  // Now clinic has the most beside its largest place: 5, which is more than 100 / 32, so its save
  // goes and the import stays.
  expect([enter('colleagues', 'one').take(2), enter('colleagues', 'two').take(2)]).toEqual([true, true]);
  expect(lost.splice(0)).toEqual(['first', 'second', 'save']);
  // The 2 that colleagues hold beside their largest place are less than 100 / 32, so the import
  // goes after all.
  expect([enter('other', 'other').take(2), lost]).toEqual([true, ['import']]);
});

it('takes room for arrivals back from what has come to a standstill, unless one key has more than half', () => {
  const room = makeRoom('memory', 100, { isForArrivals: true });
  const lost: string[] = [];
  const enter = (name: string) => room.enter(name, () => lost.push(name));
  const [large, slow, stopped] = ['large', 'slow', 'stopped'].map(enter);
  for (const place of [large, slow, stopped, slow, large]) place?.take(20);
  // With 50, large has no more than half, so the place that hasn't grown for longest goes.
  expect([large?.take(10), slow?.take(1), lost]).toEqual([true, true, ['stopped']]);
  // With 60, greedy has more than half, and loses its own place instead of large's.
  expect([enter('greedy').take(60), lost]).toEqual([false, ['stopped']]);
});
