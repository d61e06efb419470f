/*
 * Tells the user who can add the missing e-mail address or phone number to an invitation. It
 * combines two questions: whether the user may invite people at all, from useInviteAbility, and
 * how much of this invitation they may edit, from inviteEditScope. The answers lead to one
 * variant, which selects both the text and the test ID, so the two can't disagree.
 */
import { parseRoles } from '@quorvelane/domain/permissions';
import MailQuestion from 'lucide-react-native/icons/mail-question-mark';
import type { FocusRef } from '#/components/layers/Modal.types';
import { usePermissionChecker } from '#/library/permissions/permissionChecker';
import { forReader, gendered } from '#/library/user/gendered';
import { useReaderGender } from '#/library/user/useReaderGender';
import { useUser } from '#/library/user/userContext';
import { inviteEditScope } from '#/screens/clinicSettings/team/invites/inviteEditScope';
import { savedInviteFormValues } from '#/screens/clinicSettings/team/invites/inviteMetadata';
import type { InviteRow } from '#/screens/clinicSettings/team/invites/inviteRow';
import { ShareNotice } from './ShareNotice';
import { useInviteAbility } from './useInviteAbility';

/** Texts by who can add a contact: the owner, a colleague with more permissions, or the user, now or later. */
const subtitles = {
  'no-permission': gendered(
    'ليس لها بريد إلكتروني ولا رقم هاتف، ولا تملك صلاحية إضافة أعضاء إلى الفريق. اطلب من مالك العيادة أن يكملها.',
    'ليس لها بريد إلكتروني ولا رقم هاتف، ولا تملكين صلاحية إضافة أعضاء إلى الفريق. اطلبي من مالك العيادة أن يكملها.',
  ),
  others: gendered(
    'ليس لها بريد إلكتروني ولا رقم هاتف، ودورها أو صلاحياتها أكثر مما يمكنك منحه. اطلب من زميل يملك هذه الصلاحيات أن يكملها.',
    'ليس لها بريد إلكتروني ولا رقم هاتف، ودورها أو صلاحياتها أكثر مما يمكنكِ منحه. اطلبي من زميل يملك هذه الصلاحيات أن يكملها.',
  ),
  self: gendered(
    'ليس لها بريد إلكتروني ولا رقم هاتف. اختر «تعديل» في قائمة الدعوات وأضف أحدهما، ثم شاركها.',
    'ليس لها بريد إلكتروني ولا رقم هاتف. اختاري «تعديل» في قائمة الدعوات وأضيفي أحدهما، ثم شاركيها.',
  ),
  later: gendered(
    'ليس لها بريد إلكتروني ولا رقم هاتف. يمكنك إضافة أحدهما لاحقًا، فالعيادة للقراءة فقط الآن.',
    'ليس لها بريد إلكتروني ولا رقم هاتف. يمكنكِ إضافة أحدهما لاحقًا، فالعيادة للقراءة فقط الآن.',
  ),
};

type Props = { invite: InviteRow; organizationId: string; initialFocusRef: FocusRef; onDone: () => void };

/** Shown for an invitation with neither a code nor a contact, by which nobody could join. */
export function NeedsContactNotice({ invite, organizationId, initialFocusRef, onDone }: Props) {
  const { userId } = useUser();
  const checker = usePermissionChecker();
  const { ok, access } = useInviteAbility();
  const gender = useReaderGender();
  // The scope is judged by the roles and form values saved with this invitation, so the same user
  // can have the full scope for one invitation and not for another.
  const scope = inviteEditScope({
    organizationId,
    actorUserId: userId,
    checker,
    roles: parseRoles(invite.roles),
    savedFormValues: savedInviteFormValues(invite.metadata),
  });
  // The order matters, from the widest obstacle to the narrowest. A user without the permission to
  // invite is sent to the owner, even if the scope isn't full either.
  const findVariant = (): keyof typeof subtitles => {
    if (access.kind === 'not_held') return 'no-permission';
    // Anything short of the full scope counts as not being able to complete the invitation, so the
    // user is sent to a colleague with more permissions.
    if (scope !== 'full') return 'others';
    // Here the user has the rights, and `ok` only says whether they can be used now. With full
    // scope but `ok` false, for example, the text promises that a contact can be added later.
    return ok ? 'self' : 'later';
  };
  const variant = findVariant();
  return (
    <ShareNotice
      testID="invite-needs-contact-notice"
      stateTestID={`invite-needs-contact-${variant}`}
      icon={MailQuestion}
      title="لا يمكن مشاركة هذه الدعوة بعد"
      subtitle={forReader(subtitles[variant], gender)}
      initialFocusRef={initialFocusRef}
      primary={{ label: 'حسنًا', onPress: onDone, testID: 'invite-needs-contact-done' }}
    />
  );
}
