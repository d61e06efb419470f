/*
 * Sets up the accounts of the service's operators with a phone as second factor, their platform
 * roles and single exceptions to these. Only operators whose email has no account are handled, so
 * a later call leaves the others' roles and overrides as they are. Accounts are opened first,
 * because factors, roles and overrides all hang on the user id.
 */
import type { PlatformPermissionOverride, PlatformRole } from '@quorvelane/domain/platformPermissions';
import { factorsOf } from '../auth/secondFactors/factors.ts';
import { setPlatformOverride, setPlatformRoles } from '../operators/platformGrants.ts';
import type { Colleague } from '../sampleClinics/content/people.ts';
import { introduce } from '../sampleClinics/introduce.ts';
import type { Services } from '../services.ts';
import { emailOf, openAccounts } from './team.ts';

/**
 * `roles` from `Colleague` are those in a clinic and stay empty for operators; what they may do on
 * the platform comes from `platformRoles`.
 */
type DemoOperator = Colleague & {
  platformRoles: readonly PlatformRole[];
  /**
   * Single permissions granted or denied besides the roles, such as a helper who may not delete
   * team members.
   */
  overrides?: readonly PlatformPermissionOverride[];
  /**
   * Digits only, beginning with the country code and without a plus sign.
   */
  phone: string;
};

/** Those who run the service. They work in no clinic, and enter by a code to their phone. */
const OPERATORS: readonly DemoOperator[] = [
  {
    key: 'platform-owner',
    first_name: 'نادر',
    last_name: 'الأتاسي',
    gender: 'm',
    roles: [],
    platformRoles: ['superadmin_owner'],
    phone: '963944500001',
  },
  {
    key: 'platform-reseller',
    first_name: 'هادي',
    last_name: 'سالم',
    gender: 'm',
    roles: [],
    platformRoles: ['superadmin_reseller'],
    phone: '963944500002',
  },
  {
    key: 'platform-support',
    first_name: 'مرام',
    last_name: 'درويش',
    gender: 'f',
    roles: [],
    platformRoles: ['superadmin_support'],
    overrides: [
      { on: 'system_alerts', action: 'read', effect: 'allow' },
      { on: 'system_alerts', action: 'create', effect: 'allow' },
    ],
    phone: '963944500003',
  },
  {
    key: 'platform-helper',
    first_name: 'عمّار',
    last_name: 'الشيخ',
    gender: 'm',
    roles: [],
    platformRoles: ['superadmin_support', 'superadmin_reseller'],
    overrides: [{ on: 'team_members', action: 'delete', effect: 'deny' }],
    phone: '963944500004',
  },
];

export const operatorEmails = OPERATORS.map(emailOf);

export const hireOperators = (services: Services): void => {
  const { accounts, store } = services;
  const fresh = OPERATORS.filter((operator) => !accounts.findAccount({ email: emailOf(operator) }));
  if (fresh.length === 0) return;
  const users = openAccounts(services, fresh);
  store.transaction(() => {
    introduce(services, fresh, users);
    for (const [index, { platformRoles, overrides = [], phone }] of fresh.entries()) {
      // `openAccounts` gets `fresh`, and its result is read by the same index. The cast drops the
      // `undefined` that indexing may add.
      const userId = users[index] as string;
      const factors = factorsOf(store);
      const details = { account_id: userId, type: 'phone', friendly_name: null, secret: null } as const;
      // Marked as verified right after enrolling, since nobody confirms these numbers with a first
      // code.
      factors.markVerified(factors.enroll({ ...details, phone }));
      setPlatformRoles(services, userId, platformRoles);
      for (const override of overrides) setPlatformOverride(services, userId, override);
    }
  });
};
