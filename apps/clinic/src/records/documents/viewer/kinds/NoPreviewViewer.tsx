/*
 * Draws the placeholder for a document without a preview: its type's icon, its name, a button that
 * opens it in another application and, if `onDownload` is passed, one that downloads it. The state
 * of the file's download feeds both the open button and the progress bar. `describeDownloadView`
 * turns that state into what is drawn, and the label of the bar gets its percentage in the user's
 * locale.
 */
import Download from 'lucide-react-native/icons/download';
import ExternalLink from 'lucide-react-native/icons/external-link';
import { getIconForMimeType } from '#/components/files/getIconForMimeType';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { useIsLow } from '#/components/viewport';
import { documentDisplayName } from '#/library/files/documentNames';
import { useLocale } from '#/library/locale/LocaleProvider';
import { describeDownloadView, sayArriving } from '#/records/documents/transfers/describeDownloadView';
import { useEngineDownloadState } from '#/records/documents/transfers/useEngineTransfers';
import { useOpenDocument } from '#/records/documents/transfers/useOpenDocument';
import type { ViewerProps } from '../ViewerProps';

/** Stands for a file that can't be shown here, and offers to open it in another application or to download it. */
export default function NoPreviewViewer({ document, onDownload }: ViewerProps) {
  const { open, isOpening } = useOpenDocument(document.patient_profile_id);
  const transfer = useEngineDownloadState(document.file_id);
  // `transfer` may be empty, hence the `?.` below, while `download` can be read either way.
  const download = describeDownloadView(transfer);
  const { percentFormatter } = useLocale();
  // A download with an error is retried in the background, but the user may press again, too.
  const isBusy = isOpening || (download.active && !transfer?.errorCode);

  // A download that is active but has an error keeps its progress bar, which looks only at
  // `download.active`, while the button can be pressed again.
  return (
    <NonIdealState
      variant={useIsLow() ? 'compact' : 'default'}
      testID={`viewer-no-preview-${document.id}`}
      icon={stateIcon(getIconForMimeType(document.mime_type))}
      title={documentDisplayName(document.name)}
      titleTextComponent={SensitiveText}
      subtitle="لا يمكن عرض هذا النوع من الملفات هنا"
      action={{
        label: 'فتح في تطبيق آخر',
        icon: ExternalLink,
        // Nobody waits for this promise: the button learns that opening goes on from `isOpening`.
        onPress: () => void open(document),
        isLoading: isBusy,
        isDisabled: isBusy,
        testID: 'viewer-no-preview-open',
      }}
      actionIconWrapperClassName="rtl:-scale-x-100"
      secondaryAction={
        onDownload && {
          label: 'تحميل إلى الجهاز',
          icon: Download,
          onPress: onDownload,
          testID: 'viewer-no-preview-download',
        }
      }
      progress={
        download.active
          ? { value: download.progress, tone: 'positive', label: sayArriving(download, percentFormatter.format) }
          : undefined
      }
    />
  );
}
