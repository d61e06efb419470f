/*
 * Lays out the backups page and owns the state its cards share. The settings are loaded once here
 * and go to the manual, schedule and Drive cards; the history has its own source, so it can appear
 * while the settings are still loading or have failed. Downloads run through one mutation for the
 * whole list.
 */
import { useMutation } from '@tanstack/react-query';
import DatabaseBackup from 'lucide-react-native/icons/database-backup';
import WifiOff from 'lucide-react-native/icons/wifi-off';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { NoticeBox } from '#/components/NoticeBox';
import { SettingsCard } from '#/components/SettingsCard';
import { SettingsPage } from '#/components/SettingsPage';
import { Spinner } from '#/components/Spinner';
import { Text } from '#/components/Text';
import { trpc } from '#/library/api/trpc';
import { withStepUp } from '#/library/session/stepUp';
import { useOrganization } from '#/library/user/organizationContext';
import { BackupHistory } from './BackupHistory';
import { useBackupRecords } from './backupRecords';
import { DriveCard } from './DriveCard';
import { ManualBackupCard } from './ManualBackupCard';
import { openUrl } from './openUrl';
import { ScheduleCard } from './ScheduleCard';
import { type BackupSettingsState, tellBackupFailure, useBackupSettings } from './useBackupSettings';
import { useDriveConnection } from './useDriveConnection';

/** Backups of the clinic's data: making one now, scheduling them, and downloading them. */
export function BackupsScreenBase() {
  const { organizationId } = useOrganization();
  const state = useBackupSettings();
  const { settings, isOffline } = state;
  // The Drive connection gets `refetch` so that it can have the settings read again: `drive` in
  // them is what the card shows as connected.
  const connection = useDriveConnection(state.refetch);
  const { records, isLoading } = useBackupRecords();

  // The request goes to `withStepUp` as a function, so it is not sent before that helper calls it.
  // The Arabic text names the purpose, to download a backup of the clinic's data.
  const downloading = useMutation({
    mutationFn: async (backupId: string) => {
      const { url } = await withStepUp(
        () => trpc.scheduledExport.download.mutate({ organizationId, backupId }),
        'لتحميل نسخة احتياطية من بيانات العيادة',
      );
      // Awaited, so that the buttons stay disabled until the link has been opened and a failure to
      // open it also reaches `onError`.
      await openUrl(url);
    },
    // Without a network the request fails at once instead of waiting for one.
    networkMode: 'always',
    onError: (error) => tellBackupFailure('تعذّر تحميل النسخة الاحتياطية', error),
  });

  // Offline, settings that were loaded before stay visible but disabled. Without any, the right
  // column is empty, since the notice at the top already explains why. One running download
  // disables the buttons of all rows.
  return (
    <SettingsPage
      title="النسخ الاحتياطي"
      banner={{ icon: DatabaseBackup, text: 'نسخة من سجلات العيادة، تلقائيًا أو عند الطلب' }}
      className="gap-3 px-4 pb-10"
    >
      {isOffline && (
        <NoticeBox tone="warning" icon={WifiOff} testID="backups-offline">
          لا اتصال بالإنترنت الآن. إنشاء النسخ وتحميلها وتغيير إعداداتها غير متاح حتى يعود.
        </NoticeBox>
      )}
      <View className="gap-3 lg:flex-row lg:items-start">
        <View className="gap-3 lg:min-w-0 lg:flex-5">
          <ManualBackupCard state={state} connect={connection.connect} />
          <BackupHistory
            records={records}
            isLoading={isLoading}
            showDownload
            onDownload={(id) => downloading.mutate(id)}
            // The server may need a while, in which people would press again.
            isDisabled={isOffline || downloading.isPending}
          />
        </View>
        <View className="gap-3 lg:min-w-0 lg:flex-4">
          {settings ? (
            <>
              <ScheduleCard settings={settings} isDisabled={isOffline} save={state.save} />
              <DriveCard settings={settings} connection={connection} isOffline={isOffline} />
            </>
          ) : (
            !isOffline && <UnknownSettings state={state} />
          )}
        </View>
      </View>
    </SettingsPage>
  );
}

/**
 * Stands in for the schedule and Drive cards while there are no settings and the device is online.
 */
function UnknownSettings({ state: { error, isFetching, refetch } }: { state: BackupSettingsState }) {
  // No error yet means that the settings are still on their way; only a failure offers the button
  // to try again.
  if (!error) return <Spinner />;
  return (
    <SettingsCard>
      <Text className="text-sm text-typography-700">تعذّر عرض إعدادات النسخ التلقائي وGoogle Drive.</Text>
      <Button
        variant="outline"
        action="secondary"
        size="sm"
        isLoading={isFetching}
        onPress={() => void refetch()}
        className="self-start"
        testID="backups-ask-again"
      >
        <ButtonText>إعادة المحاولة</ButtonText>
      </Button>
    </SettingsCard>
  );
}
