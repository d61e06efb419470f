import { parseRoles } from '@quorvelane/domain/permissions';
import type { StoredRow } from '@quorvelane/domain/tables';
import { roleSetKey } from '@quorvelane/domain/teamPolicies';
import { userMetadataOf } from '../auth/userMetadata.ts';
import { inSteps } from '../jobs/inSteps.ts';
import { completeOnboarding } from '../onboarding/completeOnboarding.ts';
import type { Services } from '../services.ts';
import { copiedPeopleOf } from './copiedPeople.ts';
import type { Disguise } from './makeDisguise.ts';

type Member = StoredRow<'user_organization_associations'>;

/** Chooses one active member for each set of roles in the clinic: people want to see the copy with each of them. */
const pickSignIns = (members: readonly Member[]): Map<string, Member> => {
  const signIns = new Map<string, Member>();
  for (const member of members) {
    const roles = roleSetKey(parseRoles(member.roles));
    if (roles && !member.disabled_at && !signIns.has(roles)) signIns.set(roles, member);
  }
  return signIns;
};

/** An address such as "nadir+doctor-3f9a21@example.test": its mail arrives at "nadir@example.test". */
const addressOf = (email: string, roles: string, userId: string): string => {
  const at = email.lastIndexOf('@');
  const own = email.slice(0, at).replace(/\+.*$/, '');
  return `${own}+${roles.replaceAll(',', '-')}-${userId.slice(-6)}${email.slice(at)}`;
};

/** Makes up the members of a copied clinic. Only those whom `pickSignIns` has chosen get an account. */
export const addPeople = async (
  { accounts, rows, store }: Services,
  {
    jobId,
    organizationId,
    email,
    signal,
  }: { jobId: string; organizationId: string; email: string; signal: AbortSignal },
  disguise: Disguise,
): Promise<void> => {
  const people = copiedPeopleOf(store);
  const members = rows
    .find('user_organization_associations', { organization_id: organizationId })
    .sort((one, other) => `${one.created_at} ${one.id}`.localeCompare(`${other.created_at} ${other.id}`));
  const signIns = new Map([...pickSignIns(members)].map(([roles, { id }]) => [id, roles]));
  const now = new Date().toISOString();

  await inSteps(store, signal, members, ({ id, user_id: sourceId }) => {
    if (!sourceId) return;
    const userId = disguise.id(sourceId);
    const roles = signIns.get(id);
    const address = roles ? addressOf(email, roles, userId) : null;
    // False for somebody who also works in another clinic of the same copy, and was added with that.
    if (!people.add({ job_id: jobId, user_id: userId, email: address, roles: roles ?? '' })) return;
    if (address) {
      accounts.addAccount({ id: userId, email: address, confirmed: true });
      userMetadataOf(store).merge(userId, { terms_accepted_at: now });
      completeOnboarding({ rows, store }, userId);
    }
    const [profile] = rows.find('user_profiles', { user_id: sourceId });
    rows.write('user_profiles', {
      id: rows.find('user_profiles', { user_id: userId })[0]?.id ?? disguise.id(`profile ${sourceId}`),
      user_id: userId,
      first_name: disguise.firstName(sourceId, profile?.gender),
      last_name: disguise.lastName(sourceId),
      gender: profile?.gender ?? null,
      title: profile?.title ?? null,
      created_at: now,
      updated_at: now,
    });
  });
};
