import type { ClinicMember } from '@quorvelane/superadmin-db/answers';
import { useFormattedPhoneNumber } from '#/components/phone/PhoneNumber';
import { userName } from '../users/userName';

/** A member's name, or else their e-mail address or phone number. */
export const useMemberName = () => {
  const formatPhone = useFormattedPhoneNumber();
  return (member: ClinicMember): string =>
    userName(member) || member.email || (member.phone && formatPhone(member.phone)) || 'بلا اسم';
};
