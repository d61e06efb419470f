import { createHash, randomBytes } from 'node:crypto';
import { perStore } from '../store/perStore.ts';

/** Whose token it is, and from which clinic they ask. */
export type WidgetUser = {
  userId: string;
  /** The sign-in that got the token, which ends with it. */
  sessionId: string;
  organizationId: string | null;
};

/** Each tab of a browser may use a token of its own. */
const KEPT_FOR_EACH_SESSION = 20;

const hashOf = (token: string) => createHash('sha256').update(token).digest('hex');

/** The tokens with which people's devices talk to the helpdesk. */
export const widgetTokensOf = perStore(({ sqlite, transaction }) => {
  const insert = sqlite.prepare('insert into helpdesk_tokens values (?, ?, ?, ?)');
  const select = sqlite.prepare<[string], string>('select holder from helpdesk_tokens where hash = ?').pluck();
  const removeOld = sqlite.prepare<{ session_id: string }>(`
    delete from helpdesk_tokens where session_id = @session_id and rowid <= (
      select rowid from helpdesk_tokens where session_id = @session_id
      order by rowid desc limit 1 offset ${KEPT_FOR_EACH_SESSION}
    )
  `);
  const removeEnded = sqlite.prepare(`
    delete from helpdesk_tokens
    where user_id = ? and session_id not in (select id from sessions where end_reason is null)
  `);
  const removeOfUser = sqlite.prepare('delete from helpdesk_tokens where user_id = ?');

  return {
    issue: (user: WidgetUser): string => {
      const token = randomBytes(32).toString('base64url');
      transaction(() => {
        insert.run(hashOf(token), user.sessionId, user.userId, JSON.stringify(user));
        removeOld.run({ session_id: user.sessionId });
        removeEnded.run(user.userId);
      });
      return token;
    },
    /** Also finds tokens whose sign-in has ended meanwhile: `widgetUserOf` checks that. */
    read: (token: string): WidgetUser | undefined => {
      const holder = select.get(hashOf(token));
      return holder === undefined ? undefined : (JSON.parse(holder) as WidgetUser);
    },
    forgetUser: (userId: string): void => void transaction(() => removeOfUser.run(userId)),
  };
});
