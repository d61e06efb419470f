import { useLiveSuspenseQuery } from '#/library/data/liveQueries';
import { useOrganization } from '#/library/user/organizationContext';
import { createBuildMemberDetailsQuery } from './createBuildMemberDetailsQuery';
import { MemberAccessGate } from './MemberAccessGate';
import { TransactionsMemberContent } from './TransactionsMemberContent';

/** A member of another clinic is not found: what the viewer may do counts for the selected one alone. */
export function TransactionsMember({ memberId }: { memberId: string }) {
  const { organizationId } = useOrganization();
  const {
    data: [member],
  } = useLiveSuspenseQuery(createBuildMemberDetailsQuery(memberId), 'member:page');
  if (member?.organization_id !== organizationId) return null;
  return (
    <MemberAccessGate member={member}>
      <TransactionsMemberContent member={member} />
    </MemberAccessGate>
  );
}
