import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

type Count = () => Promise<number>;

/** How many of a member's invitations end with their membership: the device knows only those that they sent. */
export const invitesClosedByDisabling = ({ fromServer, fromDevice }: Record<'fromServer' | 'fromDevice', Count>) =>
  fromServer()
    .catch(fromDevice)
    .catch(() => 0);

export const countPendingInvites = async (
  db: Kysely<ClinicDatabase>,
  { organizationId, userId, now }: { organizationId: string; userId: string; now: Date },
): Promise<number> => {
  const { count } = await db
    .selectFrom('user_organization_invites')
    .select(({ fn }) => fn.countAll<number>().as('count'))
    .where('organization_id', '=', organizationId)
    .where('inviter_user_id', '=', userId)
    .where('status', '=', 'pending')
    .where('expires_at', '>', now.toISOString())
    .executeTakeFirstOrThrow();
  return count;
};
