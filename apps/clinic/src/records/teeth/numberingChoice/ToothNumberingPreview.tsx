import { View } from 'react-native';
import { Text } from '#/components/Text';
import { useIsMobile } from '#/components/viewport';
import { mergeClasses } from '#/utils/mergeClasses';
import { CombinedTeethView } from '../chart/CombinedTeethView';
import type { ToothId, ToothNumberingSystem } from '../toothIds';

/** The part of the chart that is shown: the right molars of both jaws. */
const SHOWN = { left: 0, top: 64, width: 150, height: 230 };
const VIEW_BOX = Object.values(SHOWN).join(' ');

const toothLook = (toothId: ToothId) =>
  toothId === 'Tooth16' ? { className: 'fill-primary-100 stroke-primary-600', strokeWidth: 1.6 } : {};
const numberLook = () => ({ className: 'fill-typography-500' });

/** A part of the chart in one numbering system. */
export function ToothNumberingPreview({ numberingSystem }: { numberingSystem: ToothNumberingSystem }) {
  const isMobile = useIsMobile();
  return (
    <View pointerEvents="none" className="items-center">
      {/* Needed because the chart shows the patient as the dentist sees them: their right side is on the left. */}
      <View
        className={mergeClasses('items-center', isMobile ? 'flex-row-reverse gap-1' : 'absolute end-0 top-0 flex-col')}
      >
        <Text className="font-semibold text-sm">R</Text>
        <Text className="text-typography-500 text-xs">يمين</Text>
      </View>
      <View className={isMobile ? 'w-21' : 'w-26'} style={{ aspectRatio: SHOWN.width / SHOWN.height }}>
        <CombinedTeethView
          numberingSystem={numberingSystem}
          dentition="permanent"
          viewBox={VIEW_BOX}
          fadesOut
          className="size-full"
          getProps={toothLook}
          getTextProps={numberLook}
        />
      </View>
    </View>
  );
}
