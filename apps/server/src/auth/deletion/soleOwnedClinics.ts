import type { Rows } from '../../store/rows.ts';
import { isOwner } from '../../team/owners.ts';

export type SoleOwnedClinic = { id: string; name: string; otherMemberCount: number };

/** The clinics that have no other owner than this user. */
export const soleOwnedClinics = (rows: Rows, userId: string): SoleOwnedClinic[] =>
  rows.find('user_organization_associations', { user_id: userId, disabled_at: null }).flatMap(({ organization_id }) => {
    const clinic = organization_id ? rows.read('organizations', organization_id) : undefined;
    if (!clinic) return [];
    const members = rows.find('user_organization_associations', { organization_id, disabled_at: null });
    const owners = members.filter(isOwner);
    if (owners.length !== 1 || owners[0]?.user_id !== userId) return [];
    return [{ id: clinic.id, name: clinic.name ?? '', otherMemberCount: members.length - 1 }];
  });
