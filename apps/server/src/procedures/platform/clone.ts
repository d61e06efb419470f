import {
  type ClonableOrganization,
  type CloneJob,
  cleanupCloneSchema,
  clonableOrganizationsSchema,
  cloneJobSchema,
  startCloneSchema,
} from '@quorvelane/superadmin-db/clones';
import { ApiError } from '../ApiError.ts';
import { operator, router } from '../base.ts';

const pending = (): never => {
  throw new ApiError('NOT_FOUND');
};

export const cloneRouter = router({
  clonableOrganizations: operator('clone.clonableOrganizations')
    .input(clonableOrganizationsSchema)
    .query((): { data: ClonableOrganization[] } => pending()),
  status: operator('clone.status')
    .input(cloneJobSchema)
    .query((): CloneJob => pending()),
  start: operator('clone.start')
    .input(startCloneSchema)
    .mutation((): { jobId: string } => pending()),
  cleanup: operator('clone.cleanup')
    .input(cleanupCloneSchema)
    .mutation((): void => pending()),
});
