import type { LucideIcon } from 'lucide-react-native';
import { Pressable, type PressableProps } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon } from './Icon';

type Props = Omit<PressableProps, 'children'> & { icon: LucideIcon; label: string };

/** A button without words: its label is spoken. */
export function IconButton({ icon, label, className, ...props }: Props) {
  return (
    <Pressable
      role="button"
      aria-label={label}
      className={mergeClasses(
        'size-11 items-center justify-center rounded-md active:bg-background-200 web:hover:bg-background-100',
        className,
      )}
      {...props}
    >
      <Icon as={icon} className="size-5 text-typography-700" />
    </Pressable>
  );
}
