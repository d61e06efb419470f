import { DAY_MS } from '@quorvelane/domain/durations';
import { perStore } from '../store/perStore.ts';

/** A message that the gateway didn't take when it was tried last. */
export type TurnedAway = {
  id: string;
  tried_at: string;
  /** Since when it is turned away though others are taken: the fault lies with this message. */
  alone_since: string | null;
};

/** What isn't tried any more, mostly since its appointment was changed, is forgotten after a day. */
export const turnedAwayOf = perStore(({ sqlite }) => {
  const select = sqlite.prepare<[string], TurnedAway>('select * from turned_away_messages where id = ?');
  const note = sqlite.prepare<[string, string]>(`
    insert into turned_away_messages (id, tried_at) values (?, ?)
    on conflict do update set tried_at = excluded.tried_at
  `);
  const blame = sqlite.prepare<{ now: string }>(
    'update turned_away_messages set alone_since = @now where tried_at = @now and alone_since is null',
  );
  const remove = sqlite.prepare<[string]>('delete from turned_away_messages where id = ?');
  const forget = sqlite.prepare<[string]>('delete from turned_away_messages where tried_at < ?');
  return {
    find: (id: string) => select.get(id),
    note: (id: string, now: Date) => void note.run(id, now.toISOString()),
    /** Notes that others were taken while those of this look were not. */
    blame: (now: Date) => {
      blame.run({ now: now.toISOString() });
      forget.run(new Date(now.getTime() - DAY_MS).toISOString());
    },
    remove: (id: string) => void remove.run(id),
  };
});
