/*
 * Decides what the address of a lab shows: a refusal with a way to ask for access, a notice that
 * the lab wasn't found, or its account. The right is checked before the lab, so a member without
 * it gets the same answer whether or not the lab exists.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import { useProtectedNonIdealAction } from '#/components/permissions/useProtectedNonIdealAction';
import { useLiveSuspenseQuery } from '#/library/data/liveQueries';
import { useCan } from '#/library/permissions/useCan';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildLabDetailsQuery } from '#/records/labs/lab/createBuildLabDetailsQuery';
import { AccountNotFound } from '../accounts/AccountNotFound';
import { NoAccess } from '../accounts/NoAccess';
import { LabFinancialContent } from './LabFinancialContent';

const READ_LAB_MONEY: Ability = { on: 'non_own_transactions', action: 'read' };

/**
 * The page of a lab's account. Labs of other clinics aren't shown: the member's rights are those in the selected
 * clinic.
 */
export function TransactionsLab({ labId }: { labId: string }) {
  const { organizationId } = useOrganization();
  const isAllowed = useCan(READ_LAB_MONEY).ok;
  const askForAccess = useProtectedNonIdealAction(READ_LAB_MONEY, { label: '', testID: 'lab-page-request-access' });
  const {
    data: [lab],
  } = useLiveSuspenseQuery(createBuildLabDetailsQuery(labId), 'lab:page');
  // Stands below all the hooks, since React needs them called in the same order on every render.
  if (!isAllowed) return <NoAccess action={askForAccess} />;
  // An unknown id leaves `lab` undefined, which doesn't match the clinic either, so it ends at the
  // same notice as a lab of another clinic.
  if (lab?.organization_id !== organizationId) return <AccountNotFound name="المخبر" />;
  return <LabFinancialContent lab={lab} />;
}
