/*
 * Keeps the usage events that applications report in one table of the store, trimmed to the
 * newest. Adding skips an event that the table already holds and then trims, both in one
 * transaction. Reading takes the newest rows but returns them oldest first, and properties are
 * stored as JSON text in between.
 */
import { perStore } from '../store/perStore.ts';

export type UsageEvent = {
  /** Made by the sender, so that a retry after a lost answer is recognised as a duplicate (idempotency key). */
  uuid: string;
  event: string;
  distinct_id: string;
  timestamp: string;
  properties: Record<string, unknown>;
};

const KEPT_EVENTS = 5000;

/** What the applications reported, newest last. */
export const usageEventsOf = perStore(({ sqlite, transaction }) => {
  const insert = sqlite.prepare(
    'insert or ignore into usage_events (uuid, event, distinct_id, timestamp, properties) values (?, ?, ?, ?, ?)',
  );
  // Counts back from the highest id and not by rows: at a highest id of 5200, ids up to 200 go. On
  // an empty table the maximum is null and nothing is deleted.
  const forget = sqlite.prepare('delete from usage_events where id <= (select max(id) from usage_events) - ?');
  const select = sqlite.prepare<[number], Record<keyof UsageEvent, string>>(
    `select uuid, event, distinct_id, timestamp, properties
     from (select * from usage_events order by id desc limit ?) order by id`,
  );

  return {
    add: (events: readonly UsageEvent[]) => {
      transaction(() => {
        for (const { uuid, event, distinct_id, timestamp, properties } of events) {
          insert.run(uuid, event, distinct_id, timestamp, JSON.stringify(properties));
        }
        forget.run(KEPT_EVENTS);
      });
    },
    last: (count = KEPT_EVENTS): UsageEvent[] =>
      select.all(count).map((row) => ({ ...row, properties: JSON.parse(row.properties) })),
  };
});
