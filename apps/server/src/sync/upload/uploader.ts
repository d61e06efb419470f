import { RefusalCode, type StoredValue } from '@quorvelane/domain/upload';
import { type MemberRights, rightsOf } from '../../rights/rightsOf.ts';
import type { Services } from '../../services.ts';
import { perStore } from '../../store/perStore.ts';

export type Uploader = {
  userId: string;
  /** The rows are ones that the server has lost, and may be other people's. */
  restores: boolean;
  /** When the transaction arrived, later for each: what a device with a wrong clock sends keeps its order. */
  arrivedAt: string;
  /** What the uploader may do in the clinic; a refusal's reason when that is nothing. */
  rightsIn(organizationId: string): MemberRights | { code: RefusalCode; reason: string };
  /** The author to store for a row. `was` is the stored one, undefined for a new row. */
  authorOf(organizationId: string | undefined, sent: StoredValue, was: StoredValue | undefined): StoredValue;
};

const arrivalsOf = perStore(() => {
  let last = 0;
  return {
    next: (): string => {
      last = Math.max(Date.now(), last + 1);
      return new Date(last).toISOString();
    },
  };
});

/** The uploader's rights, looked up once for each clinic of a transaction. */
export const makeUploader = ({ store, rows }: Services, userId: string, restores = false): Uploader => {
  const known = new Map<string, ReturnType<Uploader['rightsIn']>>();

  const lookUp = (organizationId: string): ReturnType<Uploader['rightsIn']> => {
    const rights = rightsOf(rows, userId, organizationId);
    if (rights) return rights;
    const wasMember = rows.find('user_organization_associations', { user_id: userId, organization_id: organizationId });
    return wasMember.length > 0
      ? { code: RefusalCode.Forbidden, reason: 'عضويتك في هذه العيادة معطّلة.' }
      : { code: RefusalCode.OtherClinic, reason: 'لا عضوية لك في هذه العيادة.' };
  };

  const rightsIn: Uploader['rightsIn'] = (organizationId) => {
    const rights = known.get(organizationId) ?? lookUp(organizationId);
    known.set(organizationId, rights);
    return rights;
  };

  return {
    userId,
    restores,
    arrivedAt: arrivalsOf(store).next(),
    rightsIn,
    authorOf: (organizationId, sent, was) => {
      const rights = organizationId ? rightsIn(organizationId) : undefined;
      const own = rights && 'memberId' in rights ? rights : undefined;
      if (!restores) return was === undefined ? (own?.memberId ?? null) : was;
      // Only members who may change colleagues' permissions are believed when they name somebody else as the author.
      const isBelieved = sent === own?.memberId || own?.may('team_member_permissions.write');
      return was ?? (isBelieved ? sent : null);
    },
  };
};
