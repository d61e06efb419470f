import type { PlatformPermission } from '@quorvelane/domain/platformPermissions';
import type { AccountRefusals } from '@quorvelane/superadmin-db/answers';
import { ApiError } from '../procedures/ApiError.ts';
import type { Operator } from '../procedures/base.ts';
import type { Services } from '../services.ts';
import { demandBannable } from './demandBannable.ts';
import { demandOwnPerson } from './demandOwnPerson.ts';
import { demandWayIn } from './demandWayIn.ts';

/** What an operator with the right to change accounts may still not do with this one, and why. */
export const refusalsFor = (services: Services, caller: Operator, userId: string): AccountRefusals => {
  const refusalOf = (permissions: PlatformPermission[], demand: typeof demandWayIn) => {
    // Whoever lacks the right learns nothing of the account by this.
    if (!permissions.some((permission) => caller.checker.can(permission))) return null;
    try {
      demand(services, caller, userId);
      return null;
    } catch (error) {
      if (error instanceof ApiError) return error.message;
      throw error;
    }
  };
  return {
    name: refusalOf([{ on: 'users', action: 'update' }], demandOwnPerson),
    waysIn: refusalOf(
      [
        { on: 'identifiers', action: 'update' },
        { on: 'passwords', action: 'reset' },
      ],
      demandWayIn,
    ),
    ban: refusalOf([{ on: 'users', action: 'ban' }], demandBannable),
  };
};
