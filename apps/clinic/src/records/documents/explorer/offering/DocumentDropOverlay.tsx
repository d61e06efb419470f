import FileDown from 'lucide-react-native/icons/file-down';
import { View } from 'react-native';
import { NonIdealState, stateIcon } from '#/components/NonIdealState';

const icon = stateIcon(FileDown);

type Props = {
  isDragOver: boolean;
  /** The space that stays free above the overlay, in pixels. */
  topInset?: number;
};

/** Says over the documents that what is dragged can be dropped here. */
export const DocumentDropOverlay = ({ isDragOver, topInset = 0 }: Props) =>
  isDragOver && (
    <View
      pointerEvents="none"
      style={{ top: topInset }}
      className="absolute inset-x-2 bottom-2 z-20 items-center justify-center rounded-lg border-2 border-primary-600 border-dashed bg-primary-50/95"
      testID="documents-drop-overlay"
    >
      <NonIdealState
        variant="compact"
        icon={icon}
        title="اترك الملفات هنا"
        subtitle="يمكن إضافة عدة ملفات في المرة الواحدة"
      />
    </View>
  );
