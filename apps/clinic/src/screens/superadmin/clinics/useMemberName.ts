import type { ClinicMember } from '@quorvelane/superadmin-db/answers';
import { useFormattedPhoneNumber } from '#/components/phone/PhoneNumber';
import { userName } from '../users/userName';

/** What a member is called, in lists where everybody needs a name. */
export const useMemberName = () => {
  const formatPhone = useFormattedPhoneNumber();
  return (member: ClinicMember): string =>
    userName(member) || member.email || (member.phone && formatPhone(member.phone)) || 'بلا اسم';
};
