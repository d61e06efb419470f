import Download from 'lucide-react-native/icons/download';
import { getIconForMimeType } from '../../../../components/files/getIconForMimeType';
import { NonIdealState, stateIcon } from '../../../../components/NonIdealState';
import { SensitiveText } from '../../../../components/sensitive/SensitiveText';
import type { ViewerProps } from '../ViewerProps';

/** For files that can't be shown here: what it is, and how to see it elsewhere. */
export default function NoPreviewViewer({ document, onDownload }: ViewerProps) {
  return (
    <NonIdealState
      testID={`viewer-no-preview-${document.id}`}
      icon={stateIcon(getIconForMimeType(document.mime_type))}
      title={document.name ?? 'بدون عنوان'}
      titleTextComponent={SensitiveText}
      subtitle="لا يمكن عرض هذا النوع من الملفات هنا"
      action={
        onDownload && {
          label: 'تحميل إلى الجهاز',
          icon: Download,
          onPress: onDownload,
          testID: 'viewer-no-preview-download',
        }
      }
    />
  );
}
