import { createHash } from 'node:crypto';

/** The same UUID for the same parts: rows that the server makes again keep their identity on the devices. */
export const stableId = (...parts: string[]): string => {
  const hex = createHash('sha256').update(JSON.stringify(parts)).digest('hex');
  return `${hex.slice(0, 8)}-${hex.slice(8, 12)}-8${hex.slice(13, 16)}-8${hex.slice(17, 20)}-${hex.slice(20, 32)}`;
};

const TIME_LENGTH = 'xxxxxxxx-xxxx'.length;

/** A stable id that begins like `id`, so that both rows lie together in the database: see `timedId`. */
export const stableIdBeside = (id: string, ...parts: string[]): string =>
  id.slice(0, TIME_LENGTH) + stableId(id, ...parts).slice(TIME_LENGTH);
