import {
  type BlockedDomain,
  blockDomainSchema,
  checkDomainSchema,
  type DomainCheckResult,
  listDomainsSchema,
  type SignupGateStatus,
  setGateModeSchema,
  type UnblockDomainResult,
  unblockDomainSchema,
} from '@quorvelane/superadmin-db/signUpGate';
import { ApiError } from '../ApiError.ts';
import { operator, router } from '../base.ts';

const pending = (): never => {
  throw new ApiError('NOT_FOUND');
};

export const signupGateRouter = router({
  status: operator('signupGate.status').query((): SignupGateStatus => pending()),
  listDomains: operator('signupGate.listDomains')
    .input(listDomainsSchema)
    .query((): { data: BlockedDomain[] } => pending()),
  checkDomain: operator('signupGate.checkDomain')
    .input(checkDomainSchema)
    .query((): DomainCheckResult => pending()),
  setMode: operator('signupGate.setMode')
    .input(setGateModeSchema)
    .mutation((): void => pending()),
  blockDomain: operator('signupGate.blockDomain')
    .input(blockDomainSchema)
    .mutation((): void => pending()),
  unblockDomain: operator('signupGate.unblockDomain')
    .input(unblockDomainSchema)
    .mutation((): UnblockDomainResult => pending()),
});
