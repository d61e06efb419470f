/*
 * Stands in for a treatment that could not be read, and tells two cases apart by the sync status.
 * Until the first sync has completed, the record may simply not have arrived, so a sync state is
 * shown instead of claiming that it does not exist. Both states offer the same way back.
 */
import { View } from 'react-native';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { ScreenHeader } from '#/components/ScreenHeader';
import { useIsMobile } from '#/components/viewport';
import { useSystemStatus } from '#/library/data/liveQueries';
import { ToothMissing } from '#/records/teeth/ToothMissing';

const icon = stateIcon(ToothMissing);

export function TreatmentNotFound({ onBack }: { onBack: () => void }) {
  const action = { label: 'العودة إلى المعالجات', onPress: onBack };
  const { isFirstSyncCompleted } = useSystemStatus();
  // On mobile the header has a back button too; elsewhere the button in the middle is the one
  // given here.
  return (
    <View className="flex-1 bg-background-0">
      <ScreenHeader title="المعالجة" onBack={useIsMobile() ? onBack : null} />
      <View className="flex-1 items-center justify-center px-6">
        {isFirstSyncCompleted ? (
          <NonIdealState
            testID="treatment-not-found"
            icon={icon}
            title="لم نعثر على هذه المعالجة"
            subtitle="قد تكون حُذفت، أو أنها لا تخصّ العيادة المختارة."
            action={action}
          />
        ) : (
          <FirstSyncState name="المعالجة" action={action} />
        )}
      </View>
    </View>
  );
}
