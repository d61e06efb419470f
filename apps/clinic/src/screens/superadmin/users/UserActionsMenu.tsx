/*
 * Gathers what the operator can do with one account into the menu behind the button in the page's
 * header. Three groups are built in order: changes to the account, sharing of sign-in details, and
 * the ban. An entry that isn't permitted becomes false and is filtered out before the groups are
 * joined into one list for ActionEntries. The account and ban entries change nothing themselves:
 * they hand the name of a layer to onOpenLayer, and the page opens it. The sharing entries act at
 * once, on the contact that is put together here.
 */
import { anyOf, PLATFORM_CALLS } from '@quorvelane/domain/platformPermissions';
import type { UserDetail } from '@quorvelane/superadmin-db/answers';
import Ban from 'lucide-react-native/icons/ban';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import Copy from 'lucide-react-native/icons/copy';
import Ellipsis from 'lucide-react-native/icons/ellipsis';
import Hospital from 'lucide-react-native/icons/hospital';
import KeyRound from 'lucide-react-native/icons/key-round';
import Mail from 'lucide-react-native/icons/mail';
import Pencil from 'lucide-react-native/icons/pencil';
import Phone from 'lucide-react-native/icons/phone';
import Share2 from 'lucide-react-native/icons/share-2';
import { Button, ButtonIcon } from '#/components/Button';
import { copyAndTell } from '#/components/copyAndTell';
import { WhatsAppIcon } from '#/components/icons/WhatsAppIcon';
import { ActionEntries, type MenuAction } from '#/components/layers/ActionsMenu';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { shareSheet } from '#/device/shareSheet';
import { usePlatformCan } from '#/library/permissions/platformPermissionChecker';
import type { UserLayer } from './UserLayers';
import { userName } from './userName';
import { useShareSignInInstructions } from './useShareSignInInstructions';

/**
 * Each of these three serves twice: as the permission that decides whether an entry is listed, and
 * as the entry's stepUp. Sharing one object keeps the two from drifting apart.
 */
const identifiers = { on: 'identifiers', action: 'update' } as const;
const passwords = { on: 'passwords', action: 'reset' } as const;
const bans = { on: 'users', action: 'ban' } as const;
/**
 * Taken from the needs that the domain package lists for the users.assign call, so the entry
 * follows that list if it changes.
 */
const toAssign = anyOf(PLATFORM_CALLS['users.assign'].needs);

/**
 * The instructions can be null, while copyAndTell is given text, so null is passed on as an empty
 * string. Success and failure are told under the same id.
 */
const copy = (text: string | null) =>
  copyAndTell(text ?? '', {
    id: 'sign-in-instructions',
    done: 'نُسخت معلومات الدخول',
    failed: 'لم نستطع نسخ معلومات الدخول.',
  });

type Props = { user: UserDetail; onOpenLayer: (layer: UserLayer) => void };

