import CircleAlert from 'lucide-react-native/icons/circle-alert';
import { type ReactNode, useId } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon } from './Icon';
import { Text } from './Text';

type Props = {
  label: string;
  /** What is wrong, and what to do about it. */
  error?: string;
  helper?: string;
  className?: string;
  children: (labelId: string) => ReactNode;
};

/** What stands around everything that is filled in: its label above, and below a line kept free for help. */
export function Field({ label, error, helper, className, children }: Props) {
  const id = useId();
  return (
    <View className={mergeClasses('gap-1', className)}>
      <Text nativeID={id} className="mb-0.5 font-medium text-sm text-typography-800">
        {label}
      </Text>
      {children(id)}
      <View role={error ? 'alert' : undefined} className="mb-3 min-h-4 flex-row items-center gap-1">
        {error ? <Icon as={CircleAlert} className="size-3.5 text-error-600" /> : null}
        {error || helper ? (
          <Text className={mergeClasses('text-xs', error ? 'text-error-600' : 'text-typography-500')}>
            {error || helper}
          </Text>
        ) : null}
      </View>
    </View>
  );
}
