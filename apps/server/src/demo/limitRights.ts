/*
 * Narrows what the assistant and the receptionist may do by comparing a list of wanted rights with
 * the defaults of their roles. Just the differences are stored, as overrides that allow or deny. A
 * mark in the store makes this happen once, and it is set in the same transaction as the
 * overrides, so that one doesn't stay without the other.
 */
import {
  allPermissions,
  isRoleDefault,
  type PermissionKey,
  parseRoles,
  permissionKey,
} from '@quorvelane/domain/permissions';
import type { Services } from '../services.ts';
import { stableId } from '../store/stableId.ts';
import { applyChange } from '../sync/applyChange.ts';
import { emailOf } from './team.ts';

/** Patients, appointments and tasks: neither money nor treatments. */
const FRONT_DESK: readonly PermissionKey[] = [
  'patients.view',
  'patients.add',
  'patients.edit',
  'patients.archive',
  'own_appointments.read',
  'own_appointments.add',
  'own_appointments.edit',
  'own_appointments.cancel_or_restore',
  'non_own_appointments.read_basic',
  'non_own_appointments.read_extra',
  'non_own_appointments.add',
  'non_own_appointments.edit',
  'non_own_appointments.cancel_or_restore',
  'non_own_treatments.read_basic',
  'own_tasks.read',
  'own_tasks.add',
  'own_tasks.edit',
  'own_tasks.delete',
  'non_own_tasks.read',
  'non_own_tasks.add',
  'non_own_tasks.edit',
  'non_own_tasks.delete',
  'treatment_types.view',
  'patient_labels.view',
  'treatment_labels.view',
  'chairs.read',
  'patient_intake_forms.read',
  'treatment_forms.read',
  'organization_settings.view',
  'labs.view',
];

/** The clinic gives its assistants less than the role does. */
const RIGHTS: Readonly<Record<string, readonly PermissionKey[]>> = {
  assistant: FRONT_DESK,
  // She tells patients what they owe, and takes their money for whichever doctor.
  receptionist: [
    ...FRONT_DESK,
    'non_own_treatments.read_extra',
    'non_own_transactions.read',
    'non_own_transactions.add',
    'non_own_transactions.write',
    'non_own_transactions.delete',
    'wallets.read',
  ],
};

/** Once for each database: whoever tries out the team's permissions keeps what they chose. */
export const limitRights = (services: Services, clinicId: string, now: Date): void => {
  const { accounts, rows, store } = services;
  const at = now.toISOString();
  store.transaction(() => {
    // Must come before any override is touched: if the mark was there already, changes that
    // somebody made since then would be overwritten.
    if (!store.replace('demo_rights', 'limited')) return;
    for (const [key, rights] of Object.entries(RIGHTS)) {
      // The keys of RIGHTS are also the keys from which the team's email addresses are made, so
      // both must match.
      const user_id = accounts.findAccount({ email: emailOf({ key }) })?.id;
      const own = { organization_id: clinicId, user_id };
      const membership = user_id && rows.find('user_organization_associations', own)[0];
      // Without an account or a membership in this clinic there is nobody to limit.
      if (!membership) continue;
      const roles = parseRoles(membership.roles);
      // Goes through all permissions and not just the listed ones, since a right that the role
      // gives and the list lacks has to be denied.
      for (const { on, action } of allPermissions) {
        const right = permissionKey({ on, action }) as PermissionKey;
        const id = stableId('demo', clinicId, key, right);
        const isAllowed = rights.includes(right);
        // A right that is both listed and given by the role needs no override, nor does one that
        // is neither. If the role gives it but the list lacks it, false differs from true and a
        // deny is written.
        const isAsUsual = isAllowed === isRoleDefault(roles, { on, action });
        const row = { ...own, on, action, effect: isAllowed ? 'allow' : 'deny', created_at: at, updated_at: at };
        // Null removes an override with this id. The id is built from clinic, member and right, so
        // each right has at most one such row.
        applyChange(services, null, { table: 'permission_overrides', id, row: isAsUsual ? null : row });
      }
    }
  });
};
