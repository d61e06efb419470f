/*
 * Shows one signed-in session: its title, system, browser or app, place and last use, with a menu
 * to sign it out. Signing out splits in two: this device takes the app's usual sign-out, while
 * another device is confirmed first and then revoked by its session id. An ended session keeps its
 * row but loses the menu. Facts that aren't known are left out of the line.
 */
import { flagOf } from '@quorvelane/phone/countryList';
import CircleCheck from 'lucide-react-native/icons/circle-check';
import LogOut from 'lucide-react-native/icons/log-out';
import { View } from 'react-native';
import { useAlert, useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { Icon } from '#/components/Icon';
import { ActionsMenu } from '#/components/layers/ActionsMenu';
import { ListDetailItem } from '#/components/lists/ListDetailItem';
import { useAskAndSignOut } from '#/components/signOut/useAskAndSignOut';
import { Text } from '#/components/Text';
import { useIsMobile } from '#/components/viewport';
import { serverNow } from '#/library/api/serverClock';
import { useLocale } from '#/library/locale/LocaleProvider';
import { DeviceMedia } from './DeviceMedia';
import { DotList } from './DotList';
import { clientImage, systemImage } from './deviceImages';
import { clientName, deviceTitle, isKnown } from './deviceTitle';
import { IconLabel } from './IconLabel';
import { lastSeen } from './lastSeen';
import { placeName } from './placeName';
import { StepUpCancelledError } from './sessionErrors';
import { useRevokeSession } from './useRevokeSession';
import type { SignedInSession } from './useSignedInSessions';

const WHAT_FOLLOWS =
  'تختفي منه بيانات العيادة حالما يتصل بالإنترنت. وما لم يُرسَل منه بعد يُرسَل عند تسجيل الدخول عليه من جديد.';

/**
 * Gives undefined for anything that isn't an `Error` and for an empty message, so the alert then
 * has a title alone.
 */
const reasonOf = (error: unknown): string | undefined => (error instanceof Error && error.message) || undefined;

/**
 * Joins the confirmation, the revoking and the error alert for one session. `isPending` goes back
 * to the row, whose menu shows as busy meanwhile.
 */
const useSignOutElsewhere = (session: SignedInSession) => {
  const confirm = useConfirmDestructiveAction();
  const alert = useAlert();
  const { revoke, isPending } = useRevokeSession();
  // Failures are handled here, so the promise given to the confirmation resolves even when
  // revoking fails.
  const signOut = () =>
    revoke(session.id).catch((error: unknown) => {
      // Calling off the identity check is the user's own choice, so it raises no alert.
      if (error instanceof StepUpCancelledError) return;
      alert('تعذّر تسجيل الخروج من الجهاز', reasonOf(error));
    });
  const confirmSignOut = () =>
    confirm({
      title: `تسجيل الخروج من ${deviceTitle(session)}؟`,
      message: WHAT_FOLLOWS,
      deletesNothing: true,
      destructiveActionLabel: 'تسجيل الخروج',
      onDestructiveActionPress: signOut,
    });
  return { confirmSignOut, isPending };
};

/** A title such as "Chrome على Android" begins with a Latin name, and would be laid out from left to right. */
const readFromRight = (title: string) => (/\p{Script=Arabic}/u.test(title) ? `\u200f${title}` : title);

/** One device on which the account is signed in. */
export function SignedInDeviceRow({ session }: { session: SignedInSession }) {
  const { os, client, location, isCurrent, endedAt } = session;
  const signOutHere = useAskAndSignOut();
  // Called for the current device too, since hooks must run on every render; the menu picks which
  // handler to use.
  const { confirmSignOut, isPending } = useSignOutElsewhere(session);
  const isMobile = useIsMobile();
  const place = placeName(location);
  // Built once and placed by screen width: under the facts on mobile, at the side otherwise.
  const presence = <Presence session={session} />;
  // Name "Android" with version "14" gives "Android 14"; without a version the name stands alone.
  // It serves the client as well, whose display name is swapped in first while its image is still
  // found by the raw name.
  const withVersion = ({ name, version }: typeof os) => (version ? `${name} ${version}` : name);
  return (
    <ListDetailItem
      media={<DeviceMedia session={session} />}
      name={deviceTitle(session)}
      wrapMainWithText={false}
      main={
        <Text numberOfLines={2} className="font-medium">
          {readFromRight(deviceTitle(session))}
        </Text>
      }
      sub={
        <View className="gap-0.5">
          <DotList
            items={[
              isKnown(os.name) && { key: 'os', image: systemImage(os.name), ltr: true, text: withVersion(os) },
              isKnown(client.name) && {
                key: 'client',
                image: clientImage(client.name),
                ltr: true,
                text: withVersion({ ...client, name: clientName(client.name) }),
              },
              place !== undefined && { key: 'place', emoji: flagOf(location?.countryCode ?? ''), text: place },
            ]}
          />
          {isMobile && presence}
        </View>
      }
      side={!isMobile && presence}
      actions={
        !endedAt && (
          <ActionsMenu
            place="row"
            testID="signed-in-device-menu"
            isBusy={isPending}
            actions={[
              {
                id: 'sign-out',
                label: 'تسجيل الخروج',
                icon: LogOut,
                iconWrapperClassName: 'rtl:-scale-x-100',
                isDestructive: true,
                onPress: isCurrent ? signOutHere : confirmSignOut,
              },
            ]}
          />
        )
      }
    />
  );
}

/** When the device was last in use, or that it is this one. */
function Presence({ session: { isCurrent, seenAt, endedAt } }: { session: SignedInSession }) {
  const { relativeTimeFormatter } = useLocale();
  // Comes before the check for this device, so an ended session is never labelled as the current
  // one.
  if (endedAt) return <IconLabel text="سُجّل الخروج منه" />;
  if (isCurrent) {
    return (
      <View className="flex-row items-center gap-1">
        <Icon as={CircleCheck} className="size-4 text-success-700" />
        <Text className="text-success-700 text-xs">هذا الجهاز</Text>
      </View>
    );
  }
  // Measured against the server's clock, so a wrong clock on this device doesn't distort how long
  // ago it was.
  const time = lastSeen(seenAt, new Date(serverNow()));
  // No time from `lastSeen` means that the device counts as active now.
  if (!time) return <IconLabel text="نشط الآن" />;
  return <IconLabel prefix="آخر نشاط" text={relativeTimeFormatter.format(time.value, time.unit)} />;
}
