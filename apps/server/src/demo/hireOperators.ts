import type { PlatformRole } from '@quorvelane/domain/platformPermissions';
import { factorsOf } from '../auth/secondFactors/factors.ts';
import { setPlatformRoles } from '../operators/platformGrants.ts';
import type { Services } from '../services.ts';
import type { Colleague } from './content/people.ts';
import { emailOf, introduce, openAccounts } from './team.ts';

/** Those who run the service. They work in no clinic, and enter by a code to their phone. */
const OPERATORS: readonly (Colleague & { role: PlatformRole; phone: string })[] = [
  {
    key: 'platform-owner',
    first_name: 'نادر',
    last_name: 'الأتاسي',
    gender: 'm',
    roles: [],
    role: 'superadmin_owner',
    phone: '963944500001',
  },
  {
    key: 'platform-reseller',
    first_name: 'هادي',
    last_name: 'سالم',
    gender: 'm',
    roles: [],
    role: 'superadmin_reseller',
    phone: '963944500002',
  },
  {
    key: 'platform-support',
    first_name: 'مرام',
    last_name: 'درويش',
    gender: 'f',
    roles: [],
    role: 'superadmin_support',
    phone: '963944500003',
  },
];

export const operatorEmails = OPERATORS.map(emailOf);

export const hireOperators = async (services: Services): Promise<void> => {
  const { accounts, store } = services;
  const fresh = OPERATORS.filter((operator) => !accounts.findAccount({ email: emailOf(operator) }));
  if (fresh.length === 0) return;
  const users = await openAccounts(services, fresh);
  store.transaction(() => {
    introduce(services, fresh, users);
    for (const [index, { role, phone }] of fresh.entries()) {
      const userId = users[index] as string;
      const factors = factorsOf(store);
      const details = { account_id: userId, type: 'phone', friendly_name: null, secret: null } as const;
      factors.markVerified(factors.enroll({ ...details, phone }));
      setPlatformRoles(services, userId, [role]);
    }
  });
};
