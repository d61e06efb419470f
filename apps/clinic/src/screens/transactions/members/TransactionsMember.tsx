import { useLiveSuspenseQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { AccountNotFound } from '../accounts/AccountNotFound';
import { createBuildMemberDetailsQuery } from './createBuildMemberDetailsQuery';
import { MemberAccessGate } from './MemberAccessGate';
import { TransactionsMemberContent } from './TransactionsMemberContent';

/** A member's account. Members of other clinics aren't shown: the viewer's rights are those in the selected clinic. */
export function TransactionsMember({ memberId }: { memberId: string }) {
  const { organizationId } = useOrganization();
  const {
    data: [member],
  } = useLiveSuspenseQuery(createBuildMemberDetailsQuery(memberId), 'member:page');
  if (member?.organization_id !== organizationId) return <AccountNotFound name="العضو" />;
  return (
    <MemberAccessGate member={member}>
      <TransactionsMemberContent member={member} />
    </MemberAccessGate>
  );
}
