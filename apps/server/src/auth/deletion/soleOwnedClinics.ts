import type { Services } from '../../services.ts';
import { isOnlyOwner, otherOwners } from '../../team/owners.ts';

export type SoleOwnedClinic = {
  id: string;
  name: string;
  otherMemberCount: number;
  /** There are other owners, but all of them leave as well: the clinic goes with the last one. */
  isLeftByAll: boolean;
};

/** The clinics in which no owner stays once this user is gone. */
export const soleOwnedClinics = (services: Pick<Services, 'rows' | 'store'>, userId: string): SoleOwnedClinic[] => {
  const { rows } = services;
  return rows
    .find('user_organization_associations', { user_id: userId, disabled_at: null })
    .filter((membership) => isOnlyOwner(services, membership))
    .flatMap((membership) => {
      const { organization_id } = membership;
      const clinic = organization_id ? rows.read('organizations', organization_id) : undefined;
      if (!clinic) return [];
      const { length } = rows.find('user_organization_associations', { organization_id, disabled_at: null });
      const isLeftByAll = otherOwners(rows, membership).length > 0;
      return [{ id: clinic.id, name: clinic.name ?? '', otherMemberCount: length - 1, isLeftByAll }];
    });
};
