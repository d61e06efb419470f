import { useValue } from '@legendapp/state/react';
import Images from 'lucide-react-native/icons/images';
import WifiOff from 'lucide-react-native/icons/wifi-off';
import { View } from 'react-native';
import { FirstSyncState } from '#/components/lists/FirstSyncState';
import { NonIdealState, stateIcon, waitingIcon } from '#/components/NonIdealState';
import { useIsTouch } from '#/components/viewport';
import { isTrulyOffline$ } from '#/library/session/offline';
import { ADD_FILES, TAKE_PHOTO } from './AddDocuments';

const icon = stateIcon(Images);
const offlineIcon = stateIcon(WifiOff);

type Props = {
  isOfTreatment: boolean;
  /** Whether filled forms stand above: they are documents, too. */
  hasForms: boolean;
  /** Whether all of the clinic's documents have reached this device. */
  isComplete: boolean;
  /** Says that files are being added, while they are. */
  addingText: string | undefined;
  /** Absent, like `onPhotograph`, for members who may add no documents. */
  onPick?: () => void;
  onPhotograph?: () => void;
};

/** The empty state of a list of documents: there are none, or they haven't reached this device yet. */
export const NoDocuments = (props: Props) => (
  <View className="items-center px-6 py-8">
    <Content {...props} />
  </View>
);

function Content({ isOfTreatment, hasForms, isComplete, addingText, onPick, onPhotograph }: Props) {
  const isTouch = useIsTouch();
  const isOffline = useValue(isTrulyOffline$);
  if (addingText) return <NonIdealState variant="compact" icon={waitingIcon} title={addingText} />;

  const actions = {
    action: onPick && { ...ADD_FILES, onPress: onPick, testID: 'add-first-documents' },
    secondaryAction: onPhotograph && {
      ...TAKE_PHOTO,
      variant: 'outline' as const,
      onPress: onPhotograph,
      testID: 'photograph-first-document',
    },
  };
  if (!isComplete && !isOffline) return <FirstSyncState variant="compact" name="الوثائق" {...actions} />;
  if (!isComplete) {
    return (
      <NonIdealState
        variant="compact"
        icon={offlineIcon}
        title="لم تصل الوثائق إلى هذا الجهاز بعد"
        subtitle={`تصل حين يعود الاتصال بالإنترنت.${onPick ? ' ما يُضاف الآن يُحفظ هنا ويُرفع لاحقًا.' : ''}`}
        {...actions}
      />
    );
  }
  return (
    <NonIdealState
      variant="compact"
      icon={icon}
      title={`${hasForms ? 'لا وثائق أخرى' : 'لا وثائق'} ${isOfTreatment ? 'لهذه المعالجة' : 'لهذا المريض'}`}
      subtitle={
        onPick &&
        (isTouch
          ? 'هنا تُحفظ الصور وصور الأشعة والتقارير.'
          : 'هنا تُحفظ الصور وصور الأشعة والتقارير. يمكن أيضًا سحبها إلى هنا أو لصقها.')
      }
      {...actions}
    />
  );
}
