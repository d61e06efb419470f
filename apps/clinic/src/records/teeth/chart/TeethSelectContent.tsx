/*
 * Shows the chart for a given selection and reports the whole new list on each press, without
 * keeping any selection itself. The numbering system comes from the caller or, through
 * `ClinicChart`, from a hook. `Chart` then turns `value` into the role, look and text classes of
 * each tooth for the lazily loaded drawing.
 */
import { useMemo } from 'react';
import { View } from 'react-native';
import { ThemedSuspenseAndErrorBoundary } from '#/components/boundaries/ThemedSuspenseAndErrorBoundary';
import { lazyContent } from '#/components/lazyPart';
import { mergeClasses } from '#/utils/mergeClasses';
import {
  type Dentition,
  type PalmerMark,
  type ToothId,
  type ToothNumberingSystem,
  toothNumberBySystem,
} from '../toothIds';
import { palmerPositionNames } from '../toothNumbers';
import { useToothNumberingSystem } from '../useToothNumberingSystem';
import { CHART_SIZE } from './chartSize';
import { toggleTooth } from './teethSelection';

/**
 * Loads the drawing and its tooth shapes when first needed. A static import of that module here
 * would load them up front. Its component is a named export, so it is handed over as `default`.
 */
const CombinedTeethView = lazyContent(async () => ({
  default: (await import('./CombinedTeethView')).CombinedTeethView,
}));

/** A tooth's name for screen readers, which can't pronounce Palmer's marks. */
const spokenTooth = (toothId: ToothId, system: ToothNumberingSystem) => {
  // A Palmer number starts with its mark. The mark is cut off, put into words and placed after the
  // rest. In the other systems the number is read as it is, so `Tooth36` in ISO 3950 becomes "السن
  // 36".
  const number = toothNumberBySystem[system][toothId];
  return `السن ${system === 'palmer' ? `${number.slice(1)} ${palmerPositionNames[number.charAt(0) as PalmerMark]}` : number}`;
};

export type TeethSelectContentProps = {
  value: readonly ToothId[];
  onChange?: (value: ToothId[]) => void;
  readOnly?: boolean;
  /** By default, the clinic's. */
  numberingSystem?: ToothNumberingSystem;
  dentition?: Dentition;
  className?: string;
  selectedClassName?: string;
  unselectedClassName?: string;
};

/** The chart, whose teeth are checkboxes unless it is read-only. Its space is reserved while it loads. */
export const TeethSelectContent = ({ numberingSystem, className, ...props }: TeethSelectContentProps) => (
  <View
    className={mergeClasses('w-full shrink', className)}
    style={{ aspectRatio: CHART_SIZE.width / CHART_SIZE.height }}
  >
    <ThemedSuspenseAndErrorBoundary fallbackLoading={<View />}>
      {numberingSystem ? <Chart {...props} numberingSystem={numberingSystem} /> : <ClinicChart {...props} />}
    </ThemedSuspenseAndErrorBoundary>
  </View>
);

type ChartProps = Omit<TeethSelectContentProps, 'className'> & { numberingSystem: ToothNumberingSystem };

/**
 * A component of its own, because a hook can't be called conditionally: when the caller names a
 * system, the hook doesn't run at all.
 */
const ClinicChart = (props: Omit<ChartProps, 'numberingSystem'>) => (
  <Chart {...props} numberingSystem={useToothNumberingSystem()} />
);

function Chart({
  value,
  onChange,
  readOnly = false,
  numberingSystem,
  dentition,
  selectedClassName = 'fill-primary-100 stroke-primary-600',
  unselectedClassName = 'fill-background-0 stroke-outline-400',
}: ChartProps) {
  // The dependencies must include everything the callbacks read, or the chart would go on showing
  // an old selection.
  const options = useMemo(() => {
    const isChosen = (toothId: ToothId) => value.includes(toothId);
    return {
      getGroupProps: readOnly
        ? undefined
        : (toothId: ToothId) => ({
            role: 'checkbox' as const,
            'aria-checked': isChosen(toothId),
            'aria-label': spokenTooth(toothId, numberingSystem),
            testID: `tooth-${toothId}`,
          }),
      // A chosen tooth also gets a thicker line, so the selection doesn't rest on colour alone.
      getProps: (toothId: ToothId) =>
        isChosen(toothId)
          ? { className: selectedClassName, strokeWidth: 1.6 }
          : { className: unselectedClassName, strokeWidth: 1 },
      getTextProps: () => ({ className: readOnly ? 'fill-typography-500' : 'fill-typography-800' }),
    };
  }, [value, readOnly, numberingSystem, selectedClassName, unselectedClassName]);
  // Leaving out `onPress` when read-only also removes the press targets, as `Drawing` adds them
  // only when it has a handler. Otherwise `toggleTooth` works out the new list from the current
  // `value`.
  return (
    <CombinedTeethView
      className="absolute inset-0 size-full"
      numberingSystem={numberingSystem}
      dentition={dentition}
      onPress={readOnly ? undefined : (toothId) => onChange?.(toggleTooth(value, toothId))}
      {...options}
    />
  );
}
