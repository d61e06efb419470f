import CircleAlert from 'lucide-react-native/icons/circle-alert';
import { type Ref, useId, useState } from 'react';
import { TextInput, type TextInputProps, View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon } from './Icon';
import { Text } from './Text';

type Props = TextInputProps & { label: string; error?: string; ref?: Ref<TextInput> };

/** A labelled line of text; what is wrong with it stands below it, in a line kept free. */
export function TextField({ label, error, className, onFocus, onBlur, ...props }: Props) {
  const id = useId();
  const [focused, setFocused] = useState(false);
  const border = error ? 'border-error-600' : focused ? 'border-primary-600' : 'border-outline-400';
  return (
    <View className="gap-1">
      <Text nativeID={id} className="mb-0.5 font-medium text-sm text-typography-800">
        {label}
      </Text>
      <TextInput
        aria-labelledby={id}
        aria-label={label}
        aria-invalid={Boolean(error)}
        className={mergeClasses(
          'h-11 rounded-md border bg-background-0 px-3 text-start font-sans text-base text-typography-900',
          border,
          focused ? 'outline-2 outline-primary-200' : 'outline-0',
          className,
        )}
        onFocus={(event) => {
          setFocused(true);
          onFocus?.(event);
        }}
        onBlur={(event) => {
          setFocused(false);
          onBlur?.(event);
        }}
        {...props}
      />
      <View role="alert" className="mb-3 min-h-4 flex-row items-center gap-1">
        {error ? (
          <>
            <Icon as={CircleAlert} className="size-3.5 text-error-600" />
            <Text className="text-error-600 text-xs">{error}</Text>
          </>
        ) : null}
      </View>
    </View>
  );
}