/** The menu of what this operator may do with the account. */
export function UserActionsMenu({ user, onOpenLayer }: Props) {
  const can = usePlatformCan();
  const { canShare, instructionsFor, shareViaSystem, shareViaWhatsApp } = useShareSignInInstructions();
  // The same object goes to canShare and to the three sharing actions, so what was checked is also
  // what is sent.
  const contact = { name: userName(user), email: user.email, phone: user.phone };

  // An entry without permission is false here and is dropped below, whereas a refusal stays on its
  // entry and is left to the menu. Email, phone and password share the refusal waysIn. If the
  // account has no refusals at all, each refusal is undefined.
  const account: (MenuAction | false)[] = [
    can({ on: 'users', action: 'update' }) && {
      id: 'edit-name',
      label: 'تعديل الاسم',
      icon: Pencil,
      refusal: user.refusals?.name,
      onPress: () => onOpenLayer('name'),
    },
    can(identifiers) && {
      id: 'change-email',
      label: 'تغيير البريد الإلكتروني',
      icon: Mail,
      refusal: user.refusals?.waysIn,
      stepUp: identifiers,
      onPress: () => onOpenLayer('email'),
    },
    can(identifiers) && {
      id: 'set-phone',
      label: 'تعيين رقم الهاتف',
      icon: Phone,
      refusal: user.refusals?.waysIn,
      stepUp: identifiers,
      onPress: () => onOpenLayer('phone'),
    },
    can(passwords) && {
      id: 'set-password',
      label: 'تعيين كلمة مرور',
      icon: KeyRound,
      refusal: user.refusals?.waysIn,
      stepUp: passwords,
      onPress: () => onOpenLayer('password'),
    },
    can(toAssign) && {
      id: 'assign',
      label: 'ضمّ إلى عيادة',
      icon: Hospital,
      onPress: () => onOpenLayer('assign'),
    },
  ];
  // The first action's label says what is shared. Browsers on computers often lack it: then the others say so.
  const isNamed = shareSheet.isAvailable;
  // If the contact can't be shared the group is empty and disappears below. The handlers start
  // their work without waiting for it, hence the void.
  const sharing: (MenuAction | false)[] = canShare(contact)
    ? [
        isNamed && {
          id: 'share',
          label: 'مشاركة معلومات الدخول',
          icon: Share2,
          onPress: () => void shareViaSystem(contact),
        },
        {
          id: 'whatsapp',
          label: isNamed ? 'إرسالها عبر واتساب' : 'إرسال معلومات الدخول عبر واتساب',
          icon: WhatsAppIcon,
          onPress: () => void shareViaWhatsApp(contact),
        },
        {
          id: 'copy',
          label: isNamed ? 'نسخها' : 'نسخ معلومات الدخول',
          icon: Copy,
          onPress: () => void copy(instructionsFor(contact)),
        },
      ]
    : [];
  // With the permission there is exactly one entry, chosen by the account's present state: unban
  // for a banned account, otherwise ban. Both need the same permission and carry the same refusal.
  const banning: (MenuAction | false)[] = [
    can(bans) &&
      (user.isBanned
        ? {
            id: 'unban',
            label: 'إلغاء الحظر',
            icon: CircleCheck,
            refusal: user.refusals?.ban,
            stepUp: bans,
            onPress: () => onOpenLayer('unban'),
          }
        : {
            id: 'ban',
            label: 'حظر المستخدم',
            icon: Ban,
            isDestructive: true,
            refusal: user.refusals?.ban,
            stepUp: bans,
            onPress: () => onOpenLayer('ban'),
          }),
  ];

  // Empty groups must go before the groups are numbered. If nothing in account is permitted,
  // sharing becomes group 0 and banning group 1; had the empty group stayed, sharing would be
  // group 1 and the menu's first entry would be marked as set apart.
  const groups = [account, sharing, banning]
    .map((group) => group.filter((action) => action !== false))
    .filter((group) => group.length > 0);
  // Without a single entry there is no button either. This return has to stay below the hooks,
  // which must run on every render.
  if (groups.length === 0) return null;
  // The first entry of each group but the first is marked. With three sharing entries and then the
  // ban, only the ban gets isApart: its nth is 1 and its index is 0.
  const actions = groups.flatMap((group, nth) =>
    group.map((action, index) => ({ ...action, isApart: nth > 0 && index === 0 })),
  );
  return (
    <ResponsiveMenu
      label="خيارات المستخدم"
      placement="bottom"
      trigger={(trigger) => (
        <Button
          variant="outline"
          action="secondary"
          size="sm"
          aria-label="خيارات المستخدم"
          testID="user-actions-menu"
          className="w-9 px-0"
          {...trigger}
        >
          <ButtonIcon as={Ellipsis} />
        </Button>
      )}
    >
      <ActionEntries actions={actions} testID="user-actions-menu" />
    </ResponsiveMenu>
  );
}
