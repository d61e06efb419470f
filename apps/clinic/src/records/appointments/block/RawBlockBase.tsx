import { type ReactNode, type Ref, useRef, useState } from 'react';
import { type GestureResponderEvent, Pressable, type StyleProp, View, type ViewStyle } from 'react-native';
import { DiagonalStripes } from '../../../components/DiagonalStripes';
import type { ContextTriggerProps } from '../../../components/layers/ResponsiveMenu';
import { useGetAccessibleColors } from '../../../components/useGetAccessibleColors';
import { useResolvedTheme } from '../../../library/theme/themeMode';
import { mergeClasses } from '../../../utils/mergeClasses';
import { getTreatmentTypeAccentColor } from '../../services/treatmentTypeHexColor';
import { BlockDoctorAvatar } from '../../team/BlockDoctorAvatar';
import { AppointmentStatusBadge } from '../AppointmentStatusBadge';
import { isStatusBadgeVisible } from '../appointmentStatus';
import { ListedAppointment, PlacedAppointment } from './BlockContent';
import { BAR_MIN_HEIGHT, blockDensity, showsCornerDecorations } from './blockDensity';
import { type AppointmentItemSpan, isCancelled } from './calendarItem';
import { BLACK, mixRgb, WHITE } from './mixRgb';

const HELD = 0.05;
const TAP_SLOP = 10;

type Place = { x: number; y: number };

/** Where a mouse was; fingers and keys don't say. */
const placeOf = ({ nativeEvent }: GestureResponderEvent): Place | undefined => {
  const { clientX: x, clientY: y } = nativeEvent as { clientX?: number; clientY?: number };
  return x === undefined || y === undefined ? undefined : { x, y };
};

type Props = Partial<Pick<ContextTriggerProps, 'onLongPress' | 'onContextMenu'>> & {
  span: AppointmentItemSpan;
  /** False for a row of a list, true for a single line; otherwise the block shows what it has room for. */
  compact?: boolean;
  /** Where it is known. */
  drawnHeight?: number | null;
  onPress?: () => void;
  ref?: Ref<View>;
  className?: string;
  style?: StyleProp<ViewStyle>;
  testID?: string;
};

/** An appointment, in the colour of its chair. Whoever draws it gives it its place. */
export function RawBlockBase({
  span,
  compact,
  drawnHeight = null,
  onPress,
  onLongPress,
  onContextMenu,
  ref,
  className,
  style,
  testID,
}: Props) {
  const { start, end, meta = {} } = span;
  const minutes = ((end.day - start.day) * 24 + end.hours - start.hours) * 60 + end.minutes - start.minutes;
  const density = blockDensity({ compact, minutes, drawnHeight });
  const getColors = useGetAccessibleColors();
  const colors = getColors(meta.color);
  const isDark = useResolvedTheme() === 'dark';
  const [isHeld, setIsHeld] = useState(false);
  const pressedAt = useRef<Place>(undefined);

  const isListed = compact === false;
  const { status, starts_at, ends_at, assigned_doctor_user_id: doctor } = meta;
  const hasStatus = starts_at && ends_at && isStatusBadgeVisible(status, { starts_at, ends_at }, new Date());
  const isDecorated = showsCornerDecorations(density, drawnHeight);
  const corner: ReactNode = hasStatus ? (
    <AppointmentStatusBadge
      status={status}
      startsAt={starts_at}
      endsAt={ends_at}
      className={isListed ? 'static px-2 py-1' : undefined}
    />
  ) : (
    // A list names the doctor.
    !isListed && doctor && <BlockDoctorAvatar userId={doctor} />
  );

  const look = {
    ref,
    testID,
    className: mergeClasses(
      'overflow-hidden rounded-sm border px-2.5',
      isListed && 'min-h-14 flex-row items-center gap-2 ps-3.5',
      isCancelled(meta) && 'opacity-60',
      className,
    ),
    style: [
      {
        backgroundColor: isHeld ? mixRgb(colors.background, isDark ? WHITE : BLACK, HELD) : colors.background,
        borderColor: colors.highlighted,
      },
      density === 'bar' && { minHeight: BAR_MIN_HEIGHT },
      style,
    ],
    children: (
      <>
        {isCancelled(meta) && <DiagonalStripes base={colors.background} accent={colors.highlighted} />}
        <View
          className="absolute start-0 top-0 bottom-0 w-1"
          style={{ backgroundColor: getTreatmentTypeAccentColor(meta.treatment_type?.id, getColors) }}
        />
        {isListed ? (
          <ListedAppointment span={span} colors={colors} />
        ) : (
          <PlacedAppointment
            span={span}
            colors={colors}
            density={density}
            drawnHeight={drawnHeight}
            hasCorner={isDecorated && Boolean(hasStatus)}
          />
        )}
        {isDecorated && corner}
      </>
    ),
  };
  if (!onPress) return <View {...look} />;
  const press = (event: GestureResponderEvent) => {
    const [from, to] = [pressedAt.current, placeOf(event)];
    pressedAt.current = undefined;
    // Who drags a block doesn't mean to open it.
    if (!from || !to || Math.hypot(to.x - from.x, to.y - from.y) <= TAP_SLOP) onPress();
  };
  return (
    <Pressable
      role="button"
      onPressIn={(event) => {
        pressedAt.current = placeOf(event);
        setIsHeld(true);
      }}
      onPressOut={() => setIsHeld(false)}
      onPress={press}
      onLongPress={onLongPress}
      {...{ onContextMenu }}
      {...look}
    />
  );
}
