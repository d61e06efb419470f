/*
 * Lists rejected files with their reasons and offers the way on that fits the case. With
 * acceptable files waiting, the user can confirm and have them added; with none, but a full device
 * among the reasons, a button leads to the storage settings instead. The layer decides nothing
 * about the files itself: it gets the finished lists and answers through `onConfirm` and
 * `onCancel`. With no rejected files it shows a placeholder and no footer.
 */
import { useRouter } from 'expo-router';
import TriangleAlert from 'lucide-react-native/icons/triangle-alert';
import { View } from 'react-native';
import { Button, ButtonText } from '#/components/Button';
import { CancelButton, FormButtons } from '#/components/forms/FormButtons';
import { Icon } from '#/components/Icon';
import { ResponsiveLayer } from '#/components/layers/ResponsiveLayer';
import { NonIdealState } from '#/components/NonIdealState';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { countFiles, countTreatedFiles } from '#/utils/countFiles';
import type { UploadRejection } from './UploadedFile';
import { SKIPPED_TITLE } from './useFileIngestion';
import { rejectionLabel } from './validateUploadedFiles';

type Props = {
  isOpen: boolean;
  rejected: readonly UploadRejection[];
  /** The number of acceptable files, which wait for `onConfirm`. */
  acceptedCount: number;
  /** Whether other files of the same choice have been added already. */
  isAfterwards: boolean;
  onConfirm: () => void;
  /**
   * Runs when the layer is closed, and also on the way to the storage settings.
   */
  onCancel: () => void;
};

/** Says which of the offered files are left out, and why, before the others are added. */
export function SkippedFilesLayer({ isOpen, rejected, acceptedCount, isAfterwards, onConfirm, onCancel }: Props) {
  const { format } = useLocale().numberFormatter;
  const router = useRouter();
  // Used only when `acceptedCount` is 0. After an earlier part of the choice was added, it would
  // be untrue that none of the files was accepted, so the wording then speaks just of the files
  // listed.
  const introduction = isAfterwards ? 'تعذّرت إضافة الملفات التالية:' : 'تعذّر قبول أي من الملفات المحددة:';
  // One such file is enough, whatever the other reasons are. The button it allows still gives way
  // to confirming: with 2 acceptable files and a full device, the footer offers to continue, not
  // to make room.
  const isDeviceFull = rejected.some(({ reason }) => reason === 'device_storage_full');
  const makeRoom = () => {
    // The layer is dismissed first, so that it doesn't stay open over the settings page that is
    // pushed next.
    onCancel();
    router.push('/settings/storage', { withAnchor: true });
  };
  return (
    <ResponsiveLayer
      title={SKIPPED_TITLE}
      isOpen={isOpen}
      onClose={onCancel}
      testID="skipped-files"
      footer={
        rejected.length > 0 && (
          <FormButtons
            save={
              acceptedCount > 0 ? (
                <Button testID="skipped-files-confirm" onPress={onConfirm}>
                  <ButtonText>{`متابعة رفع ${countTreatedFiles(acceptedCount, format)}`}</ButtonText>
                </Button>
              ) : (
                isDeviceFull && (
                  <Button testID="skipped-files-make-room" onPress={makeRoom}>
                    <ButtonText>تحرير مساحة</ButtonText>
                  </Button>
                )
              )
            }
            beside={<CancelButton testID="skipped-files-cancel" />}
          />
        )
      }
    >
      {rejected.length === 0 ? (
        <NonIdealState variant="compact" title="لا شيء لتخطّيه" />
      ) : (
        <View className="gap-3">
          <Text className="text-sm text-typography-700">
            {acceptedCount > 0 ? `سيُرفع ${countFiles(acceptedCount, format)}، وستُتخطّى الملفات التالية:` : introduction}
          </Text>
          <View role="list" className="gap-1">
            {rejected.map(({ name, reason }, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: two files can have the same name, and none is ever moved
              <View key={index} role="listitem" className="min-h-11 flex-row items-center gap-3">
                <Icon as={TriangleAlert} className="size-5 shrink-0 text-warning-700" />
                <View className="min-w-0 flex-1">
                  <Text numberOfLines={1} className="text-sm">
                    {name}
                  </Text>
                  <Text className="text-typography-500 text-xs">{rejectionLabel(reason, format)}</Text>
                </View>
              </View>
            ))}
          </View>
        </View>
      )}
    </ResponsiveLayer>
  );
}
