/*
 * Draws the grip by which a row is dragged or, through a menu, moved by one place. `RowHandle`
 * reads the order from the context and gives `MovingHandle` only what concerns its own row. The
 * menu calls `moveBy`, and the new order comes back through the context, which disables an item at
 * either end. The menu stays open after a choice, so that a row can go several places in turn.
 */
import ArrowDown from 'lucide-react-native/icons/arrow-down';
import ArrowUp from 'lucide-react-native/icons/arrow-up';
import GripVertical from 'lucide-react-native/icons/grip-vertical';
import { memo, useContext } from 'react';
import { Pressable, View } from 'react-native';
import { mergeClasses } from '#/utils/mergeClasses';
import { Icon } from '../Icon';
import { ResponsiveMenu } from '../layers/ResponsiveMenu';
import { HandleGesture } from './HandleGesture';
import { StackContext, type StackState } from './StackContext';

export type RowHandleProps = {
  id: string;
  /** Names the row. */
  label: string;
  isDisabled?: boolean;
  className?: string;
};

const STRIP = 'h-full min-h-11 w-8 items-center justify-center rounded-md';
const grip = <Icon as={GripVertical} className="size-4 text-typography-500" />;

/** The handle of a row. Dragging it moves the row; pressing it opens a menu that does the same by keyboard. */
export function RowHandle({ isDisabled, ...handle }: RowHandleProps) {
  const { ids, moveBy } = useContext(StackContext);
  const { id, className } = handle;
  // A single row has nowhere to go. Without a stack around it, the context's default has no ids,
  // which leads here too. The faded strip takes the same room as a working handle.
  if (isDisabled || ids.length < 2) return <View className={mergeClasses(STRIP, 'opacity-25', className)}>{grip}</View>;
  // Passes two flags instead of `ids`, whose change would render every handle. If the second of
  // four rows moves to the top, only the first two get other flags. This relies on `moveBy`
  // staying the same function.
  return <MovingHandle {...handle} isFirst={ids[0] === id} isLast={ids.at(-1) === id} moveBy={moveBy} />;
}

type MovingProps = Omit<RowHandleProps, 'isDisabled'> &
  Pick<StackState, 'moveBy'> & { isFirst: boolean; isLast: boolean };

/** Memoized: when one of a hundred rows is moved, hardly any other handle changes. */
const MovingHandle = memo(({ id, label, className, isFirst, isLast, moveBy }: MovingProps) => (
  <HandleGesture>
    <ResponsiveMenu
      label={`ترتيب: ${label}`}
      placement="bottom right"
      closeOnSelect={false}
      trigger={(props) => (
        <Pressable
          role="button"
          aria-label={`ترتيب: ${label}`}
          testID={`handle-${id}`}
          className={mergeClasses(
            STRIP,
            'active:bg-background-200 web:hover:bg-background-100 web:focus-visible:-outline-offset-2',
            className,
          )}
          {...props}
        >
          {grip}
        </Pressable>
      )}
    >
      {({ Item, Icon: MenuIcon, Label }) => [
        <Item key="up" isDisabled={isFirst} onPress={() => moveBy(id, -1)}>
          <MenuIcon as={ArrowUp} />
          <Label>نقل لأعلى</Label>
        </Item>,
        <Item key="down" isDisabled={isLast} onPress={() => moveBy(id, 1)}>
          <MenuIcon as={ArrowDown} />
          <Label>نقل لأسفل</Label>
        </Item>,
      ]}
    </ResponsiveMenu>
  </HandleGesture>
));
