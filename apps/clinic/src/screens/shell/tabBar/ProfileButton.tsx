/*
 * Builds the user's button and menu, and handles a switch between clinics. Sync state, invitations
 * and unread support messages feed the button's spoken name and the entries, and the two counts
 * together feed the dot. Most entries only carry a key, which choose resolves to an action or a
 * clinic. Choosing a clinic records the former one, and an effect leaves the open page once the
 * selection has really changed. Layers opened from the menu are rendered beside it.
 */
import { type Href, usePathname, useRouter, useSegments } from 'expo-router';
import Gift from 'lucide-react-native/icons/gift';
import KeyRound from 'lucide-react-native/icons/key-round';
import LifeBuoy from 'lucide-react-native/icons/life-buoy';
import LogOut from 'lucide-react-native/icons/log-out';
import Settings from 'lucide-react-native/icons/settings';
import { Suspense, useEffect, useRef } from 'react';
import { Pressable, View } from 'react-native';
import { CountPill } from '#/components/CountPill';
import { Icon, type IconComponent } from '#/components/Icon';
import { ResponsiveMenu } from '#/components/layers/ResponsiveMenu';
import { useLazyLayer } from '#/components/layers/useLazyLayer';
import { lazyPart } from '#/components/lazyPart';
import { useAskAndSignOut } from '#/components/signOut/useAskAndSignOut';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useSupabaseSession } from '#/library/session/useSupabaseSession';
import { useSupportUnreadCount } from '#/library/support/store/useSupportUnreadCount';
import { useTracking } from '#/library/tracking/useTracking';
import { useNullableOrganization } from '#/library/user/organizationContext';
import { useHasAnyClinic } from '#/library/user/useHasAnyClinic';
import { useUser } from '#/library/user/userContext';
import { usePromptReauth } from '#/screens/account/usePromptReauth';
import { INVITES_MENU_KEY, openInvites, renderInvitesMenuItem } from '#/screens/onboarding/invites/invitesMenuItem';
import { useInvitesForMeCount } from '#/screens/onboarding/invites/useInvitesForMeCount';
import { openWhatsNew } from '#/screens/whatsNew/whatsNewState';
import { getFullName } from '#/utils/getFullName';
import { mergeClasses } from '#/utils/mergeClasses';
import { sayCount } from '#/utils/sayCount';
import { tabFromSegments } from '../dock/useActiveTab';
import { AvatarCornerDot } from './AvatarCornerDot';
import { accountContact } from './accountContact';
import { ProfileAvatar } from './ProfileAvatar';
import type { TabBarMode } from './resolveTabBarMode';
import { startOf, useOpenTabs } from './useOpenTabs';
import { useSyncState } from './useSyncState';

/**
 * These parts load when first rendered, and each sits in its own Suspense, so a part still loading
 * doesn't hold back the button or the other entries.
 */
const DownloadAppLayer = lazyPart(() => import('../install/DownloadAppLayer'));
const InstallMenuEntries = lazyPart(() => import('../install/InstallMenuEntries'));
const TransferMenuEntries = lazyPart(() => import('./TransferMenuEntries'));
const FailedTransfers = lazyPart(() => import('./FailedTransfers'));
const UpdateMenuEntries = lazyPart(() => import('#/screens/updates/UpdateMenuEntries'));

/**
 * Forms by plural category. In Arabic, 3 takes "few", 11 takes "many" and 100 takes "other". Zero
 * needs no form, as the count is spoken only above 0.
 */
const UNREAD_MESSAGES = {
  one: 'رسالة غير مقروءة',
  two: 'رسالتان غير مقروءتين',
  few: 'رسائل غير مقروءة',
  many: 'رسالة غير مقروءة',
  other: 'رسالة غير مقروءة',
};

