/*
 * Draws the SVG and, if there is an `onPress`, lays two kinds of press targets over it: a button
 * for each tooth and one layer for touches. Both report a tooth ID to the same handler. Both also
 * depend on `viewBox`: the buttons turn chart units into percentages of the view, and the touch
 * layer turns positions in the view back into chart units.
 */
import { type ComponentType, useRef } from 'react';
import { Pressable, type TextStyle, View } from 'react-native';
import { Defs, G, LinearGradient, Mask, Path, Rect, Stop, Svg, Text } from 'react-native-svg';
import { withUniwind } from 'uniwind';
import { useSvgIdPrefix } from '#/components/useSvgIdPrefix';
import type { ToothId } from '../toothIds';
import { type DrawingProps, FADED_SHARE, type ToothGroupProps } from './drawing.types';
import { crowns, toothAt } from './toothAt';

export { Path };

/** The SVG elements accept `style`, but their types lack it. */
const withClasses = <Props,>(part: ComponentType<Props>) =>
  withUniwind(part as ComponentType<Props & { style?: TextStyle }>);
export const SvgText = withClasses(Text);
/**
 * `Path` needs no such wrapping for its colours, since it inherits fill and stroke from the group
 * around it.
 */
const Group = withClasses(G);

/** Screen readers and keyboards can't reach SVG shapes on phones, so an invisible button lies over each tooth. */
export function Drawing({ viewBox, className, fadesOut, toothIds, getControl, onPress, children }: DrawingProps) {
  // The four numbers must be separated by single spaces; with commas, `Number` would give NaN.
  const [left = 0, top = 0, width = 1, height = 1] = viewBox.split(' ').map(Number);
  // A ref, because only the press handler reads it and a new layout needn't render again. It
  // starts at the width in chart units, which means a scale of 1 until the first layout.
  const shownWidth = useRef(width);
  const idOf = useSvgIdPrefix();
  // The box around all corners of a crown. In the whole chart, 289 wide, a crown from x = 28.9 to
  // x = 57.8 gets `left: 10%` and `width: 10%`. Percentages follow any size of the view, but match
  // the picture only if the view has the proportions of `viewBox`.
  const boxOf = (toothId: ToothId) => {
    const [xs, ys] = [0, 1].map((axis) => crowns[toothId].map((corner) => corner[axis] ?? 0)) as [number[], number[]];
    const [x, y] = [Math.min(...xs), Math.min(...ys)];
    return {
      left: `${((x - left) / width) * 100}%`,
      top: `${((y - top) / height) * 100}%`,
      width: `${((Math.max(...xs) - x) / width) * 100}%`,
      height: `${((Math.max(...ys) - y) / height) * 100}%`,
    } as const;
  };
  return (
    <View
      className={className}
      // In a right-to-left layout, React Native would swap `left` and `right` of the buttons.
      style={{ direction: 'ltr' }}
      onLayout={({ nativeEvent }) => (shownWidth.current = nativeEvent.layout.width)}
    >
      <Svg viewBox={viewBox} strokeLinecap="round" strokeLinejoin="round">
        {fadesOut && (
          <Defs>
            <LinearGradient id={idOf('fading')} x1="0" y1="0" x2="0" y2="1">
              <Stop offset={0} stopColor="#fff" stopOpacity={0} />
              <Stop offset={FADED_SHARE} stopColor="#fff" stopOpacity={1} />
              <Stop offset={1 - FADED_SHARE} stopColor="#fff" stopOpacity={1} />
              <Stop offset={1} stopColor="#fff" stopOpacity={0} />
            </LinearGradient>
            <Mask id={idOf('faded')} maskUnits="userSpaceOnUse" x={left} y={top} width={width} height={height}>
              <Rect x={left} y={top} width={width} height={height} fill={`url(#${idOf('fading')})`} />
            </Mask>
          </Defs>
        )}
        <G mask={fadesOut ? `url(#${idOf('faded')})` : undefined}>{children}</G>
      </Svg>
      {onPress &&
        toothIds.map((toothId) => (
          <Pressable
            key={toothId}
            {...getControl?.(toothId)}
            onPress={() => onPress(toothId)}
            className="absolute"
            style={boxOf(toothId)}
          />
        ))}
      {onPress && (
        // Takes the touches, above the buttons: the nearest tooth can only be found over the whole chart.
        <Pressable
          accessible={false}
          focusable={false}
          className="absolute inset-0"
          onPress={({ nativeEvent: { locationX, locationY } }) => {
            // Chart units per unit of layout: a chart 289 wide shown at 578 gives 0.5, so a touch
            // at 200 lies 100 units from `left`. The one scale serves both axes.
            const scale = width / shownWidth.current;
            const toothId = toothAt([left + locationX * scale, top + locationY * scale], toothIds);
            // Nothing happens when `toothAt` finds no tooth for the touch.
            if (toothId) onPress(toothId);
          }}
        />
      )}
    </View>
  );
}

/**
 * Takes only the look. The accessibility props sit on the buttons in `Drawing`, not on the shapes.
 */
export const ToothGroup = ({ className, strokeWidth, children }: ToothGroupProps) => (
  <Group className={className} strokeWidth={strokeWidth}>
    {children}
  </Group>
);
