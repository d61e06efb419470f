/*
 * Draws the teeth of the chosen dentition as SVG shapes with their numbers, inside a `Drawing`
 * that handles the presses. The per-tooth callbacks run here on each render, and their results go
 * to a memoized `Tooth`. `getGroupProps` is used twice: `Drawing` gets the function itself for its
 * buttons, and each tooth gets its result.
 */
import { memo } from 'react';
import { isSameContent } from '#/utils/isSameContent';
import { mergeClasses } from '#/utils/mergeClasses';
import { type Dentition, isInDentition, type ToothId, type ToothNumberingSystem } from '../toothIds';
import { CHART_SIZE } from './chartSize';
import { Drawing, Path, ToothGroup } from './drawing';
import type { ToothControl, ToothLook } from './drawing.types';
import { ToothTextSvg } from './ToothTextSvg';
import { toothShapes } from './toothShapes';

/**
 * The order of the keys in `toothShapes` is the order in which the teeth are drawn and handed to
 * `Drawing`.
 */
const ALL = Object.keys(toothShapes) as ToothId[];
/**
 * With the present size this is `0 0 289 358`: left, top, width and height in chart units.
 */
const WHOLE = `0 0 ${CHART_SIZE.width} ${CHART_SIZE.height}`;

type Props = {
  numberingSystem?: ToothNumberingSystem;
  dentition?: Dentition;
  className?: string;
  /** The part of the drawing to show. */
  viewBox?: string;
  fadesOut?: boolean;
  /** The props of a tooth as a control, of its lines, and of its number. */
  getGroupProps?: (toothId: ToothId) => ToothControl;
  getProps?: (toothId: ToothId) => ToothLook;
  getTextProps?: (toothId: ToothId) => { className?: string };
  onPress?: (toothId: ToothId) => void;
};

/** Both dentitions in one picture, as the dentist sees them: the patient's right side is on the left. */
export function CombinedTeethView({
  numberingSystem,
  dentition = 'both',
  className,
  viewBox = WHOLE,
  fadesOut,
  getGroupProps,
  getProps,
  getTextProps,
  onPress,
}: Props) {
  // The same list feeds the shapes and `Drawing`, so a tooth of the other dentition is neither
  // drawn nor found by a press.
  const toothIds = ALL.filter((toothId) => isInDentition(toothId, dentition));
  return (
    <Drawing
      viewBox={viewBox}
      fadesOut={fadesOut}
      className={className}
      toothIds={toothIds}
      getControl={getGroupProps}
      onPress={onPress}
    >
      {toothIds.map((toothId) => (
        <Tooth
          key={toothId}
          toothId={toothId}
          numberingSystem={numberingSystem}
          control={getGroupProps?.(toothId)}
          look={getProps?.(toothId)}
          number={getTextProps?.(toothId)}
        />
      ))}
    </Drawing>
  );
}

/**
 * Callbacks like those in `TeethSelectContent` build new objects for `look`, `control` and
 * `number` each time. React's default comparison by identity would then render every tooth again,
 * which is why `memo` is given its own comparison.
 */
type ToothProps = {
  toothId: ToothId;
  numberingSystem?: ToothNumberingSystem;
  control?: ToothControl;
  look?: ToothLook;
  number?: { className?: string };
};

// Memoized: selecting one tooth renders only that one again.
const Tooth = memo(({ toothId, numberingSystem, control, look, number }: ToothProps) => {
  // Only the outline takes the fill of its group. The inner lines need `fill="none"`, since SVG
  // also fills open paths.
  const { outline, innerLines } = toothShapes[toothId];
  return (
    <>
      <ToothGroup
        toothId={toothId}
        control={control}
        {...look}
        className={mergeClasses('fill-background-0 stroke-outline-400', look?.className)}
      >
        <Path d={outline} />
        <Path d={innerLines} fill="none" strokeWidth={0.8} strokeOpacity={0.45} />
      </ToothGroup>
      <ToothTextSvg
        toothId={toothId}
        numberingSystem={numberingSystem}
        className={mergeClasses('fill-typography-800 font-num-bold', number?.className)}
      />
    </>
  );
}, isSameContent);
