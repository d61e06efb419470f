import type { ClinicDatabase } from '@quorvelane/domain/tables';
import type { Kysely } from 'kysely';

type Count = () => Promise<number>;

/** How many invitations disabling a member closes. The device's count is a fallback: it has only those they sent. */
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
