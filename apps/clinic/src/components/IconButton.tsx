import type { Ref } from 'react';
import { Pressable, type PressableProps, type View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon, type IconComponent } from './Icon';
import { useLabelInRow } from './rowName';

const looks = {
  plain: { box: 'size-11 rounded-md', icon: 'size-5 text-typography-700', hitSlop: 0 },
  /** Among buttons with words, and in the bar of a page. */
  outline: {
    box: 'size-10 rounded-md border border-outline-300 bg-background-0',
    icon: 'size-5 text-typography-700',
    hitSlop: 2,
  },
  /** The menu at the far end of a row. */
  row: { box: 'size-8 rounded-full border border-outline-200', icon: 'size-4 text-typography-600', hitSlop: 6 },
};

type Props = Omit<PressableProps, 'children' | 'ref'> & {
  ref?: Ref<View>;
  icon: IconComponent;
  label: string;
  look?: keyof typeof looks;
  iconClassName?: string;
};

/** A button without words: its label is spoken, with the name of the row in which it stands. */
export function IconButton({ icon, label, look = 'plain', className, iconClassName, ...props }: Props) {
  const { box, icon: iconLook, hitSlop } = looks[look];
  return (
    <Pressable
      role="button"
      aria-label={useLabelInRow(label)}
      hitSlop={hitSlop}
      className={mergeClasses(
        'items-center justify-center active:bg-background-200 web:hover:bg-background-100',
        box,
        props.disabled && 'opacity-40',
        className,
      )}
      {...props}
    >
      <Icon as={icon} className={mergeClasses(iconLook, iconClassName)} />
    </Pressable>
  );
}
