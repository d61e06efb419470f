import type { LucideIcon } from 'lucide-react-native';
import { ActivityIndicator, Pressable, type PressableProps } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon } from './Icon';
import { Text } from './Text';

const looks = {
  solid: {
    box: 'bg-primary-600 active:bg-primary-700 web:hover:bg-primary-700',
    text: 'text-background-0',
    spinner: 'accent-background-0',
  },
  outline: {
    box: 'border border-outline-300 active:bg-background-200 web:hover:bg-background-100',
    text: 'text-typography-800',
    spinner: 'accent-typography-800',
  },
  link: { box: '', text: 'text-primary-700 web:hover:underline', spinner: 'accent-primary-700' },
  destructive: {
    box: 'border border-outline-300 active:bg-background-200 web:hover:bg-background-100',
    text: 'text-error-600',
    spinner: 'accent-error-600',
  },
} as const;

type Props = Omit<PressableProps, 'children'> & {
  title: string;
  look?: keyof typeof looks;
  icon?: LucideIcon;
  /** Work is under way: the spinner takes the icon's place and presses are ignored. */
  busy?: boolean;
};

/** The one button with words. */
export function Button({ title, look = 'solid', icon, busy = false, disabled, className, ...props }: Props) {
  const { box, text, spinner } = looks[look];
  return (
    <Pressable
      role="button"
      aria-busy={busy}
      disabled={disabled || busy}
      className={mergeClasses(
        'h-11 flex-row items-center justify-center gap-2 rounded-md px-4',
        box,
        disabled && 'opacity-40',
        className,
      )}
      {...props}
    >
      {busy ? (
        <ActivityIndicator size="small" colorClassName={spinner} />
      ) : (
        icon && <Icon as={icon} className={`size-5 ${text}`} />
      )}
      <Text className={mergeClasses('font-medium text-sm', text)}>{title}</Text>
    </Pressable>
  );
}
