/*
 * Renders one invitation of the list, with the state, contact and actions derived from its row.
 * Status and expiry are first reduced to one state, which picks the badge; they also decide which
 * actions are offered. Sharing and editing are handed to the parent by id, while deletion is run
 * from here through `useDeleteInvite`. The badges for permissions move between two places
 * depending on the width of the screen.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import { describeRoles, listGrantDeltasFromFormValues } from '@quorvelane/domain/permissions/grantSummaries';
import { ROLE_OF_MEMBER_AR } from '@quorvelane/domain/permissions/roles';
import CircleX from 'lucide-react-native/icons/circle-x';
import Clock from 'lucide-react-native/icons/clock';
import Hourglass from 'lucide-react-native/icons/hourglass';
import KeyRound from 'lucide-react-native/icons/key-round';
import Pencil from 'lucide-react-native/icons/pencil';
import Share from 'lucide-react-native/icons/share-2';
import Trash from 'lucide-react-native/icons/trash-2';
import { View } from 'react-native';
import { Badge } from '#/components/Badge';
import { HStackWithDividers } from '#/components/HStackWithDividers';
import { IconButton } from '#/components/IconButton';
import { ActionsMenu, type MenuAction } from '#/components/layers/ActionsMenu';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { GrantDeltaBadges } from '#/components/permissions/GrantDeltaBadges';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { Text } from '#/components/Text';
import { useIsMobile } from '#/components/viewport';
import { mergeClasses } from '#/utils/mergeClasses';
import { useContactText } from './edit/useContactText';
import type { InviteMetadata } from './inviteMetadata';
import { type InviteRow, isDeletableInvite, isExpiredInvite } from './inviteRow';
import { isAwaitingCodeInvite } from './share/codeState';
import { useInvitee } from './share/useInvitee';
import { useDeleteInvite } from './useDeleteInvite';

const INVITE: Ability = { on: 'team_members', action: 'add' };
/** Requires the same permission as `INVITE`, and a connection. */
const CHANGE_INVITES: Ability = { on: 'team_members', action: 'invite_admin' };

/**
 * The keys are the states that `findState` can return, so a new state needs an entry here.
 */
const marks = {
  live: { tone: 'warning', icon: Hourglass, text: 'في الانتظار' },
  awaitingCode: { tone: 'warning', icon: KeyRound, text: 'بلا رمز بعد' },
  expired: { tone: 'neutral', icon: Clock, text: 'انتهت صلاحيتها' },
  closed: { tone: 'neutral', icon: CircleX, text: 'مغلقة' },
} as const;

type Props = Pick<
  InviteRow,
  | 'expires_at'
  | 'code_expires_at'
  | 'invited_email'
  | 'invited_phone'
  | 'invited_name'
  | 'invited_title'
  | 'invited_gender'
> & {
  /** The invitation's id, not its secret code. */
  invite_code: string;
  /**
   * Needed for deleting, along with the invitation's id.
   */
  organization_id: string;
  roles: readonly string[];
  invite_status: InviteRow['status'];
  /**
   * Null is allowed, and then no permission badges are shown.
   */
  metadata: InviteMetadata | null;
  variant: 'odd' | 'even';
  onShare: (inviteId: string) => void;
  onEdit: (inviteId: string) => void;
};

