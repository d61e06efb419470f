/*
 * Shows the card from which a member starts a backup at once, with one button for a download and
 * one for Google Drive. Both end in runManualBackup, which sends the request and shows its result;
 * the card only decides when they can be pressed. The Drive button goes through saveToDrive first,
 * which offers to connect an account when none is usable. While a backup is being made, both are
 * disabled and a status row is shown.
 */
import type { Ability } from '@quorvelane/domain/permissions';
import Download from 'lucide-react-native/icons/download';
import { View } from 'react-native';
import { useAlert } from '#/components/alert/useConfirm';
import { ButtonIcon, ButtonText } from '#/components/Button';
import { GoogleDriveLogo } from '#/components/icons/GoogleDriveLogo';
import { ProtectedButton } from '#/components/permissions/ProtectedButton';
import { PreferenceHeading } from '#/components/preferences/PreferenceHeading';
import { SettingsCard } from '#/components/SettingsCard';
import { Spinner } from '#/components/Spinner';
import { Text } from '#/components/Text';
import { useCan } from '#/library/permissions/useCan';
import { USE_DRIVE } from './DriveCard';
import type { BackupSettingsState } from './useBackupSettings';
import { useManualBackup } from './useManualBackup';

const RUN: Ability = { on: 'scheduled_backups', action: 'run' };

/** Makes a backup now, to download or to save in Google Drive. */
export function ManualBackupCard({ state, connect }: { state: BackupSettingsState; connect: () => void }) {
  const { running, runManualBackup } = useManualBackup(state);
  const alert = useAlert();
  // Picks the ability that guards the Drive button: USE_DRIVE while that one is missing, otherwise
  // RUN, so that a member needs both.
  const mayUseDrive = useCan(USE_DRIVE).ok;
  const { settings, isOffline } = state;
  // A request from this card counts through running, and one the server reports, as after a
  // reload, through the settings. Offline the reported value can't be confirmed, so it no longer
  // shows the status row.
  const isCopying = running !== null || (settings?.isCopying === true && !isOffline);

  const saveToDrive = () => {
    // The button is disabled until the settings are loaded, so a missing drive means here that
    // none is connected. One that needs consent again is treated the same way.
    if (settings?.drive && !settings.drive.needsConsent) {
      void runManualBackup('google_drive');
      return;
    }
    alert('Google Drive غير مربوط', 'يلزم ربط حساب Google لحفظ النسخ الاحتياطية فيه.', [
      { text: 'إلغاء', style: 'cancel' },
      { text: 'ربط', onPress: connect },
    ]);
  };

  return (
    <SettingsCard>
      <View className="gap-3">
        <PreferenceHeading title="نسخة جديدة الآن" description="فيها كل سجلات العيادة، دون الصور والوثائق نفسها." />
        <View className="flex-row flex-wrap gap-2">
          <ProtectedButton
            ability={RUN}
            isDisabled={isCopying || isOffline}
            onPress={() => void runManualBackup('download')}
            className="grow"
            testID="backup-download"
          >
            <ButtonIcon as={Download} />
            <ButtonText>تحميل نسخة</ButtonText>
          </ProtectedButton>
          <ProtectedButton
            ability={mayUseDrive ? RUN : USE_DRIVE}
            variant="outline"
            isDisabled={isCopying || isOffline || !settings}
            onPress={saveToDrive}
            className="grow"
            testID="backup-drive"
          >
            <GoogleDriveLogo width={20} height={18} />
            <ButtonText>حفظ في Google Drive</ButtonText>
          </ProtectedButton>
        </View>
        {isCopying && (
          <View role="status" testID="backup-running" className="flex-row items-center gap-2">
            <Spinner />
            <Text className="flex-1 text-typography-700 text-xs">
              يجري إعداد نسخة الآن. ستظهر بين «النُّسَخ الأخيرة» عند اكتمالها، ولا يلزم انتظارها هنا.
            </Text>
          </View>
        )}
      </View>
    </SettingsCard>
  );
}
