import { useRouter } from 'expo-router';
import KeyRound from 'lucide-react-native/icons/key-round';
import LifeBuoy from 'lucide-react-native/icons/life-buoy';
import LogOut from 'lucide-react-native/icons/log-out';
import Settings from 'lucide-react-native/icons/settings';
import { Pressable, View } from 'react-native';
import { Avatar } from '../../../components/Avatar';
import { Icon } from '../../../components/Icon';
import { ResponsiveMenu } from '../../../components/layers/ResponsiveMenu';
import { Text } from '../../../components/Text';
import { useLocale } from '../../../library/locale/LocaleProvider';
import { useSupabaseSession } from '../../../library/session/useSupabaseSession';
import { useTracking } from '../../../library/tracking/useTracking';
import { useNullableOrganization } from '../../../library/user/organizationContext';
import { useHasAnyClinic } from '../../../library/user/useHasAnyClinic';
import { useIsBanned } from '../../../library/user/useIsBanned';
import { useUser } from '../../../library/user/userContext';
import { getFullName } from '../../../utils/getFullName';
import { mergeClasses } from '../../../utils/mergeClasses';
import { useAskAndSignOut } from '../../account/useAskAndSignOut';
import { usePromptReauth } from '../../account/usePromptReauth';
import { INVITES_MENU_KEY, openInvites, renderInvitesMenuItem } from '../../invites/invitesMenuItem';
import { useInvitesForMeCount } from '../../invites/useInvitesForMeCount';
import { AvatarCornerDot } from './AvatarCornerDot';
import type { TabBarMode } from './resolveTabBarMode';
import { type SyncState, useSyncState } from './useSyncState';

const tones: Record<SyncState['tone'], string> = {
  syncing: 'bg-success-700',
  warning: 'bg-warning-700',
  expired: 'bg-error-700',
  banned: 'bg-error-800',
};

/** Who is signed in, whether everything has reached the server, and what concerns the person and not the clinic. */
export function ProfileButton({ placement, labelPlacement }: TabBarMode) {
  const router = useRouter();
  const { trackEvent } = useTracking();
  const [session] = useSupabaseSession();
  const { profile } = useUser();
  const { organizationId, allOrganizations, setSelectedOrganizationId } = useNullableOrganization();
  const { numberFormatter } = useLocale();
  const isBanned = useIsBanned();
  const hasClinic = useHasAnyClinic();
  const sync = useSyncState();
  const inviteCount = useInvitesForMeCount(!isBanned && sync?.tone !== 'expired');
  const signOut = useAskAndSignOut();
  const promptReauth = usePromptReauth();
  const name = profile ? getFullName(profile) : '';
  const isBeside = labelPlacement === 'beside';

  const actions: Readonly<Record<string, () => unknown>> = {
    reauth: promptReauth,
    [INVITES_MENU_KEY]: openInvites,
    settings: () => router.push('/settings'),
    help: () => router.push('/settings/support'),
    logout: signOut,
  };
  const choose = (key: string) => {
    const act = actions[key];
    if (act) return void act();
    if (!allOrganizations.some(({ id }) => id === key)) return;
    trackEvent('app:switched_organization', { organizationId: key });
    setSelectedOrganizationId(key);
    // What was open belongs to the former clinic.
    router.dismissTo('/patients');
  };

  return (
    <ResponsiveMenu
      label="الملف الشخصي"
      placement={placement === 'side' ? 'left bottom' : 'top left'}
      onAction={choose}
      testID="profile-menu"
      trigger={(props) => (
        <Pressable
          testID="profile-button"
          role="button"
          aria-label={[`الحساب: ${name}`, sync?.text, inviteCount > 0 && 'لديك دعوة للانضمام إلى عيادة']
            .filter(Boolean)
            .join('، ')}
          className={mergeClasses(
            'rounded-md active:bg-primary-600 web:hover:bg-primary-600 dark:active:bg-primary-300 dark:web:hover:bg-primary-300',
            isBeside ? 'h-14 flex-row items-center gap-3 px-2' : 'size-14 items-center justify-center self-center',
          )}
          {...props}
        >
          <View>
            <Avatar name={name || '؟'} className={isBanned && 'opacity-40'} />
            {isBanned && (
              <View
                testID="banned-badge"
                className="-end-0.5 -top-0.5 absolute size-3 rounded-full border border-background-0 bg-error-600"
              />
            )}
            {inviteCount > 0 && (
              <AvatarCornerDot tone="error" label={numberFormatter.format(inviteCount)} testID="profile-invites-dot" />
            )}
            {sync && (
              <View
                className={mergeClasses(
                  '-bottom-1 -end-1 absolute size-5 items-center justify-center rounded-full border border-primary-50',
                  tones[sync.tone],
                )}
              >
                <Icon as={sync.icon} className="size-3 text-background-0" />
              </View>
            )}
          </View>
          {isBeside && (
            <Text numberOfLines={1} className="flex-1 font-medium text-primary-50 text-sm dark:text-primary-900">
              الملف الشخصي
            </Text>
          )}
        </Pressable>
      )}
    >
      {({ Item, Label, Icon: ItemIcon, Separator }) => (
        <>
          <View className="gap-0.5 px-4 py-2">
            <Text className="font-medium">{name}</Text>
            <Text className="text-typography-500 text-xs">{session?.user.email ?? session?.user.phone}</Text>
            {sync && (
              <View role="status" className="flex-row items-center gap-1.5 pt-1">
                <Icon as={sync.icon} className="size-3.5 text-typography-600" />
                <Text className="text-typography-700 text-xs">{sync.text}</Text>
              </View>
            )}
          </View>
          <Separator />
          {sync?.tone === 'expired' && (
            <>
              <Item key="reauth" textValue="تسجيل الدخول">
                <ItemIcon as={KeyRound} />
                <Label>تسجيل الدخول</Label>
              </Item>
              <Separator />
            </>
          )}
          {!isBanned && (
            <>
              {allOrganizations.map(({ id, name: clinic }) => (
                <Item key={id} textValue={clinic ?? undefined} isChecked={id === organizationId}>
                  <Label>{clinic}</Label>
                </Item>
              ))}
              {renderInvitesMenuItem(
                { Item, Label, Icon: ItemIcon },
                { count: inviteCount, numberFormatter, hasClinic },
              )}
              <Separator />
              <Item key="settings" textValue="الإعدادات">
                <ItemIcon as={Settings} />
                <Label>الإعدادات</Label>
              </Item>
              <Item key="help" textValue="المساعدة">
                <ItemIcon as={LifeBuoy} />
                <Label>المساعدة</Label>
              </Item>
              <Separator />
            </>
          )}
          <Item key="logout" textValue="تسجيل الخروج" isDestructive>
            <ItemIcon as={LogOut} />
            <Label>تسجيل الخروج</Label>
          </Item>
        </>
      )}
    </ResponsiveMenu>
  );
}
