import ArrowDown from 'lucide-react-native/icons/arrow-down';
import ArrowUp from 'lucide-react-native/icons/arrow-up';
import GripVertical from 'lucide-react-native/icons/grip-vertical';
import { useContext } from 'react';
import { Pressable, View } from 'react-native';
import { mergeClasses } from '../../utils/mergeClasses';
import { Icon } from '../Icon';
import { ResponsiveMenu } from '../layers/ResponsiveMenu';
import { HandleGesture } from './HandleGesture';
import { StackContext } from './StackContext';

export type RowHandleProps = {
  id: string;
  /** Names the row. */
  label: string;
  isDisabled?: boolean;
  className?: string;
};

const STRIP = 'h-full min-h-11 w-8 items-center justify-center rounded-md';
const grip = <Icon as={GripVertical} className="size-4 text-typography-500" />;

/** Dragged, it moves its row; pressed, it opens a menu that does the same for keyboards and screen readers. */
export function RowHandle({ id, label, isDisabled, className }: RowHandleProps) {
  const { ids, move } = useContext(StackContext);
  const place = ids.indexOf(id);
  if (isDisabled || ids.length < 2) return <View className={mergeClasses(STRIP, 'opacity-25', className)}>{grip}</View>;
  return (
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
          <Item key="up" isDisabled={place === 0} onPress={() => move(id, place - 1)}>
            <MenuIcon as={ArrowUp} />
            <Label>نقل لأعلى</Label>
          </Item>,
          <Item key="down" isDisabled={place === ids.length - 1} onPress={() => move(id, place + 1)}>
            <MenuIcon as={ArrowDown} />
            <Label>نقل لأسفل</Label>
          </Item>,
        ]}
      </ResponsiveMenu>
    </HandleGesture>
  );
}