/** The button and menu of the user: sync state, clinics, settings and sign-out. */
export function ProfileButton({ placement, labelPlacement }: TabBarMode) {
  const router = useRouter();
  const pathname = usePathname();
  const tab = tabFromSegments(useSegments());
  const openTabs = useOpenTabs();
  // True when the current page belongs to a tab that isn't among the open ones. A page outside of
  // the tabs has null and doesn't count as shut.
  const isTabShut = tab !== null && !openTabs.some(({ name }) => name === tab);
  // The page to return to after a change of clinic. An open tab "patients" gives "/patients"; a
  // shut tab or none gives the start among the open tabs.
  const home = `/${isTabShut || !tab ? startOf(openTabs) : tab}`;
  const { trackEvent } = useTracking();
  const [session] = useSupabaseSession();
  const { userId, profile } = useUser();
  const { organizationId, allOrganizations, setSelectedOrganizationId } = useNullableOrganization();
  const { numberFormatter } = useLocale();
  const hasClinic = useHasAnyClinic();
  const sync = useSyncState();
  const isBanned = sync?.tone === 'banned';
  // Passes false while the user is banned or the session has expired. A null sync state passes
  // true, since neither tone applies.
  const inviteCount = useInvitesForMeCount(!isBanned && sync?.tone !== 'expired');
  const answerCount = useSupportUnreadCount();
  // The dot shows the sum: 2 invitations and 3 unread messages give 5. The button's accessible
  // name mentions the two separately.
  const waitingCount = inviteCount + answerCount;
  const signOut = useAskAndSignOut();
  const promptReauth = usePromptReauth();
  // For both layers, isWanted decides whether the lazy part is rendered, and isOpen whether it is
  // open.
  const failedTransfers = useLazyLayer();
  const downloadApp = useLazyLayer();
  const name = profile ? getFullName(profile) : '';
  const isBeside = labelPlacement === 'beside';

  // Keys of the fixed entries. They must match the keys given to entry below, as choose looks them
  // up here; an entry without a match would do nothing.
  const actions: Readonly<Record<string, () => unknown>> = {
    reauth: promptReauth,
    [INVITES_MENU_KEY]: openInvites,
    settings: () => router.push('/settings'),
    // withAnchor asks the router to put the initial route of the target's stack beneath the
    // support page, so that going back has a destination.
    help: () => router.push('/settings/support', { withAnchor: true }),
    'whats-new': openWhatsNew,
    logout: signOut,
  };
  // The clinic that was left, between the choice and the effect's response. A ref, because
  // changing it needs no render.
  const former = useRef<string | null>(null);
  const choose = (key: string) => {
    const act = actions[key];
    // Fixed actions come before clinics. A returned promise isn't awaited, so an action has to
    // deal with its own failures.
    if (act) return void act();
    // Any other key must be the id of one of the user's clinics. Unknown keys are ignored, so they
    // can neither be tracked nor selected.
    if (!allOrganizations.some(({ id }) => id === key)) return;
    trackEvent('app:switched_organization', { organizationId: key });
    // Recorded before the selection changes, for the effect to compare with. If no clinic was
    // selected, this is null and the open page stays.
    former.current = organizationId;
    setSelectedOrganizationId(key);
  };
  // After a change of the clinic, leave the open page, which belongs to the former one. A list stays open, and restores
  // its filters for this clinic.
  useEffect(() => {
    // Also runs when only the path or tab changes, hence the guard. From clinic "a" to "b", former
    // is "a": nothing happens while organizationId is still "a", and the effect goes on once it is
    // "b". A change that wasn't chosen in this menu leaves former null and the page open.
    if (!former.current || former.current === organizationId) return;
    // Cleared before navigating. The navigation changes pathname and runs the effect again, which
    // would otherwise send the user home from each page opened later.
    former.current = null;
    // Another tab can't be reached by dismissing screens.
    if (isTabShut) router.navigate(home as Href);
    else if (pathname !== home) router.dismissTo(home as Href);
  }, [organizationId, router, pathname, home, isTabShut]);

  return (
    <>
      <ResponsiveMenu
        label="الملف الشخصي"
        placement={placement === 'side' ? 'left bottom' : 'top left'}
        onAction={choose}
        testID="profile-menu"
        trigger={(props) => (
          <View className={mergeClasses(!isBeside && 'self-center')}>
            <Pressable
              testID="profile-button"
              role="button"
              aria-label={[
                name ? `الحساب: ${name}` : 'الحساب',
                sync?.text,
                inviteCount > 0 && 'لديك دعوة للانضمام إلى عيادة',
                answerCount > 0 && `من الدعم: ${sayCount(answerCount, UNREAD_MESSAGES, numberFormatter.format)}`,
              ]
                .filter(Boolean)
                .join('، ')}
              className={mergeClasses(
                'rounded-md active:bg-primary-600 web:hover:bg-primary-600 dark:active:bg-primary-300 dark:web:hover:bg-primary-300',
                isBeside ? 'h-14 flex-row items-center gap-3 px-2' : 'size-14 items-center justify-center',
              )}
              {...props}
            >
              <ProfileAvatar userId={userId} name={name} sync={sync} />
              {isBeside && (
                <Text numberOfLines={1} className="flex-1 font-medium text-primary-50 text-sm dark:text-primary-900">
                  الملف الشخصي
                </Text>
              )}
            </Pressable>
            {waitingCount > 0 && (
              // Over the avatar, but outside of the button, whose accessible name says the same in words.
              <View aria-hidden pointerEvents="none" className="absolute start-2 top-2 size-10">
                <AvatarCornerDot
                  tone="error"
                  label={numberFormatter.format(waitingCount)}
                  testID="profile-waiting-dot"
                />
              </View>
            )}
          </View>
        )}
      >
        {({ Item, Label, Icon: ItemIcon, Separator }) => {
          // The key serves both React and the menu, which hands it to choose. The label is
          // repeated as textValue, since the visible content is made of several elements.
          const entry = (key: string, label: string, icon: IconComponent, isDestructive = false, count = 0) => (
            <Item key={key} textValue={label} isDestructive={isDestructive}>
              <ItemIcon as={icon} />
              <Label>{label}</Label>
              <CountPill count={count} />
            </Item>
          );
          // A banned user gets only the name and state, update entries and sign-out. An expired
          // session keeps the usual entries and adds one for signing in at the top. Clinics use
          // their id as the key, which is how choose recognizes them.
          return (
            <>
              <View className="gap-0.5 px-4 py-2">
                {name !== '' && <Text className="font-medium">{name}</Text>}
                <Text className="text-typography-500 text-xs">{accountContact(session?.user ?? {})}</Text>
                {sync && (
                  <View role="status" className="flex-row items-center gap-1.5 pt-1">
                    <Icon as={sync.icon} className="size-3.5 text-typography-600" />
                    <Text className="text-typography-700 text-xs">{sync.text}</Text>
                  </View>
                )}
              </View>
              <Separator />
              <Suspense>
                <UpdateMenuEntries />
              </Suspense>
              {sync?.tone === 'expired' && (
                <>
                  {entry('reauth', 'تسجيل الدخول', KeyRound)}
                  <Separator />
                </>
              )}
              {!isBanned && (
                <>
                  <Suspense>
                    <TransferMenuEntries onOpenFailed={failedTransfers.open} />
                  </Suspense>
                  {allOrganizations.map(({ id, name: clinic }) => (
                    <Item key={id} textValue={clinic ?? undefined} isChecked={id === organizationId}>
                      <Label>{clinic}</Label>
                    </Item>
                  ))}
                  {renderInvitesMenuItem({ Item, Label, Icon: ItemIcon }, { count: inviteCount, hasClinic })}
                  <Separator />
                  {entry('settings', 'الإعدادات', Settings)}
                  {entry('help', 'المساعدة', LifeBuoy, false, answerCount)}
                  {organizationId !== null && entry('whats-new', 'ما الجديد؟', Gift)}
                  <Suspense>
                    <InstallMenuEntries isOfferedInRail={placement === 'side'} onOpenDownload={downloadApp.open} />
                  </Suspense>
                  <Separator />
                </>
              )}
              {entry('logout', 'تسجيل الخروج', LogOut, true)}
            </>
          );
        }}
      </ResponsiveMenu>
      {failedTransfers.isWanted && (
        <Suspense>
          <FailedTransfers isOpen={failedTransfers.isOpen} onClose={failedTransfers.close} />
        </Suspense>
      )}
      {downloadApp.isWanted && (
        <Suspense>
          <DownloadAppLayer isOpen={downloadApp.isOpen} onClose={downloadApp.close} />
        </Suspense>
      )}
    </>
  );
}
