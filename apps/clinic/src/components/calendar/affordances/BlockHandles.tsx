import Move from 'lucide-react-native/icons/move';
import MoveVertical from 'lucide-react-native/icons/move-vertical';
import { Pressable, View } from 'react-native';
import { Icon, type IconComponent } from '#/components/Icon';
import { useLocale } from '#/library/locale/LocaleProvider';
import { mergeClasses } from '#/utils/mergeClasses';
import { useCalendar$ } from '../calendarContext';
import type { GridCell } from '../cells';
import { MINUTES_OF_DAY } from '../dayTime';
import { HandleInput } from '../interaction/HandleInput';
import { handleKeys } from './handleKeys';
import {
  actionPlaces,
  type BlockHandle,
  HANDLE_SIZES,
  type HandleVariant,
  handlePlaces,
  reachBeside,
} from './handlePlaces';

const HANDLES = {
  move: { icon: Move, label: 'نقل', testID: 'block-drag-handle' },
  start: { icon: MoveVertical, label: 'وقت البداية', testID: 'block-resize-top-start' },
  end: { icon: MoveVertical, label: 'وقت النهاية', testID: 'block-resize-bottom-end' },
} as const;

export type BlockAction = { icon: IconComponent; label: string; onPress: () => void; testID?: string };

type Props = {
  /** The block's size, in points. */
  width: number;
  height: number;
  variant: HandleVariant;
  startDate: Date;
  endDate: Date;
  /** The handles to show: those that the user may drag. */
  handles?: readonly BlockHandle[];
  /** An arrow key was pressed on a handle; `step` is in days and rows. */
  onStep: (handle: BlockHandle, step: GridCell) => void;
  /** Buttons beside the handle in the middle, as many as there is room for. */
  actions?: readonly BlockAction[];
};

/**
 * The handles of the chosen block, in front of it. A drag finds its handle with `handleAt`, not with these elements:
 * they mark the area in which a finger drags at once instead of scrolling.
 */
export function BlockHandles({
  width,
  height,
  variant,
  startDate,
  endDate,
  handles = ['move', 'start', 'end'],
  onStep,
  actions = [],
}: Props) {
  const { direction } = useCalendar$().peek();
  const { dayFormatter, hourMinuteFormatter } = useLocale();
  const isTouch = variant === 'touch';
  const places = handlePlaces({ width, height }, variant);
  const placesOfActions = actionPlaces({ width, height }, variant, actions.length);
  const { corner, center, hit } = HANDLE_SIZES[variant];
  const beside = reachBeside(width, variant);
  return (
    <View pointerEvents="box-none" className="absolute inset-0">
      {handles.map((handle) => {
        const { icon, label, testID } = HANDLES[handle];
        const { x, y } = places[handle];
        const start = Math.max(-beside, x - hit / 2);
        const time = handle === 'end' ? endDate : startDate;
        return (
          <HandleInput
            key={handle}
            testID={testID}
            pointerEvents={isTouch ? 'auto' : 'none'}
            className={mergeClasses(
              'absolute touch-none rounded-full',
              // A mouse drags the block itself, so there this handle would only hide its text.
              handle === 'move' && !isTouch && 'opacity-0 focus:opacity-100',
            )}
            style={{ start, width: Math.min(width + beside, x + hit / 2) - start, top: y - hit / 2, height: hit }}
            {...(!isTouch && {
              'aria-label': label,
              'aria-valuemin': 0,
              'aria-valuemax': MINUTES_OF_DAY,
              'aria-valuenow': time.getHours() * 60 + time.getMinutes(),
              'aria-valuetext': `${dayFormatter.format(time)} ${hourMinuteFormatter.format(time)}`,
              ...handleKeys(handle, direction, onStep),
            })}
          >
            <HandleDisc icon={icon} size={handle === 'move' ? center : corner} x={x - start} y={hit / 2} />
          </HandleInput>
        );
      })}
      {placesOfActions.map(({ x, y }, index) => {
        const { icon, label, ...action } = actions[index] as BlockAction;
        return (
          <Pressable
            key={label}
            role="button"
            aria-label={label}
            className="absolute"
            style={{ start: x - center / 2, top: y - center / 2, width: center, height: center }}
            {...action}
          >
            <HandleDisc icon={icon} size={center} x={center / 2} y={center / 2} />
          </Pressable>
        );
      })}
    </View>
  );
}

/** `x` and `y` are the disc's centre. */
type DiscProps = { icon: IconComponent; size: number; x: number; y: number };

/** A smaller disc has no room for an icon. */
const ICON_FROM = 16;

/** Looks like the thumb of a slider, since it is dragged in the same way. */
const HandleDisc = ({ icon, size, x, y }: DiscProps) => (
  <View
    className="absolute items-center justify-center rounded-full border-2 border-primary-600 bg-background-0 shadow-sm"
    style={{ width: size, height: size, start: x - size / 2, top: y - size / 2 }}
  >
    {size >= ICON_FROM && <Icon as={icon} width={size * 0.55} height={size * 0.55} className="text-primary-700" />}
  </View>
);
