import CircleAlert from 'lucide-react-native/icons/circle-alert';
import { type ComponentType, createContext, type ReactNode, useContext, useId, useState } from 'react';
import { View } from 'react-native';
import { mergeClasses } from '../utils/mergeClasses';
import { Icon } from './Icon';
import { Text } from './Text';

type Spoken = { 'aria-describedby'?: string; 'aria-required'?: boolean };
const SpokenContext = createContext<Spoken>({});

/**
 * Props for the input within a `Field`: when it gets the focus, a screen reader tells the field's message, and whether
 * it is required.
 */
export const useFieldMessage = () => useContext(SpokenContext);

type MessageProps = {
  /** What is wrong, and what to do about it. */
  error?: string;
  helper?: ReactNode;
  /** False where nothing can be wrong: no room is kept for an error. */
  isValidatable?: boolean;
  className?: string;
  nativeID?: string;
};

/** The line under an input. It keeps the height of its last message, so that the form doesn't jump. */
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

/** Follows the label of an optional field. */
export const OptionalMark = () => <Text className="text-typography-500 text-xs"> (غير إجباريّ)</Text>;

/** The label of an optional field. */
export const OptionalLabel = ({ children }: { children: ReactNode }) => (
  <>
    {children}
    <OptionalMark />
  </>
);

/** `node` is drawn in place of the text, which screen readers tell. */
export type FieldLabelContent = string | { text: string; node: ReactNode };

export type FieldLabelProps = {
  children: FieldLabelContent;
  nativeID?: string;
  isOptional?: boolean;
  /** Adds an asterisk: for forms in which most fields are optional. */
  isRequired?: boolean;
  className?: string;
};

export const FieldLabel = ({ children, isOptional, isRequired, className, ...props }: FieldLabelProps) => {
  const label = typeof children === 'string' ? children : children.node;
  return (
    <Text className={mergeClasses('mb-0.5 font-medium text-sm text-typography-800', className)} {...props}>
      {isOptional ? <OptionalLabel>{label}</OptionalLabel> : label}
      {isRequired && (
        <Text aria-hidden className="text-error-600 text-sm">
          {' *'}
        </Text>
      )}
    </Text>
  );
};

type Props = MessageProps & {
  label?: FieldLabelContent;
  labelComponent?: ComponentType<FieldLabelProps>;
  isOptional?: boolean;
  isRequired?: boolean;
  /** Tells only screen readers that it is required: the clinic's own forms mark optional fields instead. */
  isNeeded?: boolean;
  messageClassName?: string;
  children: (labelId: string) => ReactNode;
};

/** Puts the label above an input, and its message below. */
export function Field({
  label,
  labelComponent: Label = FieldLabel,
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
        <Label nativeID={id} isOptional={isOptional} isRequired={isRequired}>
          {label}
        </Label>
      ) : null}
      <SpokenContext value={{ 'aria-describedby': messageId, 'aria-required': isNeeded }}>{children(id)}</SpokenContext>
      <FieldMessage nativeID={messageId} className={messageClassName} {...message} />
    </View>
  );
}
