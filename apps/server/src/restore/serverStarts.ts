import { createHmac, randomBytes, randomUUID } from 'node:crypto';
import { sameText } from '../auth/sameText.ts';
import { perStore } from '../store/perStore.ts';
import type { Store } from '../store/store.ts';
import { COPIED_AT } from './copyServer.ts';
import { formerServerOf } from './formerServer.ts';

/** The key that signs what devices show to the server later. It is in the database, so a copy has the same. */
export const streamKeyOf = ({ remember }: Pick<Store, 'remember'>): Buffer =>
  Buffer.from(
    remember('stream_key', () => randomBytes(32).toString('base64url')),
    'base64url',
  );

const SEPARATOR = '.';
const END = 'end of ';
/** More than any server writes. */
const OPERATIONS_PER_MS = 1000;

const inSeconds = (time: number) => Math.floor(time / 1000);

/**
 * Notes every start of the server, with the last operation before it, and every end that was no crash. Devices name the
 * starts that they have met, so the server notices once it is restored: they name one that it has never heard of, or
 * operations that it no longer has. Anybody could claim that. So starts are signed, and no device is believed to know
 * more than the server of a run whose end was noted.
 *
 * How a restored server gets back what it has lost since its copy:
 * 1. `copyServer` makes the copy, with its time, while people work.
 * 2. The server starts with it. `formerServer` keeps back reminders that the former one may have sent.
 * 3. Each device meets the new start before it connects (`restoreServer` in the application), and asks `findGap`.
 *    A session that began after the copy opens again by its token (`lostSessions`).
 * 4. It sends all rows that came to it after the copy (`restoreRows`), parents first; members have `restoreMember`. Where
 *    colleagues have changed a row since, `mergeRow` keeps the later value of each column.
 * 5. It sends its own deletions again (`restoreDeletions`). `deletedRows` keeps others from undoing them later.
 * 6. Only then does it connect, and drops what the server doesn't have. Photos follow by themselves (`objects`).
 */
export const serverStarts = perStore((store) => {
  const { sqlite } = store;
  const sign = (id: string) =>
    [id, createHmac('sha256', streamKeyOf(store)).update(id).digest('base64url')].join(SEPARATOR);
  const insert = sqlite.prepare<[string, number, number | null]>(
    `insert into server_starts (id, operation, noted_at, known_until)
     select ?, coalesce((select seq from sqlite_sequence where name = 'sync_operations'), 0), ?, ?`,
  );
  // Only a copy has this value, until a server is started with it.
  const copiedAt = sqlite
    .prepare<[], string>(`delete from server_values where name = '${COPIED_AT}' returning value`)
    .pluck()
    .get();
  const hasUnsigned = sqlite.prepare("select max(id like '%.%') = 0 from server_starts").pluck().get() === 1;
  // A copy that was made by hand doesn't tell its time: then that of the last end, or of the last device that was there.
  const findLastTime = sqlite
    .prepare<[], number | null>(`
      select max(at) from (
        select noted_at as at from server_starts union all select max(renewed_at, coalesce(seen_at, 0)) from sessions
      )
    `)
    .pluck();
  const current = sign(randomUUID());
  const knownUntil = copiedAt ? inSeconds(Date.parse(copiedAt)) : (findLastTime.get() ?? null);
  const currentNumber = Number(insert.run(current, inSeconds(Date.now()), knownUntil).lastInsertRowid);
  // No two runs share numbers of operations, also if one was lost. What a device has applied of that one would else hide
  // changes of this one: its engine skips numbers below the last that it has applied.
  sqlite
    .prepare("update sqlite_sequence set seq = max(seq, cast(? as integer)) where name = 'sync_operations'")
    .run(Date.now() * OPERATIONS_PER_MS);
  if (copiedAt) {
    sqlite.prepare('update server_starts set copied_at = ? where id = ?').run(copiedAt, current);
    formerServerOf(store).noteRestored();
  }
  const findAbsence = sqlite
    .prepare<{ at: number }, 1>('select 1 from server_starts where @at between known_until and noted_at limit 1')
    .pluck();
  const findNumber = sqlite.prepare<[string], number>('select number from server_starts where id = ?').pluck();
  const setMet = sqlite.prepare<[number, string, number]>(
    'update sessions set met_start = ? where id = ? and met_start is not ?',
  );
  const findMet = sqlite.prepare<[string], number | null>('select met_start from sessions where id = ?').pluck();
  const findNext = sqlite.prepare<[number], { id: string; operation: number }>(
    'select id, operation from server_starts where number > ? order by number limit 1',
  );

  /**
   * Whether a start that this database lacks was one of its runs. Earlier builds signed none: theirs are believed
   * during the first run of this one.
   */
  const isOwn = (start: string) => {
    const [id = '', signature] = start.split(SEPARATOR);
    return signature === undefined ? hasUnsigned : sameText(start, sign(id));
  };

  const findCopiedAt = sqlite
    .prepare<[], string>('select copied_at from server_starts where copied_at is not null order by number desc limit 1')
    .pluck();

  const findEarlier = sqlite
    .prepare<[string], number>(
      `select 1 from server_starts where id in (select value from json_each(?))
         and number < (select max(number) from server_starts where copied_at is not null)`,
    )
    .pluck();

  return {
    current,
    /** Whether a device has met the server before it was restored last. */
    isFromBeforeRestore: (known: readonly string[]): boolean => findEarlier.get(JSON.stringify(known)) !== undefined,
    /** The time of the copy with which the server was started last, if `copyServer` made it. */
    copiedAt: (): string | null => findCopiedAt.get() ?? null,
    /**
     * Whether no server ran with this database at that time, in seconds, as between a copy and the start with it. What
     * is genuine and of that time comes from a server that was lost.
     */
    hadNone: (at: number): boolean => findAbsence.get({ at }) !== undefined,
    /** To be called when nothing more will be written. */
    noteEnd: (): void => void insert.run(END + current, inSeconds(Date.now()), null),
    /**
     * Notes that a session's device has met this start. Devices with earlier builds may forget it when the power goes,
     * though they keep what came after it. The note is on the disk before any later row, and needs no wait of its own.
     */
    noteMet: (sessionId: string): void =>
      void store.aheadOfDisk(() => setMet.run(currentNumber, sessionId, currentNumber)),
    /**
     * The last operation that a session's device has in common with the server; null when the server lacks nothing of
     * what the device has. `known`: the starts that the device has met, the last one first.
     */
    findGap: (known: readonly string[], lastOperation: number, sessionId: string): number | null => {
      const numbers = known.map((id) => findNumber.get(id));
      const common = Math.max(0, findMet.get(sessionId) ?? 0, ...numbers.map((number = 0) => number));
      const next = findNext.get(common);
      const end = common === 0 ? 0 : (next?.operation ?? lastOperation);
      const hasLost =
        numbers[0] === undefined
          ? known.some((id, index) => numbers[index] === undefined && isOwn(id))
          : end < lastOperation && !next?.id.startsWith(END);
      return hasLost ? end : null;
    },
    /** Whether the server has whatever came to a device up to this operation. `start`: the last one that it has met. */
    hasAll: (start: string, lastOperation: number): boolean => {
      const number = findNumber.get(start);
      if (number === undefined) return false;
      const next = findNext.get(number);
      return !next || lastOperation <= next.operation;
    },
  };
});
