import { Text } from '#/components/Text';
import { DoctorFace } from '#/records/team/DoctorFace';
import { getFullName } from '#/utils/getFullName';
import { AccountLink } from './AccountLink';

type Props = {
  id: string;
  user_id: string | null;
  first_name: string | null;
  last_name: string | null;
  /** Whether the member has left the clinic, which may still owe them money. */
  isFormer: boolean;
};

/** A link to a member's account. */
export function OrganizationMemberItem({ id, user_id, isFormer, ...names }: Props) {
  const name = getFullName(names);
  return (
    <AccountLink
      path={`/transactions/members/${id}`}
      main={name || <Text className="text-typography-500">(مجهول الاسم)</Text>}
      sub={isFormer && 'غادر العيادة'}
      media={<DoctorFace userId={user_id} name={name} className="size-6" />}
      testID={`member-account-${id}`}
    />
  );
}
