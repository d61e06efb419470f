import CircleAlert from 'lucide-react-native/icons/circle-alert';
import { createContext, type ReactNode, useContext, useId, useState } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon } from './Icon';
import { Text } from './Text';

type Spoken = { 'aria-describedby'?: string; 'aria-required'?: boolean };
const SpokenContext = createContext<Spoken>({});

/**
 * Given to what is filled in within a `Field`: a screen reader says its message, and whether something must be entered,
 * whenever it gets there.
 */
export const useFieldMessage = () => useContext(SpokenContext);

type MessageProps = {
  /** What is wrong, and what to do about it. */
  error?: string;
  helper?: ReactNode;
  /** Where nothing can be wrong, no room is kept for it. */
  isValidatable?: boolean;
  className?: string;
  nativeID?: string;
};

/** The line under an input. It keeps the height that it had, so that a form doesn't jump when errors come and go. */
export function FieldMessage({ error, helper, isValidatable = true, className, nativeID }: MessageProps) {
  const [height, setHeight] = useState<number>();
  const text = (isValidatable && error) || helper;
  if (!text && !isValidatable) return null;
  const isError = isValidatable && Boolean(error);
  return (
    <View nativeID={nativeID} className={mergeClasses('mb-3 min-h-4', className)} style={{ minHeight: height }}>
      {text ? (
        <View
          role={isError ? 'alert' : undefined}
          className="flex-row items-center gap-1"
          onLayout={({ nativeEvent }) => nativeEvent.layout.height > 0 && setHeight(nativeEvent.layout.height)}
        >
          {isError && <Icon as={CircleAlert} className="size-3.5 text-error-600" />}
          <Text
            numberOfLines={isError ? undefined : 2}
            className={mergeClasses('shrink text-xs', isError ? 'text-error-600' : 'text-typography-500')}
          >
            {text}
          </Text>
        </View>
      ) : null}
    </View>
  );
}

/** Stands after the name of what may stay empty. */
export const OptionalMark = () => <Text className="text-typography-500 text-xs"> (غير إجباريّ)</Text>;

/** The caption of a field that may stay empty. */
export const OptionalLabel = ({ children }: { children: ReactNode }) => (
  <>
    {children}
    <OptionalMark />
  </>
);

type LabelProps = {
  children: string;
  nativeID?: string;
  isOptional?: boolean;
  /** For forms in which most need not be filled in. */
  isRequired?: boolean;
  className?: string;
};

/** What is to be entered below it. */
export const FieldLabel = ({ children, isOptional, isRequired, className, ...props }: LabelProps) => (
  <Text className={mergeClasses('mb-0.5 font-medium text-sm text-typography-800', className)} {...props}>
    {isOptional ? <OptionalLabel>{children}</OptionalLabel> : children}
    {isRequired && (
      <Text aria-hidden className="text-error-600 text-sm">
        {' *'}
      </Text>
    )}
  </Text>
);

type Props = MessageProps & {
  label?: string;
  isOptional?: boolean;
  isRequired?: boolean;
  /** Only spoken: in the clinic's own forms, what may stay empty is marked, and the rest is not. */
  isNeeded?: boolean;
  messageClassName?: string;
  children: (labelId: string) => ReactNode;
};

/** What stands around everything that is filled in: its label above, and its message below. */
export function Field({
  label,
  isOptional,
  isRequired,
  isNeeded = isRequired,
  className,
  messageClassName,
  children,
  ...message
}: Props) {
  const id = useId();
  const messageId = useId();
  return (
    <View className={mergeClasses('gap-1', className)}>
      {label ? (
        <FieldLabel nativeID={id} isOptional={isOptional} isRequired={isRequired}>
          {label}
        </FieldLabel>
      ) : null}
      <SpokenContext value={{ 'aria-describedby': messageId, 'aria-required': isNeeded }}>{children(id)}</SpokenContext>
      <FieldMessage nativeID={messageId} className={messageClassName} {...message} />
    </View>
  );
}
