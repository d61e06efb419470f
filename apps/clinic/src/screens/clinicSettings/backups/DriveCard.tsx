/*
 * Shows which Google Drive account receives the backups and lets a member connect, reconnect or
 * disconnect it. What it shows follows from `drive` in the settings, while the actions and their
 * busy state come from `connection`. A warning appears in two cases that exclude each other: the
 * account is there but needs consent again, or it is gone although the schedule still points to
 * it.
 */
import { isolateLtr } from '@quorvelane/domain/arabic';
import type { Ability } from '@quorvelane/domain/permissions';
import CircleAlert from 'lucide-react-native/icons/circle-alert';
import { View } from 'react-native';
import { useConfirmDestructiveAction } from '#/components/alert/useConfirm';
import { ButtonText } from '#/components/Button';
import { GoogleDriveLogo } from '#/components/icons/GoogleDriveLogo';
import { NoticeBox } from '#/components/NoticeBox';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { SettingsCard } from '#/components/SettingsCard';
import { Text } from '#/components/Text';
import type { BackupSettings } from './useBackupSettings';
import type { DriveConnection } from './useDriveConnection';

/**
 * Required by both buttons of this card, so whoever may disconnect the account may also connect it
 * again.
 */
export const USE_DRIVE: Ability = { on: 'drive_backup_destination', action: 'use' };

type Props = { settings: BackupSettings; connection: DriveConnection; isOffline: boolean };

/** The Google Drive that gets the clinic's backups, with its account: nobody should have to guess where data goes. */
export function DriveCard({ settings: { drive, destination, interval }, connection, isOffline }: Props) {
  // For the connection to count as ended, a schedule must still exist and aim at Google Drive.
  // With `interval` null or another destination, a missing `drive` just means that none is
  // connected, and no warning is shown.
  const { connect, disconnect, isBusy } = connection;
  // The server ends the connection when the member who made it may no longer read backups. The schedule stays.
  const hasEnded = !drive && interval !== null && destination === 'google_drive';
  const confirm = useConfirmDestructiveAction();
  // Disconnecting runs only from the dialog's action; connecting starts at once. `deletesNothing`
  // goes with the message: copies already in the Drive stay there, and later automatic ones go to
  // our servers.
  const askToDisconnect = () =>
    confirm({
      title: 'قطع ربط Google Drive؟',
      message: 'تبقى النسخ المحفوظة فيه كما هي، وتُحفظ النسخ التلقائية التالية على خوادم كورفيلان.',
      deletesNothing: true,
      destructiveActionLabel: 'قطع الربط',
      onDestructiveActionPress: disconnect,
    });
  // The main button switches its label, action and test ID together on `drive`. The notice has a
  // button of its own only while `drive` exists, because then the main one offers to disconnect;
  // after the connection has ended, the main one already connects. The address is wrapped by
  // `isolateLtr` because it reads left to right within a right-to-left page.
  return (
    <SettingsCard>
      <View className="flex-row items-center gap-3">
        <GoogleDriveLogo width={26} height={23} />
        <View className="min-w-0 flex-1">
          <Text className="font-semibold text-sm">Google Drive</Text>
          {drive ? (
            <>
              <Text className="text-typography-500 text-xs" testID="drive-address">
                {isolateLtr(drive.address)}
              </Text>
              {drive.connectedBy && (
                <Text className="text-typography-500 text-xs">{`الربط بواسطة ${drive.connectedBy}`}</Text>
              )}
            </>
          ) : (
            <Text className="text-typography-500 text-xs">لحفظ النسخ في حساب Google للعيادة</Text>
          )}
        </View>
        <ProtectedButton
          ability={USE_DRIVE}
          variant="outline"
          action="secondary"
          size="xs"
          isLoading={isBusy}
          isDisabled={isOffline}
          onPress={drive ? askToDisconnect : connect}
          testID={drive ? 'drive-disconnect' : 'drive-connect'}
        >
          <ButtonText>{drive ? 'قطع الربط' : 'ربط'}</ButtonText>
        </ProtectedButton>
      </View>
      {(drive?.needsConsent || hasEnded) && (
        <NoticeBox tone="warning" icon={CircleAlert} testID="drive-lost">
          <View className="items-start gap-2">
            <Text className="text-sm text-warning-800">
              {hasEnded
                ? 'انتهى ربط Google Drive، وتُحفظ النسخ التلقائية على خوادم كورفيلان حتى يُربط حساب من جديد.'
                : 'لم يعد Google يسمح بحفظ النسخ في هذا الحساب. يلزم منح الإذن من جديد.'}
            </Text>
            {drive && (
              <ProtectedButton
                ability={USE_DRIVE}
                variant="outline"
                action="secondary"
                size="xs"
                isDisabled={isBusy || isOffline}
                onPress={connect}
                testID="drive-reconnect"
              >
                <ButtonText>إعادة الربط</ButtonText>
              </ProtectedButton>
            )}
          </View>
        </NoticeBox>
      )}
    </SettingsCard>
  );
}
