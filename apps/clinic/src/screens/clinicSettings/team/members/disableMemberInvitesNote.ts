import { formatCountAr } from '#/utils/arabicCounts';

/** Goes on after the question whether to disable a member: what becomes of the invitations that hang on them. */
export const disableMemberInvitesNote = (count: number, locale: string): string => {
  if (count <= 0) return '';
  const invites = count === 1 ? 'الدعوة' : `الدعوات (${formatCountAr(count, locale)})`;
  return ` وستُغلق ${invites} التي أرسلها أو حدّد صلاحياتها وما زالت قيد الانتظار.`;
};
