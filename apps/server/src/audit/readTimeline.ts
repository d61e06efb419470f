import type { AuditLogRow, AuditTimelinePage } from '@quorvelane/domain/auditEntries';
import { describe, syncedTableNames } from '@quorvelane/domain/tables';
import { ApiError } from '../procedures/ApiError.ts';
import { mayReadAll } from '../rights/readRights.ts';
import type { MemberRights } from '../rights/rightsOf.ts';
import type { Services } from '../services.ts';
import { auditLog } from './auditLog.ts';
import { type EntryAudience, mayReadEntry } from './entryAudience.ts';
import { makeRedactor } from './makeRedactor.ts';

/** The most entries shown of one write: all of an import's thousands would keep everything before it out of reach. */
const MAX_OF_ONE_WRITE = 200;

/**
 * Where a page begins: the newest entry of a write, and the last one that was sent of it, or 0. It holds also when the
 * reader's rights change between two pages. An import that has grown gets other positions, so that no device goes on
 * with a page that it kept.
 */
type Position = { newest: number; last: number };

const readCursor = (cursor: string): Position | undefined => {
  const [, newest, last] = /^(\d{1,15})-(\d{1,15})$/.exec(cursor) ?? [];
  return newest ? { newest: Number(newest), last: Number(last) } : undefined;
};
const writeCursor = ({ newest, last }: Position) => `${newest}-${last}`;

const makeFilter = (reader: MemberRights) => {
  const readsEverything = syncedTableNames.every((table) => mayReadAll(describe(table).read, reader));
  return (audience: EntryAudience) => mayReadEntry(audience, reader, readsEverything);
};

/** One entry; null when there is none, or none for this member. */
export const readEntry = (
  services: Pick<Services, 'store' | 'rows'>,
  reader: MemberRights,
  id: string,
): AuditLogRow | null => {
  const entry = /^\d{1,15}$/.test(id) ? auditLog(services.store).read(Number(id)) : undefined;
  const isReadable = entry?.organization_id === reader.organizationId && makeFilter(reader)(entry);
  return entry && isReadable ? makeRedactor(services, reader)(entry) : null;
};

type Question = { cursor: string | null; limit: number };

const readPage = (
  services: Pick<Services, 'store' | 'rows'>,
  reader: MemberRights,
  { cursor, limit }: Question,
): AuditTimelinePage => {
  const log = auditLog(services.store);
  const start = cursor === null ? { newest: Number.MAX_SAFE_INTEGER, last: 0 } : readCursor(cursor);
  if (!start || (cursor !== null && log.read(start.newest)?.organization_id !== reader.organizationId)) {
    throw new ApiError('BAD_REQUEST', {}, 'تعذّر إكمال سجل التغييرات من هذا الموضع. افتحه من جديد.');
  }

  const mayRead = makeFilter(reader);
  /** The audiences that the member belongs to, each with its newest write that is still to come. */
  let sources = log
    .audiencesOf(reader.organizationId, log.firstOf(start.newest))
    .filter(({ newest }) => newest !== null)
    .filter(mayRead) as { id: number; newest: number }[];

  const redact = makeRedactor(services, reader);
  const page: AuditTimelinePage = { rows: [], nextCursor: null };
  const passedOver: Record<string, number> = {};
  let { last } = start;
  while (sources.length > 0) {
    const write = Math.max(...sources.map((source) => source.newest));
    const involved = sources.filter((source) => source.newest === write);
    if (page.rows.length >= limit) {
      const newest = Math.max(...involved.map(({ id }) => log.lastOf(id, write)));
      return { ...page, passedOver, nextCursor: writeCursor({ newest, last }) };
    }
    const ids = involved
      .flatMap(({ id }) => log.idsOf(id, write, MAX_OF_ONE_WRITE))
      .sort((a, b) => a - b)
      .slice(0, MAX_OF_ONE_WRITE);
    const left = last > 0 && log.firstOf(last) === write ? ids.filter((id) => id > last) : ids;
    const next = left.slice(0, limit - page.rows.length);
    for (const id of next) {
      const record = log.read(id);
      if (record) page.rows.push(redact(record));
    }
    if (next.length > 0 && ids.length === MAX_OF_ONE_WRITE) {
      const total = involved.reduce((sum, { id }) => sum + log.countOf(id, write), 0);
      const batchId = page.rows.at(-1)?.batch_id;
      if (batchId && total > ids.length) passedOver[batchId] = total - ids.length;
    }
    last = next.length < left.length ? (next.at(-1) ?? last) : 0;
    if (last > 0) continue;
    for (const source of involved) source.newest = log.writeBefore(source.id, write);
    sources = sources.filter((source) => source.newest > 0);
  }
  return { ...page, passedOver };
};

/**
 * A page of the clinic's history as this member may read it: the newest write first, inside it in the order of writing.
 * A write may go on on the next page. What colleagues saved during an import comes before it.
 */
export const readTimeline = (
  services: Pick<Services, 'store' | 'rows'>,
  reader: MemberRights,
  question: Question,
): AuditTimelinePage => auditLog(services.store).reading(() => readPage(services, reader, question));
