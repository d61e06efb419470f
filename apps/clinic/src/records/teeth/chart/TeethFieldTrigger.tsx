/*
 * Renders the box that opens the chart, with the chosen teeth as chips. The box can appear twice
 * in a row: first empty, as the loading fallback named by the label alone, then filled by
 * `TeethFieldTrigger` once its hooks have their data. `fitTeeth` decides what becomes a joined
 * label, a chip of its own or just part of a count.
 */
import ChevronLeft from 'lucide-react-native/icons/chevron-left';
import type { ReactNode } from 'react';
import { Pressable, View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { useFieldMessage } from '#/components/Field';
import { Icon } from '#/components/Icon';
import { inputLook } from '#/components/inputLook';
import type { TriggerProps } from '#/components/layers/ResponsiveLayer';
import { Text } from '#/components/Text';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { toothNumberText } from '../toothNumbers';
import { useToothNumberingSystem } from '../useToothNumberingSystem';
import { useToothNumbersTextFor } from '../useToothNumbersText';
import type { TeethTriggerState } from './TeethSelect';
import { fitTeeth } from './teethSelection';

/**
 * While the layer is open, `teeth` is the selection that isn't saved yet, so the chips follow each
 * press on the chart.
 */
type Props = TeethTriggerState & { trigger: TriggerProps };

/**
 * Opens the chart from a box that looks like the form's other fields.
 *
 *     <TeethSelectField name="involved_teeth" label="الأسنان" renderTrigger={renderTeethFieldTrigger} />
 */
export const renderTeethFieldTrigger = (trigger: TriggerProps, state: TeethTriggerState) => {
  // The fallback gets the same props as the loaded box, `trigger` included, so the box has its
  // press handling while it loads.
  const props = { ...state, trigger };
  return (
    <ThemedSuspenseAndErrorBoundary fallbackLoading={<Box {...props} name={state.label} />}>
      <TeethFieldTrigger {...props} />
    </ThemedSuspenseAndErrorBoundary>
  );
};

function TeethFieldTrigger(props: Props) {
  const { teeth, label } = props;
  // These hooks are called in a component below the boundary. In `renderTeethFieldTrigger`, a
  // plain function, they would run as part of the caller's render, outside the boundary.
  const system = useToothNumberingSystem();
  const { numberFormatter, listFormatterOf } = useLocale();
  const { labels, shown, hiddenCount } = fitTeeth(teeth);
  // Made from all teeth, not only those in `shown`, so a screen reader also gets the ones that the
  // box merely counts. When it is empty, the name is the label without a colon.
  const text = useToothNumbersTextFor(teeth, system);
  return (
    <Box {...props} name={text ? `${label}: ${text}` : label}>
      {labels.length > 0 && <Chip>{listFormatterOf('conjunction').format(labels)}</Chip>}
      {shown.map((tooth) => (
        <Chip key={tooth}>{toothNumberText(tooth, system, numberFormatter)}</Chip>
      ))}
      {/* The right-to-left mark keeps the plus sign before the number. */}
      {hiddenCount > 0 && (
        <Text className="shrink-0 text-sm text-typography-600">{`\u200f+${numberFormatter.format(hiddenCount)}`}</Text>
      )}
      {teeth.length === 0 && <Text className="text-typography-500">اختيار</Text>}
    </Box>
  );
}

/**
 * The order of the spreads matters: props in `trigger` win over the name and the field's message
 * props, but can't replace `testID` or `className`.
 */
const Box = ({ trigger, isOpen, isInvalid, name, children }: Props & { name: string; children?: ReactNode }) => (
  <Pressable
    role="button"
    aria-label={name}
    {...useFieldMessage()}
    {...trigger}
    testID="teeth-field"
    className={mergeClasses(inputLook({ isFocused: isOpen, isInvalid }), 'flex-row items-center gap-2')}
  >
    <View className="min-w-0 flex-1 flex-row items-center gap-1.5">{children}</View>
    <Icon as={ChevronLeft} className="size-5 text-typography-600" />
  </Pressable>
);

/**
 * Chips may shrink and cut their text to one line, whereas the count beside them is `shrink-0` and
 * keeps its width.
 */
const Chip = ({ children }: { children: ReactNode }) => (
  <View className="h-7 shrink justify-center rounded-sm bg-primary-100 px-2">
    <Text numberOfLines={1} className="text-primary-800">
      {children}
    </Text>
  </View>
);
