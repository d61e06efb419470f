import { type ComponentType, type ReactNode, type Ref, useRef, useState } from 'react';
import { type GestureResponderEvent, Pressable, type StyleProp, View, type ViewStyle } from 'react-native';
import { DiagonalStripes } from '#/components/DiagonalStripes';
import type { ContextTriggerProps } from '#/components/layers/ResponsiveMenu';
import { Text } from '#/components/Text';
import { useGetAccessibleColors } from '#/components/useGetAccessibleColors';
import { useResolvedTheme } from '#/library/theme/themeMode';
import { getTreatmentTypeAccentColor } from '#/records/services/treatmentTypeHexColor';
import { mergeClasses } from '#/utils/mergeClasses';
import { AppointmentStatusBadge } from './AppointmentStatusBadge';
import { ChipItem, ChipMark } from './ChipItem';
import {
  type CalendarItemSpan,
  isAppointment,
  isCancelled,
  isExternalEvent,
  TASK_BLOCK_MIN_HEIGHT,
  type TaskToggleProps,
} from './calendarItem';
import { ItemMark } from './ItemMark';
import { ListedItem } from './ListedItem';
import { BLACK, mixRgb, WHITE } from './mixRgb';
import { FLASHED, useIsFlashed } from './useIsFlashed';
import { useVisitState } from './useVisitState';
import { isOver } from './visitState';

const PRESSED_SHADE = 0.05;
const TAP_SLOP = 10;

type PointerPosition = { x: number; y: number };

/** The position of a mouse; undefined for fingers and keys. */
const placeOf = ({ nativeEvent }: GestureResponderEvent): PointerPosition | undefined => {
  const { clientX: x, clientY: y } = nativeEvent as { clientX?: number; clientY?: number };
  return x === undefined || y === undefined ? undefined : { x, y };
};

type Props = Partial<Pick<ContextTriggerProps, 'onLongPress' | 'onContextMenu'>> & {
  span: CalendarItemSpan;
  /** Draws a chip: one line without a time, as above the hours of a day. Else this is a row of a list. */
  compact?: boolean;
  TaskToggle?: ComponentType<TaskToggleProps>;
  /** The width of a chip that may be narrow. */
  drawnWidth?: number;
  /** Stands before the name of a chip, in place of its icon. */
  mark?: ReactNode;
  /** What follows the name of a chip. */
  afterChildren?: ReactNode;
  onPress?: () => void;
  /** The day of a chip, for screen readers. */
  spokenDay?: string;
  ref?: Ref<View>;
  className?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/**
 * A calendar item outside the hours of a day, as in a list or above a day's column. (`RawBlock` draws those among the
 * hours, and is not built on this.) The caller positions it.
 */
export function RawBlockBase({
  span,
  compact = false,
  TaskToggle,
  drawnWidth,
  mark,
  afterChildren,
  onPress,
  spokenDay,
  onLongPress,
  onContextMenu,
  ref,
  className,
  style,
  testID,
}: Props) {
  const { meta = {} } = span;
  const isCancelledVisit = isAppointment(meta) && isCancelled(meta);
  const state = useVisitState(meta);
  const getColors = useGetAccessibleColors();
  const colors = getColors(isOver(state) ? null : meta.color);
  const isDark = useResolvedTheme() === 'dark';
  const [isHeld, setIsHeld] = useState(false);
  const pressedAt = useRef<PointerPosition>(undefined);

  const heldColor = mixRgb(colors.background, isDark ? WHITE : BLACK, PRESSED_SHADE);
  const backgroundColor = isExternalEvent(meta) ? undefined : colors.background;
  const hasToggle = meta.type === 'task' && TaskToggle !== undefined;
  const before = compact ? (
    (mark ?? <ChipMark meta={meta} colors={colors} TaskToggle={TaskToggle} drawnWidth={drawnWidth} />)
  ) : (
    <>
      {isCancelledVisit && <DiagonalStripes base={colors.background} accent={colors.highlighted} />}
      <View
        className="absolute start-0 top-0 bottom-0 w-1"
        style={{
          backgroundColor: isAppointment(meta)
            ? getTreatmentTypeAccentColor(meta.treatment_type?.id, getColors)
            : colors.border,
        }}
      />
    </>
  );
  // In a list it stands at the end, so that all times lie below each other.
  const after = !compact && !isAppointment(meta) && (
    <ItemMark meta={meta} color={colors.icon} TaskToggle={TaskToggle} />
  );
  const look = {
    className: mergeClasses(
      'flex-row items-center overflow-hidden rounded-sm border bg-background-0',
      compact ? 'gap-1 px-1.5' : 'min-h-14 gap-2 ps-3.5 pe-2.5',
      isCancelledVisit && 'opacity-60',
      useIsFlashed(meta) && FLASHED,
      className,
    ),
    style: [
      { borderColor: colors.highlighted, backgroundColor: isHeld ? heldColor : backgroundColor },
      compact && { height: TASK_BLOCK_MIN_HEIGHT },
      style,
    ],
  };
  const content = compact ? (
    <>
      <ChipItem meta={meta} colors={colors} drawnWidth={drawnWidth}>
        {afterChildren}
      </ChipItem>
      {spokenDay && <Text className="sr-only">{spokenDay}</Text>}
    </>
  ) : (
    <>
      <ListedItem span={span} colors={colors} />
      {state && <AppointmentStatusBadge state={state} className="px-2 py-1" />}
    </>
  );
  if (!onPress) {
    return (
      <View ref={ref} testID={testID} {...look}>
        {before}
        {content}
        {after}
      </View>
    );
  }
  const press = (event: GestureResponderEvent) => {
    const [from, to] = [pressedAt.current, placeOf(event)];
    pressedAt.current = undefined;
    // A press that ends elsewhere was a drag, which doesn't open the item.
    if (!from || !to || Math.hypot(to.x - from.x, to.y - from.y) <= TAP_SLOP) onPress();
  };
  const button = {
    ref,
    testID,
    role: 'button',
    onPressIn: (event: GestureResponderEvent) => {
      pressedAt.current = placeOf(event);
      setIsHeld(true);
    },
    onPressOut: () => setIsHeld(false),
    onPress: press,
    onLongPress,
  } as const;
  // A task is ticked off beside its button: no control may stand in another.
  return hasToggle ? (
    <View {...{ onContextMenu }} {...look}>
      {before}
      <Pressable {...button} className="min-w-0 flex-1 flex-row items-center gap-1 self-stretch rounded-xs">
        {content}
      </Pressable>
      {after}
    </View>
  ) : (
    <Pressable {...button} {...{ onContextMenu }} {...look}>
      {before}
      {content}
      {after}
    </Pressable>
  );
}