/** One invitation in the list: name, roles, contact and status. */
export function InvitedMemberItem({
  invite_code: inviteId,
  organization_id,
  roles,
  invite_status: status,
  metadata,
  variant,
  onShare,
  onEdit,
  ...invite
}: Props) {
  // `invite` holds the props not taken out above, such as the invited person's name, contact
  // details and expiry dates.
  const { ref: invitee } = useInvitee(invite);
  const contactText = useContactText();
  const isMobile = useIsMobile();
  const { isDeleting, askToDelete } = useDeleteInvite(organization_id, inviteId, invitee);

  // Pending alone is not enough: an invitation can keep that status after its expiry date has
  // passed.
  const isOpen = status === 'pending' && !isExpiredInvite({ status, expires_at: invite.expires_at });
  // No code is at hand in the list, so null is passed and the answer rests on the row's other
  // fields.
  const isAwaitingCode = isAwaitingCodeInvite({ ...invite, status, metadata, code: null });
  // The order of the checks matters. A pending invitation past its date is 'expired' even if it
  // also awaits a code, and one that is no longer pending is 'closed' whatever its date.
  const findState = (): keyof typeof marks => {
    if (status !== 'pending') return 'closed';
    if (!isOpen) return 'expired';
    return isAwaitingCode ? 'awaitingCode' : 'live';
  };
  const state = findState();
  // `text` becomes the badge's content, while the tone and the icon are spread as its props.
  const { text, ...mark } = marks[state];
  // Greys the name of closed invitations only; an expired one keeps the normal colour.
  const isOver = state === 'closed';

  const edit: MenuAction = {
    id: 'edit',
    label: 'تعديل',
    icon: Pencil,
    ability: CHANGE_INVITES,
    onPress: () => onEdit(inviteId),
  };
  // Set apart from the other actions only when the invitation is open, since that is when `edit`
  // stands before it.
  const remove: MenuAction = {
    id: 'delete',
    label: 'حذف',
    icon: Trash,
    isDestructive: true,
    isApart: isOpen,
    ability: CHANGE_INVITES,
    onPress: askToDelete,
  };
  // An expired invitation can't be edited, but it still has the share button below, which asks
  // only for the pending status. When neither action applies the list is empty and the menu is
  // left out.
  const actions = [...(isOpen ? [edit] : []), ...(isDeletableInvite({ status }) ? [remove] : [])];

  // Without stored form values there is nothing to compare the roles with, so `deltas` and
  // `badges` are falsy and render nothing.
  const deltas = metadata?.formValues && listGrantDeltasFromFormValues(roles, metadata.formValues);
  const badges = deltas && <GrantDeltaBadges deltas={deltas} />;
  // The first that exists wins: the email, then the phone, then a mention of the invitation code.
  // An invitation with both addresses therefore shows just the email.
  const contact =
    contactText(invite, 'email') ||
    contactText(invite, 'phone') ||
    (invite.code_expires_at || isAwaitingCode ? 'رمز الدعوة' : 'بلا بريد إلكتروني ولا رقم هاتف');
  // Drops an empty description of the roles, which would otherwise leave a divider with nothing
  // beside it.
  const words = [describeRoles(roles, ROLE_OF_MEMBER_AR), contact].filter(Boolean);
  // On phones the badges go below this line, elsewhere to the side of the row, so they appear once
  // either way.
  const sub = (
    <View className="items-start gap-1">
      <HStackWithDividers dot="·" className="max-w-full">
        {words.map((word) => (
          <Text key={word} className="min-w-0 shrink text-typography-500 text-xs">
            {word}
          </Text>
        ))}
      </HStackWithDividers>
      {isMobile && badges}
    </View>
  );
  return (
    <ListDetailItem
      testID={`invite-${inviteId}`}
      variant={variant}
      className={mergeClasses(isDeleting && 'opacity-50')}
      main={<Text className={mergeClasses('font-medium', isOver && 'text-typography-500')}>{invitee}</Text>}
      name={invitee}
      wrapMainWithText={false}
      // On phones, the line with the address also takes the width below the status.
      {...{ [isMobile ? 'fullWidthSub' : 'sub']: sub }}
      side={
        <>
          {!isMobile && badges}
          <Badge {...mark}>{text}</Badge>
        </>
      }
      actions={
        <>
          {status === 'pending' && (
            <ProtectedButton
              as={IconButton}
              ability={INVITE}
              icon={Share}
              label="مشاركة الدعوة"
              look="outline"
              className="size-8"
              onPress={() => onShare(inviteId)}
              testID={`share-invite-${inviteId}`}
            />
          )}
          {actions.length > 0 && <ActionsMenu place="row" actions={actions} testID={`invite-menu-${inviteId}`} />}
        </>
      }
    />
  );
}
