/*
 * Turns a short description of a clinic into row changes: the organization, its preferences and
 * one association per team member. The ids of the latter two are derived from the clinic's id, so
 * one user can belong to several clinics with a row in each.
 */
import { stableId } from '../store/stableId.ts';
import type { RowChange } from '../sync/applyChange.ts';

type SmallClinic = {
  id: string;
  name: string;
  city: string;
  at: string;
  team: readonly (readonly [userId: string, roles: readonly string[]])[];
};

/** A clinic with its team and nothing else; no patient is ever told anything from there. */
export const smallClinic = ({ id, name, city, at, team }: SmallClinic): RowChange[] => {
  // One moment for all rows, so nobody appears to have joined later than the clinic began.
  const times = { created_at: at, updated_at: at };
  return [
    {
      table: 'organizations',
      id,
      row: {
        name,
        city,
        country: 'SY',
        timezone: 'Asia/Damascus',
        locale: 'ar_SY',
        show_public_treatment_types: 1,
        simulation: 'demo',
        ...times,
      },
    },
    {
      table: 'organization_preferences',
      id: stableId(id, 'preferences'),
      row: { organization_id: id, enabled_currencies: '["SYP_adjusted2026","USD"]', ...times },
    },
    ...team.map(
      ([user_id, roles]): RowChange<'user_organization_associations'> => ({
        table: 'user_organization_associations',
        id: stableId(id, user_id),
        row: { organization_id: id, user_id, roles: JSON.stringify(roles), ...times },
      }),
    ),
  ] as RowChange[];
};
