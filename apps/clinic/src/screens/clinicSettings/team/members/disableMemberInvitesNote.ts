import { formatCountAr } from '#/utils/arabicCounts';

/** The sentence about the invitations that disabling a member closes. It follows the question whether to disable. */
export const disableMemberInvitesNote = (count: number, locale: string): string => {
  if (count <= 0) return '';
  const invites = count === 1 ? 'الدعوة' : `الدعوات (${formatCountAr(count, locale)})`;
  return ` وستُغلق ${invites} التي أرسلها أو حدّد صلاحياتها وما زالت قيد الانتظار.`;
};
