/*
 * Builds the menu entries that pause or resume uploads and downloads, and one that leads to the
 * failed transfers. Each direction is matched with its part of the transfer summary, and nextStep
 * decides whether it gets an entry, with which action and count. Pressing an entry pauses or
 * resumes its whole kind of transfer, not single files. Failed transfers are taken out of the
 * summary first and shown above the directions.
 */
import CloudDownload from 'lucide-react-native/icons/cloud-download';
import CloudUpload from 'lucide-react-native/icons/cloud-upload';
import { View } from 'react-native';
import { FailedTransfersGlyph } from '#/components/files/FailedTransfersGlyph';
import { CloudAlertIcon } from '#/components/icons';
import { menuParts } from '#/components/layers/MenuParts';
import { DOT } from '#/components/lists/WholeParts';
import { Text } from '#/components/Text';
import type { TransferKindSummary } from '#/library/files/summary/TransferSummary';
import { useTransferControls } from '#/library/files/summary/useTransferControls';
import { useTransferSummary } from '#/library/files/summary/useTransferSummary';
import { TransferKind } from '#/library/files/vocabulary';
import { useLocale } from '#/library/locale/LocaleProvider';
import { countFiles } from '#/utils/countFiles';

const { Item, Label, Icon, Separator } = menuParts;

/**
 * The part is the key under which the summary holds this direction, and also ends the entry's key
 * and test ID, such as "pause-uploads". The order here is the order in the menu.
 */
const DIRECTIONS = [
  {
    kind: TransferKind.Upload,
    part: 'uploads',
    icon: CloudUpload,
    pause: 'إيقاف الرفع مؤقتًا',
    resume: 'استئناف الرفع',
  },
  {
    kind: TransferKind.Download,
    part: 'downloads',
    icon: CloudDownload,
    pause: 'إيقاف التنزيل مؤقتًا',
    resume: 'استئناف التنزيل',
  },
] as const;

/** The action of a direction's entry, and the number of its files; null while there is nothing to pause or resume. */
const nextStep = ({ paused, pausedCount, inFlightCount }: TransferKindSummary) => {
  // Files in flight win over paused ones: with 3 in flight and 2 paused, the entry offers to pause
  // and counts 3.
  if (!paused && inFlightCount > 0) return { isPause: true, count: inFlightCount };
  // A paused direction counts both groups and keeps its entry even at 0, so that it can still be
  // resumed.
  return paused || pausedCount > 0 ? { isPause: false, count: pausedCount + inFlightCount } : null;
};

/** The profile menu's entries for running and failed transfers. These are read only while the menu is open. */
export default function TransferMenuEntries({ onOpenFailed }: { onOpenFailed: () => void }) {
  const { failed, ...summary } = useTransferSummary();
  const { pauseAll, resumeAll } = useTransferControls();
  const { numberFormatter, percentFormatter } = useLocale();
  const directions = DIRECTIONS.flatMap(({ part, kind, icon, pause, resume }) => {
    const step = nextStep(summary[part]);
    if (!step) return [];
    // Rounded down to whole hundredths, so that 0.996 is formatted from 0.99 and can't show as
    // complete too early.
    const percent = percentFormatter.format(Math.floor(summary[part].fraction * 100) / 100);
    // A count of 0 and the percentage of a paused direction become false and are filtered out. If
    // neither is left, the state is "" and the entry has no second line.
    return {
      key: `${step.isPause ? 'pause' : 'resume'}-${part}`,
      icon,
      label: step.isPause ? pause : resume,
      state: [step.count > 0 && countFiles(step.count, numberFormatter.format), step.isPause && percent]
        .filter(Boolean)
        .join(DOT),
      act: () => void (step.isPause ? pauseAll : resumeAll)(kind),
    };
  });
  // Returns before the separator too, which would otherwise divide nothing.
  if (!failed.length && !directions.length) return null;
  return (
    <>
      {failed.length > 0 && (
        <Item textValue="عمليات نقل فاشلة" testID="failed-transfers" onPress={onOpenFailed}>
          <Icon as={CloudAlertIcon} />
          <Label>عمليات نقل فاشلة</Label>
          <FailedTransfersGlyph count={failed.length} />
        </Item>
      )}
      {directions.map(({ key, icon, label, state, act }) => (
        <Item key={key} textValue={label} testID={key} onPress={act}>
          <Icon as={icon} />
          <View className="shrink">
            <Label>{label}</Label>
            {state !== '' && <Text className="text-typography-500 text-xs">{state}</Text>}
          </View>
        </Item>
      ))}
      <Separator />
    </>
  );
}
