/*
 * Draws the bar above the shown document: its name, date and size, then the buttons. It keeps no
 * state, and every press goes to the parent through a callback. The zoom buttons send the commands
 * of the gallery control, so the bar needs to know nothing about the picture's scale. On mobile
 * the date and size move from below the name to a row of their own under the buttons.
 */
import Download from 'lucide-react-native/icons/download';
import Scan from 'lucide-react-native/icons/scan';
import X from 'lucide-react-native/icons/x';
import ZoomIn from 'lucide-react-native/icons/zoom-in';
import ZoomOut from 'lucide-react-native/icons/zoom-out';
import { View } from 'react-native';
import { SensitiveText } from '#/components/sensitive/SensitiveText';
import { Text } from '#/components/Text';
import { useIsMobile } from '#/components/viewport';
import { documentDisplayName } from '#/library/files/documentNames';
import { useLocale } from '#/library/locale/LocaleProvider';
import { useShortDate } from '#/library/locale/useShortDate';
import { mergeClasses } from '#/utils/mergeClasses';
import type { ExplorerDocument } from '../ExplorerDocument';
import { formatBytesHuman } from './formatBytesHuman';
import { ViewerButton } from './ViewerButton';
import type { GalleryCommand } from './zoom/galleryControl';

type Props = {
  document: ExplorerDocument;
  /** Whether the document can be zoomed. */
  showZoom: boolean;
  /**
   * Receives `{ type: 'zoom', dir }` with `in`, `out` or `reset`. These are the same commands that
   * the keys produce.
   */
  onZoom: (command: GalleryCommand) => void;
  onDownload: () => void;
  onClose: () => void;
  /**
   * Added to the 12 of padding above the bar, so that its content starts below the inset while the
   * background reaches the top edge.
   */
  topInset: number;
};

/** Names the shown document, and has the buttons for it. */
export function Toolbar({ document, showZoom, onZoom, onDownload, onClose, topInset }: Props) {
  const { locale } = useLocale();
  const shortDate = useShortDate();
  const isMobile = useIsMobile();
  const { taken_at: takenAt, created_at: createdAt, size_bytes: size } = document;
  // The time of taking goes before the time of adding. The word in front of the date is chosen by
  // `takenAt` as well, so the two have to be changed together.
  const date = takenAt ?? createdAt;
  // Built once and placed in one of two spots below. Either part can be missing, and the dot is
  // drawn between them on wide screens if both are there. A size of 0 counts as missing: the
  // explicit `null` keeps a bare 0 from being rendered outside a `Text`, which React Native
  // doesn't allow.
  const details = (
    <View className={isMobile ? 'mt-1 w-full' : 'flex-row gap-1.5'}>
      {date && (
        <Text numberOfLines={1} className="text-white/70 text-xs">
          {takenAt ? 'التُقطت' : 'أُضيفت'} {shortDate(date, { withTime: true })}
        </Text>
      )}
      {!isMobile && date && size ? <Text className="text-white/70 text-xs">•</Text> : null}
      {size ? <Text className="text-white/70 text-xs">{formatBytesHuman(size, locale)}</Text> : null}
    </View>
  );
  // `min-w-0 flex-1` lets a long name shrink to one cut-off line instead of pushing the buttons
  // out of the row.
  return (
    <View testID="viewer-toolbar" className="bg-black/80 px-4 pb-3" style={{ paddingTop: 12 + topInset }}>
      <View className="flex-row items-center gap-2">
        <View className="min-w-0 flex-1">
          <SensitiveText numberOfLines={1} className={mergeClasses('font-medium text-white', isMobile && 'text-base')}>
            {documentDisplayName(document.name)}
          </SensitiveText>
          {!isMobile && details}
        </View>
        {showZoom && (
          <>
            <ViewerButton
              icon={ZoomOut}
              label="تصغير"
              testID="viewer-zoom-out"
              onPress={() => onZoom({ type: 'zoom', dir: 'out' })}
            />
            <ViewerButton
              icon={ZoomIn}
              label="تكبير"
              testID="viewer-zoom-in"
              onPress={() => onZoom({ type: 'zoom', dir: 'in' })}
            />
            <ViewerButton
              icon={Scan}
              label="إظهار الصورة كاملة"
              testID="viewer-zoom-reset"
              onPress={() => onZoom({ type: 'zoom', dir: 'reset' })}
            />
          </>
        )}
        <ViewerButton icon={Download} label="تحميل إلى الجهاز" testID="viewer-download" onPress={onDownload} />
        <View className={isMobile ? 'w-1' : 'mx-2 h-5 w-px bg-white/25'} />
        <ViewerButton icon={X} label="إغلاق" look="close" testID="viewer-close" onPress={onClose} />
      </View>
      {isMobile && details}
    </View>
  );
}
