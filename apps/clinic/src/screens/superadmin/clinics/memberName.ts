import type { ClinicMember } from '@quorvelane/superadmin-db/answers';
import { userName } from '../users/userName';

/** What a member is called, in lists where everybody needs a name. */
export const memberName = (member: ClinicMember): string =>
  userName(member) || member.email || member.phone || 'بلا اسم';
