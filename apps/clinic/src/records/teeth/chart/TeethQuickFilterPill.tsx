/*
 * Shows a filter pill whose popover holds the chart. There is no saving step as in `TeethSelect`:
 * each press on a tooth calls `onChange` at once, and the new selection shows when the parent
 * passes it back as `value`. `NumberedPill` adds the tooth numbers to the text, and until they
 * have loaded the same `Pill` appears with just its label.
 */
import RotateCcw from 'lucide-react-native/icons/rotate-ccw';
import { View } from 'react-native';
import { Button, ButtonIcon, type ButtonSize, ButtonText } from '#/components/Button';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { ResponsiveLayerScrollView } from '#/components/layers/ResponsiveLayer';
import { QuickFilterPopover } from '#/components/pills/QuickFilterPopover';
import { TeethIcon } from '../TeethIcon';
import type { ToothId } from '../toothIds';
import { useToothNumbersText } from '../useToothNumbersText';
import { TeethSelectContent } from './TeethSelectContent';

type Props = {
  /**
   * Null and an empty list mean the same here: the pill is inactive and its reset button disabled.
   */
  value: readonly ToothId[] | null;
  /** Called with null when no tooth is selected. */
  onChange: (teeth: ToothId[] | null) => void;
  size?: ButtonSize;
  openOnHover?: boolean;
};

const LABEL = 'الأسنان';
/**
 * One shared list, so that null gives the same reference on every render and the chart's
 * `useMemo`, which depends on `value`, isn't run again for nothing.
 */
const NO_TEETH: readonly ToothId[] = [];

/** A pill that filters by teeth, which are selected on a chart. */
export const TeethQuickFilterPill = (props: Props) => (
  <ThemedSuspenseAndErrorBoundary fallbackLoading={<Pill {...props} text={LABEL} />}>
    <NumberedPill {...props} />
  </ThemedSuspenseAndErrorBoundary>
);

function NumberedPill(props: Props) {
  const numbers = useToothNumbersText(props.value ?? NO_TEETH);
  return <Pill {...props} text={numbers ? `${LABEL}: ${numbers}` : LABEL} />;
}

/**
 * An empty selection never leaves as a list: if only `Tooth11` is chosen and it is pressed again,
 * the chart reports `[]` and `onChange` gets null.
 */
function Pill({ value, onChange, text, ...pill }: Props & { text: string }) {
  const teeth = value ?? NO_TEETH;
  const isActive = teeth.length > 0;
  return (
    <QuickFilterPopover
      {...pill}
      title="تصفية حسب الأسنان"
      layerSize="sm"
      icon={TeethIcon}
      text={text}
      isActive={isActive}
      testID="teeth-pill"
      footer={
        <Button
          size="sm"
          variant="outline"
          action="negative"
          isDisabled={!isActive}
          onPress={() => onChange(null)}
          testID="teeth-pill-reset"
        >
          <ButtonIcon as={RotateCcw} />
          <ButtonText>إعادة تعيين</ButtonText>
        </Button>
      }
    >
      <ResponsiveLayerScrollView contentContainerClassName="items-center px-4 pt-1 pb-4">
        <View className="min-h-[300px] w-full max-w-[380px]">
          <TeethSelectContent value={teeth} onChange={(chosen) => onChange(chosen.length > 0 ? chosen : null)} />
        </View>
      </ResponsiveLayerScrollView>
    </QuickFilterPopover>
  );
}
