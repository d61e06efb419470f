import { perStore } from '../store/perStore.ts';
import type { Invite } from './invitesFor.ts';

/** The parts of an invitation that members set. Somebody who has read the code counts as one who set it. */
type InvitePart = 'email' | 'phone' | 'permissions' | 'code';

/**
 * Who set what in the invitations. The server needs it to let nobody hand out more than they could grant, and keeps it
 * to itself.
 */
export const inviteSettersOf = perStore(({ sqlite }) => {
  const select = sqlite
    .prepare<[string, InvitePart], string>('select user_id from invite_setters where invite_id = ? and part = ?')
    .pluck();
  const selectInvites = sqlite
    .prepare<[string], string>('select distinct invite_id from invite_setters where user_id = ?')
    .pluck();
  const insert = sqlite.prepare('insert or ignore into invite_setters values (?, ?, ?)');
  const removePart = sqlite.prepare('delete from invite_setters where invite_id = ? and part = ?');
  const removeAll = sqlite.prepare('delete from invite_setters where invite_id = ?');

  const add = (inviteId: string, part: InvitePart, userId: string): void => void insert.run(inviteId, part, userId);

  return {
    /** Notes the sender of a new invitation as the one who set all of its parts. */
    noteSender: ({ id, inviter_user_id, invited_email, invited_phone, code }: Invite): void => {
      if (!inviter_user_id) return;
      add(id, 'permissions', inviter_user_id);
      if (invited_email) add(id, 'email', inviter_user_id);
      if (invited_phone) add(id, 'phone', inviter_user_id);
      if (code) add(id, 'code', inviter_user_id);
    },
    of: (inviteId: string, part: InvitePart): string[] => select.all(inviteId, part),
    invitesOf: (userId: string): string[] => selectInvites.all(userId),
    /** Replaces all who have set the part by this user, or by nobody. */
    set: (inviteId: string, part: InvitePart, userId: string | null): void => {
      removePart.run(inviteId, part);
      if (userId) add(inviteId, part, userId);
    },
    add,
    forget: (inviteId: string): void => void removeAll.run(inviteId),
  };
});
